namespace Engine.Platform;

/// <summary>How much work the drawing may make, as one choice for the player.</summary>
public sealed record QualityLevel(string Name)
{
    // ---- Pixels ----------------------------------------------------------------------------------------------

    /// <summary>The share of the pixels each way in which the world is drawn. The interface over it keeps all of them.</summary>
    public float SceneScale { get; init; } = 1;

    /// <summary>Samples a pixel; 1 is none.</summary>
    public int AntiAliasing { get; init; } = 1;

    /// <summary>How many of the largest sizes of each texture are left out: 0 is full size, 1 half. It holds for those with smaller versions.</summary>
    public int TextureLimit { get; init; }

    /// <summary>The most samples along the slope of a tilted texture; 1 is none.</summary>
    public int Anisotropy { get; init; } = 1;

    public bool VerticalSync { get; init; } = true;

    // ---- Shadows ---------------------------------------------------------------------------------------------

    /// <summary>How far finely drawn shadows reach. Those of the land go on behind them.</summary>
    public float ShadowDistance { get; init; }

    /// <summary>How many squares they have in the shadow map, beside those of the hero and of the land: 1 or 2.</summary>
    public int ShadowCascades { get; init; } = 1;

    /// <summary>Where the first of two cascades ends, as a part of the distance.</summary>
    public float ShadowSplit { get; init; } = 1f / 3;

    /// <summary>Where the first three of four cascades end, as parts of the distance.</summary>
    public Vector3 ShadowSplits { get; init; } = new(0.067f, 0.2f, 0.467f);

    /// <summary>How far the shadow camera is moved back, so that it does not cut large objects.</summary>
    public float ShadowNearOffset { get; init; } = 3;

    /// <summary>How many samples make the edge of a shadow soft: 1, 2 or 4.</summary>
    public int ShadowSamples { get; init; } = 1;

    // ---- What there is to see --------------------------------------------------------------------------------

    /// <summary>The most lamps that light one object beside the sun.</summary>
    public int PixelLights { get; init; } = 4;

    /// <summary>Above 1, objects keep their finer forms for longer.</summary>
    public float DetailBias { get; init; } = 1;

    /// <summary>The finest form of an object that is used; 0 is the best there is.</summary>
    public int FinestDetail { get; init; }

    /// <summary>The smallest of many still things that are drawn, as a share of the picture's height.</summary>
    public float LeastSize { get; init; }

    /// <summary>How many metres of grass lie around the eye, from one side to the other.</summary>
    public int GrassCells { get; init; }

    /// <summary>Whether bright things glow.</summary>
    public bool HasGlow { get; init; }

    /// <summary>Whether still water mirrors what stands around it.</summary>
    public bool HasMirrors { get; init; }

    /// <summary>Whether corners are darker, and clouds throw shadows.</summary>
    public bool HasSoftShade { get; init; }
}
