namespace KX.Game;

/// <summary>Conventions for skill animations in animator controllers. The packer checks the controllers against them.</summary>
internal static class SkillStates
{
    /// <summary>The name of the animator parameter for the playback speed of skills. A state that uses it counts as a skill.</summary>
    public const string SpeedParameter = "skillSpeed";

    /// <summary>The fraction of a skill animation that is skipped at its start. Doesn't apply to animations started by a trigger.</summary>
    public const float Start = 0.03f;
}
