namespace KX.Manager;

/// <summary>An answer that the player still owes. A routine waits for it.</summary>
[Exposed]
public class MessageBoxRequest : AsyncRequest
{
    [Exposed] public bool isLeftButtonClicked { get; set; }

    [Exposed] public bool isRightButtonClicked { get; set; }

    /// <summary>The answer is there.</summary>
    [Exposed] public void Resume() => Succeed();

    public override void OnStart() => isLeftButtonClicked = isRightButtonClicked = false;
}
