using Engine.Graphics;
using Engine.Rendering;

namespace KX.Game;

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
}

/// <summary>Renderers that light up, as after a hit.</summary>
public sealed class highlightData(float dur, List<Renderer> rrs)
{
    public float duration = dur;

    /// <summary>Seconds that have passed.</summary>
    public float percent;
    public bool playing;
    public List<Renderer> renderers = rrs;
}

/// <summary>Renderers that are tinted for a while, with what they wore before.</summary>
public struct specialStateData
{
    public Color originColor;
    public Color newColor;
    public float duration;

    /// <summary>Seconds that have passed.</summary>
    public float percent;
    public List<Renderer> renderers;
    public Material?[] originMaterials;

    public specialStateData(float dur, Color col, Color oldcol, List<Renderer> rrs)
    {
        (duration, newColor, originColor, renderers) = (dur, col, oldcol, rrs);
        originMaterials = rrs.ConvertAll(static renderer => renderer.OrNull()?.SharedMaterial).ToArray();
    }
}
