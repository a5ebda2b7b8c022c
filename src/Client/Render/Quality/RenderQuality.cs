using Engine.Graphics;

namespace KX.Manager;

/// <summary>Gets and sets the quality level by its number in scripts, scenes and settings: 2 high, 3 medium, 4 low, 5 lowest.</summary>
[Exposed]
public class RenderQuality : Behaviour
{
    /// <summary>The key of the stored quality level that the player has chosen.</summary>
    public const string Setting = "performanceLevel";

    public const int High = 2;
    public const int Middle = 3;
    public const int Low = 4;
    public const int Lowest = 5;

    [Exposed]
    public static int GlobalQualityLevel
    {
        get => Lowest - Quality.Level;
        set => Quality.SetLevel(LevelOf(value));
    }

    [Exposed] public static bool HasCard => !GraphicsDevice.IsSoftware;

    /// <summary>Whether the quality level may be adapted to the computer: not in headless mode, nor when the command line sets it.</summary>
    [Exposed] public static bool IsFree => !Application.Options.Headless && !Quality.IsFixed;

    /// <summary>The quality level that the player has chosen; the highest without a valid choice.</summary>
    public static int Chosen => Lowest - LevelOf(StoredSettings.GetInt(Setting, 1));

    /// <summary>Has no effect.</summary>
    public void SetRenderQuality(int qualityLevel)
    {
    }

    private static int LevelOf(int number) => Lowest - (number is >= High and <= Lowest ? number : High);
}
