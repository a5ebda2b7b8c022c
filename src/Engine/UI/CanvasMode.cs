namespace Engine.UI;

/// <summary>Where a canvas is shown. The values are stored.</summary>
[Exposed]
public enum CanvasMode
{
    /// <summary>Over everything else, with the size of the window.</summary>
    Screen = 0,

    /// <summary>In front of a camera, with the size of its image. Opaque objects don't hide it.</summary>
    Camera = 1,

    /// <summary>In the world, at the position and with the size of its rectangle.</summary>
    World = 2,
}
