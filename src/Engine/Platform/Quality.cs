namespace Engine.Platform;

/// <summary>The current graphics quality level, and those available.</summary>
[Exposed]
public static class Quality
{
    private static readonly QualityLevel[] levels =
    [
        new("Lowest") { SceneScale = 0.5f, PixelLights = 2, TextureLimit = 1, ShadowDistance = 25, DetailBias = 0.7f, MinInstanceSize = 0.016f, GrassCells = 15 },
        new("Low") { SceneScale = 0.7f, Anisotropy = 2, ShadowDistance = 25, DetailBias = 0.7f, MinInstanceSize = 0.01f, GrassCells = 21 },
        new("Medium") { SceneScale = 0.85f, Anisotropy = 4, ShadowDistance = 35, ShadowSamples = 2, MinInstanceSize = 0.006f, GrassCells = 31, HasBloom = true, HasReflections = true },
        new("High")
        {
            AntiAliasing = 4, Anisotropy = 8, ShadowDistance = 45, ShadowCascades = 2, ShadowSamples = 4, DetailBias = 2,
            MinInstanceSize = 0.003f, GrassCells = 45, HasBloom = true, HasReflections = true, HasAmbientOcclusion = true,
        },
    ];

    private static int level = levels.Length - 1;

    /// <summary>Raised when a level is set. The argument is true if its texture sizes apply too.</summary>
    public static event Action<bool>? Changed;

    /// <summary>All levels, from the lowest to the highest.</summary>
    public static IReadOnlyList<QualityLevel> Levels => levels;

    [Exposed] public static int Level => level;

    public static QualityLevel Current => levels[level];

    /// <summary>Whether the level was set on the command line, and can't be changed.</summary>
    public static bool IsFixed { get; private set; }

    /// <summary>Switches to a level by its index in <see cref="Levels"/>, which is clamped. Ignored if the level <see cref="IsFixed"/>.</summary>
    /// <param name="applySlowChanges">Whether the level's texture sizes apply too, or only its other settings.</param>
    [Exposed]
    public static void SetLevel(int index, bool applySlowChanges = true)
    {
        if (IsFixed) return;
        level = Math.Clamp(index, 0, levels.Length - 1);
        if (Window.Main is { } window) window.VerticalSync = Current.VerticalSync;
        Changed?.Invoke(applySlowChanges);
    }

    /// <summary>
    /// Returns the index of a level by its name. Throws an <see cref="ArgumentException"/> with a message for the player when
    /// there is none.
    /// </summary>
    internal static int Find(string name)
    {
        int index = Array.FindIndex(levels, one => one.Name.Equals(name, StringComparison.OrdinalIgnoreCase));
        if (index < 0) throw new ArgumentException($"There is no quality \"{name}\", only {string.Join(", ", levels.Select(static one => one.Name))}.");
        return index;
    }

    /// <summary>Sets the quality level for the whole run. Later changes are ignored.</summary>
    internal static void Fix(int index)
    {
        SetLevel(index);
        IsFixed = true;
    }
}
