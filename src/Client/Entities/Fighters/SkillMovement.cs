using KX.Utility;

namespace KX.Entites;

/// <summary>Finds where a movement skill or teleport ends: x, y, z, and the yaw given with the target position.</summary>
internal static class SkillMovement
{
    private const float TeleportStep = 0.6f;

    /// <summary>Returns the position that the skill's user reaches step by step along the ground, until something is in the way.</summary>
    /// <param name="leastStep">A step shorter than this ends the movement.</param>
    /// <param name="stopBefore">The distance from a wall at which it ends; null for the radius of a body.</param>
    /// <returns><paramref name="tgtPos"/> itself, changed to the height of the ground, when the target was reached.</returns>
    public static float[] FindWalkEnd(CombatEntity entity, float[] startPos, float[] tgtPos, float leastStep, float? stopBefore)
    {
        Vector3 place = Point(startPos), target = Point(tgtPos);
        // With steps of length 0, the loop would never end.
        leastStep = MathF.Max(leastStep, 0.01f);
        for (var way = Flat(target - place); way.Length() > 0.01f; way = Flat(target - place))
        {
            Vector3 ahead = Vector3.Normalize(way), direction = ahead;
            float length = way.Length();
            bool isFree = stopBefore is { } distance
                ? MoveUtil.CheckCanSkillMoveTo(entity, place, distance, ref length, ref direction)
                : MoveUtil.CheckCanSkillMoveTo(entity, place, ref length, ref direction);
            place = OnGround(entity, place + (ahead * length));
            if (!isFree || length < leastStep || !MoveUtil.CheckDirSlope(direction)) return Result(place, tgtPos);
        }

        return Reach(entity, tgtPos, target);
    }

    /// <summary>
    /// Returns the target of a teleport if the straight line to it is free or a path leads there, otherwise the last free position on the line.
    /// </summary>
    /// <param name="rayCastHeight">The height above the ground at which obstacles are searched.</param>
    /// <param name="wallsCount">Whether a wall of <see cref="Entity.GetNotMoveWall"/> stops the teleport even if a path leads around it.</param>
    public static float[] FindTeleportEnd(CombatEntity entity, float[] startPos, float[] tgtPos, float rayCastHeight, bool wallsCount)
    {
        Vector3 place = Point(startPos), target = Point(tgtPos), way = Flat(target - place), direction = Mathx.NormalizeOrZero(way);
        float length = way.Length();
        if (!wallsCount || !MoveUtil.CheckRayColliderDwall(entity, place, length, direction, rayCastHeight))
        {
            if (MoveUtil.CheckCanInstantMoveTo(entity, place, length, direction, rayCastHeight)) return Reach(entity, tgtPos, target);
            if (entity.CalculatePath(target) is { } path && Vector3.Distance(path[^1], target) <= EntityPathfinding.ArrivalTolerance) return Reach(entity, tgtPos, path[^1]);
        }

        // A teleport shorter than a step is checked as well, or several of them could pass a wall.
        int steps = Math.Max((int)(length / TeleportStep), 1);
        for (int i = 1; i <= steps; i++)
        {
            var next = OnGround(entity, i == steps ? target : place + (direction * TeleportStep));
            if (!MoveUtil.CheckCanInstantMoveTo(entity, place, Flat(next - place).Length(), direction, rayCastHeight)) return Result(place, tgtPos);
            place = next;
        }

        return Reach(entity, tgtPos, target);
    }

    private static Vector3 Point(float[] pos) => new(pos[0], pos[1], pos[2]);

    private static Vector3 Flat(Vector3 way) => way with { Y = 0 };

    private static Vector3 OnGround(CombatEntity entity, Vector3 place) => place with { Y = entity.GetPositionHeight(place.X, place.Y, place.Z) };

    private static float[] Result(Vector3 place, float[] tgtPos) => [place.X, place.Y, place.Z, tgtPos[3]];

    private static float[] Reach(CombatEntity entity, float[] tgtPos, Vector3 place)
    {
        OnGround(entity, place).CopyTo(tgtPos);
        return tgtPos;
    }
}
