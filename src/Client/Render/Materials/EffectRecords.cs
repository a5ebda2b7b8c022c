using Engine.Graphics;
using Engine.Rendering;

namespace KX.Game;

/// <summary>What a renderer wears by its template, and the copy of it that is the figure's own.</summary>
public readonly record struct materialData(Material oldMaterial, Material newMaterial);

/// <summary>Renderers that dissolve, or come back from it.</summary>
public struct dissolveData(float dur, bool rev, List<Renderer> rrs, Vector4 color)
{
    public float duration = dur;

    /// <summary>From nothing to whole.</summary>
    public bool revert = rev;

    /// <summary>Seconds that have passed.</summary>
    public float percent;
    public Vector4 dissolveColor = color;
    public List<Renderer> renderers = rrs;

    /// <summary>How far the renderers have dissolved, as their shader reads it.</summary>
    internal readonly MaterialBlock Block = new();

    /// <summary>The figure sees to what it wears then.</summary>
    public Action? over;
}

/// <summary>Renderers that light up, as after a hit.</summary>
public sealed class highlightData(float dur, List<Renderer> rrs)
{
    public float duration = dur;

    /// <summary>Seconds that have passed.</summary>
    public float percent;
    public bool playing;
    public List<Renderer> renderers = rrs;

    /// <inheritdoc cref="dissolveData.over"/>
    public Action? over;
}

/// <summary>Renderers that are tinted for a while.</summary>
public struct specialStateData(float dur, List<Renderer> rrs)
{
    public float duration = dur;

    /// <summary>Seconds that have passed.</summary>
    public float percent;
    public List<Renderer> renderers = rrs;

    /// <inheritdoc cref="dissolveData.over"/>
    public Action? over;
}
