namespace Engine.Rendering;

/// <summary>One level of detail (LOD) of an object.</summary>
[Exposed, Record]
public sealed class DetailLevel
{
    /// <summary>The minimum height of the object at which this level is shown, as a fraction of the image height.</summary>
    [Exposed] public float ScreenHeight;

    /// <summary>The part of that range in which shaders may cross-fade to the next level, as a fraction.</summary>
    [Exposed] public float FadeWidth;

    [Exposed] public Renderer?[] Renderers = [];
}
