namespace KX.Game;

/// <summary>Turns the view by the player's hand.</summary>
public sealed class Drag
{
    public bool cameraDragging { get; private set; }

    public void Start() => cameraDragging = true;

    /// <summary>In pixels.</summary>
    public void Move(float dx, float dy)
    {
    }

    public void End() => cameraDragging = false;
}
