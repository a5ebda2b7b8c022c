namespace Engine.Rendering;

/// <summary>One form of an object, for as long as it fills enough of the picture.</summary>
[Exposed, Record]
public sealed class DetailLevel
{
    /// <summary>The share of the picture's height down to which this form is shown.</summary>
    [Exposed] public float ScreenHeight;

    /// <summary>How much of that share the change to the next form takes, for shaders that fade.</summary>
    [Exposed] public float FadeWidth;

    [Exposed] public Renderer?[] Renderers = [];
}
