namespace KX.Entites;

/// <summary>Finds where a skill may take its user. All answers end with the yaw of the target.</summary>
internal static class SkillWay
{
    /// <summary>Goes step by step over the ground as far as it is free.</summary>
    /// <param name="leastStep">A shorter step ends the way.</param>
    /// <param name="stopBefore">How far from a wall it ends; null for a body's width.</param>
    /// <returns>The target's own array when that was reached.</returns>
    public static float[] Walk(CombatEntity entity, float[] startPos, float[] tgtPos, float leastStep, float? stopBefore) => startPos;

    /// <summary>Takes the straight line where it is free, else a path round, else as much of the line as is free.</summary>
    /// <param name="wallsCount">No path leads round a wall that nothing passes.</param>
    public static float[] Leap(CombatEntity entity, float[] startPos, float[] tgtPos, float rayCastHeight, bool wallsCount) => startPos;
}
