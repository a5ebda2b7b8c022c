using Engine.Graphics;
using Engine.Rendering;

namespace KX.Game;

/// <summary>The original material of a renderer, and the character's own copy of it, or the original again if there is no copy.</summary>
public readonly record struct materialData(Material oldMaterial, Material newMaterial);

/// <summary>A dissolve effect on the renderers of a model.</summary>
/// <param name="color">The colour of the edge between visible and dissolved areas.</param>
public struct dissolveData(float dur, bool rev, List<Renderer> rrs, Vector4 color)
{
    public float duration = dur;

    /// <summary>Whether the effect runs in reverse: the model appears.</summary>
    public bool revert = rev;

    /// <summary>The elapsed time in seconds, not a percentage.</summary>
    public float percent;
    public Vector4 dissolveColor = color;
    public List<Renderer> renderers = rrs;

    /// <summary>The progress and colour of the dissolve effect, as a material block for the shader.</summary>
    internal readonly MaterialBlock Block = new();

    /// <summary>Called after the duration, for instance to restore the original materials; not if the effect is stopped earlier.</summary>
    public Action? over;
}

/// <summary>A highlight effect on the renderers of a model, as after a hit.</summary>
public sealed class highlightData(float dur, List<Renderer> rrs)
{
    public float duration = dur;

    /// <summary>The elapsed time in seconds, not a percentage.</summary>
    public float percent;
    public bool playing;
    public List<Renderer> renderers = rrs;

    /// <inheritdoc cref="dissolveData.over"/>
    public Action? over;
}

/// <summary>A temporary tint of the renderers of a model.</summary>
public struct specialStateData(float dur, List<Renderer> rrs)
{
    public float duration = dur;

    /// <summary>The elapsed time in seconds, not a percentage.</summary>
    public float percent;
    public List<Renderer> renderers = rrs;

    /// <inheritdoc cref="dissolveData.over"/>
    public Action? over;
}
