namespace KX.Manager;

/// <summary>The level of quality in the numbers of scripts, scenes and stored settings: 2 high, 3 middle, 4 low, 5 lowest.</summary>
[Exposed]
public class RenderQuality : Behaviour
{
    /// <summary>The stored setting that holds the player's choice.</summary>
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

    /// <summary>What the player has chosen: until then, and for other numbers, the highest.</summary>
    public static int Chosen => Lowest - LevelOf(StoredSettings.GetInt(Setting, 1));

    /// <summary>For cameras whose effects have levels of their own. None has any.</summary>
    public void SetRenderQuality(int qualityLevel)
    {
    }

    private static int LevelOf(int number) => Lowest - (number is >= High and <= Lowest ? number : High);
}
