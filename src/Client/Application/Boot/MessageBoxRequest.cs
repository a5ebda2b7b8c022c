namespace KX.Manager;

/// <summary>An answer that the player still owes. A routine waits for it.</summary>
[Exposed]
public class MessageBoxRequest : AsyncRequest
{
    private bool _isDone;

    [Exposed] public override bool isDone => _isDone;

    [Exposed] public bool isLeftButtonClicked { get; set; }

    [Exposed] public bool isRightButtonClicked { get; set; }

    /// <summary>The answer is there.</summary>
    [Exposed] public void Resume() => _isDone = true;

    public override void OnStart() => isLeftButtonClicked = isRightButtonClicked = false;

    public override void OnUpdate()
    {
    }
}
