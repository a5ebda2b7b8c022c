namespace KX.Core;

/// <summary>The transforms of the hero, for code that needs nothing else of it. Agent and PositionRoot are null without a hero.</summary>
internal static class HeroTransforms
{
    /// <summary>The transform with the hero's position and rotation.</summary>
    public static Transform? Agent { get; set; }

    /// <summary>A transform that follows the hero's position, but not its rotation.</summary>
    public static Transform? PositionRoot { get; set; }

    /// <summary>Whether the camera doesn't follow the hero, such as in a cutscene. Objects that hide the hero are then not cut away.</summary>
    public static bool IsInCutscene { get; set; }
}
