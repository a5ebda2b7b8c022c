namespace Engine.Platform;

/// <summary>Graphics settings that the player chooses as one quality level.</summary>
public sealed record QualityLevel(string Name)
{
    // ---- Resolution and textures -----------------------------------------------------------------------------

    /// <summary>
    /// The resolution of the 3D scene as a fraction of the screen's, in each direction, before supersampling. The interface is always
    /// drawn in full resolution.
    /// </summary>
    public float SceneScale { get; init; } = 1;

    /// <summary>Supersampling: samples per pixel; 1 disables it. Above 1, software renderers use FXAA instead.</summary>
    public int AntiAliasing { get; init; } = 1;

    /// <summary>How many mipmap levels shaders skip in 2D colour textures: 0 is full size, 1 half. Skipped levels stay in GPU memory.</summary>
    public int TextureLimit { get; init; }

    /// <summary>The upper limit for the <see cref="Graphics.Texture.Anisotropy"/> of each texture; 1 disables anisotropic filtering.</summary>
    public int Anisotropy { get; init; } = 1;

    public bool VerticalSync { get; init; } = true;

    // ---- Shadows ---------------------------------------------------------------------------------------------

    /// <summary>The maximum distance of detailed shadows, in metres. Those of large static objects can continue beyond.</summary>
    public float ShadowDistance { get; init; }

    /// <summary>The maximum number of shadow cascades, 1 to 3, in addition to those for the hero and for distant shadows.</summary>
    public int ShadowCascades { get; init; } = 1;

    /// <summary>The end of the first of two cascades, as a fraction of the shadow distance. Only affects
    /// <see cref="Rendering.BasicPipeline"/>.</summary>
    public float ShadowSplit { get; init; } = 1f / 3;

    /// <summary>The ends of the first two shadow cascades, in Y and Z, as fractions of the shadow distance. X has no effect. Used only by
    /// <see cref="Rendering.BasicPipeline"/>.</summary>
    public Vector3 ShadowSplits { get; init; } = new(0.067f, 0.2f, 0.467f);

    /// <summary>How far shadow maps reach beyond the view towards the light, in metres. Objects still nearer to the light cast shadows too.</summary>
    public float ShadowNearOffset { get; init; } = 3;

    /// <summary>The number of filter samples for soft shadow edges: 1, 2 or 4.</summary>
    public int ShadowSamples { get; init; } = 1;

    // ---- Level of detail and effects -------------------------------------------------------------------------

    /// <summary>The maximum number of lights per object, besides the sun.</summary>
    public int PixelLights { get; init; } = 4;

    /// <summary>A factor for the distances of the levels of detail (LOD): above 1, objects keep finer levels for longer and vanish later.</summary>
    public float DetailBias { get; init; } = 1;

    /// <summary>The finest level of detail (LOD) that is used; 0 is the best.</summary>
    public int FinestDetail { get; init; }

    /// <summary>The minimum size of instanced static objects, as a fraction of the image height. Smaller ones only cast shadows.</summary>
    public float MinInstanceSize { get; init; }

    /// <summary>The maximum diameter of the area with grass around the hero, in cells of a metre. With a graphics card, it is larger.</summary>
    public int GrassCells { get; init; }

    public bool HasBloom { get; init; }

    /// <summary>Whether floors and still water reflect the scene. Also enables lens flares, and the copy of the rendered image for shaders.</summary>
    public bool HasReflections { get; init; }

    /// <summary>Whether ambient occlusion and cloud shadows are used.</summary>
    public bool HasAmbientOcclusion { get; init; }
}
