namespace Engine.Platform;

/// <summary>The quality level that is in force, and those to choose from.</summary>
[Exposed]
public static class Quality
{
    private static readonly QualityLevel[] levels =
    [
        new("Low") { PixelLights = 1, TextureLimit = 1, ShadowDistance = 20, DetailBias = 0.7f },
        new("Medium") { PixelLights = 4, Anisotropy = 4, AntiAliasing = 2, ShadowDistance = 40, ShadowCascades = 2 },
        new("High") { PixelLights = 8, Anisotropy = 8, AntiAliasing = 4, ShadowDistance = 70, ShadowCascades = 4, DetailBias = 2 },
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
