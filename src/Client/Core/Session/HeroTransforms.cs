namespace KX.Core;

/// <summary>Where the hero is, for whoever needs to know nothing else of him. Agent and PositionRoot are null while there is none.</summary>
internal static class HeroTransforms
{
    /// <summary>Carries his place and the direction he faces.</summary>
    public static Transform? Agent { get; set; }

    /// <summary>Follows his place, but not his turn.</summary>
    public static Transform? PositionRoot { get; set; }

    /// <summary>A film or a talk has the picture. Nobody makes way for him there.</summary>
    public static bool IsInCutscene { get; set; }
}
