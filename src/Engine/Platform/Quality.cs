namespace Engine.Platform;

/// <summary>The quality level that is in force, and those to choose from.</summary>
[Exposed]
public static class Quality
{
    private static readonly QualityLevel[] levels =
    [
        new("Lowest") { SceneScale = 0.5f, PixelLights = 2, TextureLimit = 1, ShadowDistance = 25, DetailBias = 0.7f, GrassCells = 13 },
        new("Low") { SceneScale = 0.7f, Anisotropy = 2, ShadowDistance = 25, DetailBias = 0.7f, GrassCells = 17 },
        new("Medium") { Anisotropy = 4, ShadowDistance = 35, ShadowCascades = 2, SoftShadows = true, GrassCells = 25, HasGlow = true, HasMirrors = true },
        new("High")
        {
            AntiAliasing = 4, Anisotropy = 8, ShadowDistance = 45, ShadowCascades = 4, SoftShadows = true, DetailBias = 2,
            GrassCells = 50, HasGlow = true, HasMirrors = true, HasSoftShade = true,
        },
    ];

    private static int level = levels.Length - 1;

    /// <summary>Another level is in force. True when what is slow to change (texture sizes, samples a pixel) changes too.</summary>
    public static event Action<bool>? Changed;

    /// <summary>From the lowest to the highest.</summary>
    public static IReadOnlyList<QualityLevel> Levels => levels;

    [Exposed] public static int Level => level;

    public static QualityLevel Current => levels[level];

    /// <summary>Switches to a level by its place in <see cref="Levels"/>; what lies outside counts as the nearest.</summary>
    [Exposed]
    public static void SetLevel(int index, bool applySlowChanges = true)
    {
        level = Math.Clamp(index, 0, levels.Length - 1);
        if (Window.Main is { } window) window.VerticalSync = Current.VerticalSync;
        Changed?.Invoke(applySlowChanges);
    }
}
