namespace Engine.Rendering;

/// <summary>One level of detail (LOD) of an object.</summary>
[Exposed, Record]
public sealed class DetailLevel
{
    /// <summary>The minimum height of the object at which this level is shown, as a fraction of the image height.</summary>
    [Exposed] public float ScreenHeight;

    /// <summary>The fraction of this level's height range for a cross-fade to the next level. Has no effect: levels switch at once.</summary>
    [Exposed] public float FadeWidth;

    [Exposed] public Renderer?[] Renderers = [];
}
