namespace KX.Game;

/// <summary>What the game assumes about the states of skills in animator controllers. The packer checks these by it.</summary>
internal static class SkillStates
{
    /// <summary>The name of the parameter with the speed of a skill. The states of skills are those that use it.</summary>
    public const string SpeedParameter = "skillSpeed";

    /// <summary>The fraction of a skill animation that is skipped at its start. Doesn't apply to animations started by a trigger.</summary>
    public const float Start = 0.03f;
}
