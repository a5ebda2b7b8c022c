namespace Engine.UI;

/// <summary>Where a canvas is shown.</summary>
[Exposed]
public enum CanvasMode
{
    /// <summary>Over everything else, as large as the window.</summary>
    Screen = 0,

    /// <summary>In front of a camera, as large as its picture.</summary>
    Camera = 1,

    /// <summary>Where its object stands in the world, with the size that its rectangle has.</summary>
    World = 2,
}
