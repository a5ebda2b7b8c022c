using KX.Utility;

namespace KX.Entites;

/// <summary>Finds where a movement skill or teleport ends: x, y, z, and the yaw of the target position.</summary>
internal static class SkillMovement
{
    /// <summary>The distance between the positions at which a teleport can end before its target, in metres.</summary>
    private const float TeleportStep = 0.6f;

    /// <summary>
    /// The distance between two positions on the ground that are checked for walls, in metres. On a steep slope, longer steps would miss low walls.
    /// </summary>
    private const float GroundStep = 0.3f;

    /// <summary>
    /// The height above the ground at which <see cref="FindWalkEnd"/> searches for walls of <see cref="Entity.GetNotMoveWall"/>, in metres.
    /// </summary>
    private const float WallHeight = 0.5f;

    /// <summary>Returns the end position of a skill that moves its user along the ground: the target, or a point in front of an obstacle.</summary>
    /// <param name="leastStep">A step shorter than this ends the movement.</param>
    /// <param name="stopBefore">The distance to keep from a wall; null for the radius of a body.</param>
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
            isFree &= TryFollowGround(entity, ref place, ahead, length, WallHeight, stopBefore ?? MoveUtil.BodyRadius);
            place = OnGround(entity, place);
            if (!isFree || length < leastStep || !MoveUtil.CheckDirSlope(direction)) return Result(place, tgtPos);
        }

        return Reach(entity, tgtPos, target);
    }

    /// <summary>
    /// Returns the end position of a teleport: the target if the straight line is free or a path leads there, otherwise the last free position on the
    /// line.
    /// </summary>
    /// <param name="rayCastHeight">The height above the ground at which obstacles are searched.</param>
    /// <param name="wallsCount">Whether a wall of <see cref="Entity.GetNotMoveWall"/> stops the teleport even if a path leads around it.</param>
    public static float[] FindTeleportEnd(CombatEntity entity, float[] startPos, float[] tgtPos, float rayCastHeight, bool wallsCount)
    {
        // Scripts may aim at the user's own height, but paths end on the ground.
        Vector3 place = Point(startPos), target = OnGround(entity, Point(tgtPos)), way = Flat(target - place), direction = Mathx.NormalizeOrZero(way);
        float length = way.Length();
        var end = place;
        bool meetsWall = MoveUtil.CheckRayColliderDwall(entity, place, length, direction, rayCastHeight)
            || !TryFollowGround(entity, ref end, direction, length, rayCastHeight, margin: 0);
        if (!meetsWall && MoveUtil.CheckCanInstantMoveTo(entity, place, length, direction, rayCastHeight)) return Reach(entity, tgtPos, target);
        if (!(meetsWall && wallsCount) && entity.CalculatePath(target) is { } path && Vector3.Distance(path[^1], target) <= EntityPathfinding.ArrivalTolerance)
            return Reach(entity, tgtPos, path[^1]);

        // A teleport shorter than a step is checked as well, or several of them could pass a wall.
        int steps = Math.Max((int)(length / TeleportStep), 1);
        for (int i = 1; i <= steps; i++)
        {
            length = i == steps ? Flat(target - place).Length() : TeleportStep;
            end = place;
            if (!TryFollowGround(entity, ref end, direction, length, rayCastHeight, margin: 0) || !MoveUtil.CheckCanInstantMoveTo(entity, place, length, direction, rayCastHeight))
                return Result(place, tgtPos);
            place = end;
        }

        return Reach(entity, tgtPos, target);
    }

    /// <summary>Moves a position along the ground. Returns false if a wall of <see cref="Entity.GetNotMoveWall"/> stops it.</summary>
    /// <param name="margin">The distance to keep from the wall, in metres.</param>
    private static bool TryFollowGround(CombatEntity entity, ref Vector3 place, Vector3 direction, float length, float rayCastHeight, float margin)
    {
        // In small steps: a straight line from the start would pass over a low wall behind the crest of a hill.
        for (float distance = 0; distance < length; distance += GroundStep)
        {
            var next = OnGround(entity, place + (direction * MathF.Min(GroundStep, length - distance)));
            if (MoveUtil.IsWallBetween(entity, place, next, rayCastHeight, margin)) return false;
            place = next;
        }

        return true;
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
