using System.Diagnostics.CodeAnalysis;
using Engine.Physics;
using KX.Const;
using KX.Core;
using KX.Manager;

namespace KX.Utility;

/// <summary>Collision of moving entities: checks whether a step is free, and shortens or redirects it at obstacles.</summary>
/// <remarks>Called for most steps of moving entities, so nothing here allocates.</remarks>
public static class MoveUtil
{
    /// <summary>The steepest slope that can be walked, in degrees. A steeper surface is a wall.</summary>
    private const float SteepestWalk = 60;

    internal const float BodyRadius = 0.6f;

    /// <summary>The distance that entities keep from walls, except in flight, in metres.</summary>
    private const float Margin = 0.02f;

    private const float ShortestStep = 0.01f;

    /// <summary>Closer than this to a wall, in metres, a step is stopped or redirected along it. Farther away, it is only shortened.</summary>
    private const float SlideDistance = 0.03f;

    private const float FootRadius = 0.2f;

    // ---- Walking ---------------------------------------------------------------------------------------------

    /// <summary>
    /// Checks a step on foot, and adapts it: shortens it before a wall, or redirects it along a wall or up a slope. Returns false when the entity
    /// can't move. A slope blocks an entity that jumps.
    /// </summary>
    /// <param name="raycastLength">How far ahead to search for obstacles, in metres.</param>
    /// <param name="moveColliderLayer">The layers that block the step; null for those of the entity.</param>
    public static bool CheckCanMoveTo(IWalker? entity, float raycastLength, ref Vector3 direction, ref float moveDistance, int? moveColliderLayer = null)
    {
        const float heightOffset = 0.3f;
        if (entity?.positionAgent.OrNull() is not { } agent) return false;
        var originP = agent.Position;
        bool jumps = entity.IsJumping();
        if (!jumps) originP.Y += heightOffset + 0.5f;

        LayerMask layers = moveColliderLayer ?? entity.GetMoveColliderLayer();
        bool isHit = PhysicsWorld.SphereCast(originP, BodyRadius, direction, raycastLength, layers, out var sphereHit);
        if (IsWallAhead(originP, direction, isHit ? sphereHit.Distance : raycastLength, layers, out _)) return false;
        if (!isHit) return true;
        if (IsSteep(sphereHit)) return StopOrSlide(originP, sphereHit, layers, ref direction, ref moveDistance);
        if (jumps) return false;
        direction = FollowSlope(direction, sphereHit);
        return true;
    }

    /// <summary>Returns false if a surface within 0.6 metres in front of the entity's knees is too steep to walk on.</summary>
    public static bool CheckSlope(IWalker entity, Vector3 direction) => CheckSlope(entity, direction, entity.GetMapHeightColliderLayer());

    /// <summary>Returns false if a surface in the given layers, close in front of the entity's knees, is too steep to walk on.</summary>
    internal static bool CheckSlope(IWalker entity, Vector3 direction, LayerMask layers)
    {
        var knee = entity.positionAgent!.Position + new Vector3(0, 0.4f, 0);
        return !PhysicsWorld.Raycast(knee, direction, BodyRadius, layers, out var hit) || !IsSteep(hit);
    }

    /// <summary>Whether a direction is flat enough to walk in it, uphill or downhill.</summary>
    public static bool CheckDirSlope(Vector3 direction) => Mathx.Angle(direction with { Y = 0 }, direction) < SteepestWalk;

    private static bool StopOrSlide(Vector3 originP, in CastHit sphereHit, LayerMask layers, ref Vector3 direction, ref float moveDistance)
    {
        if (sphereHit.Distance >= SlideDistance)
        {
            moveDistance = MathF.Min(moveDistance, sphereHit.Distance - Margin);
            return true;
        }

        if (sphereHit.Distance < ShortestStep) return false;
        var planeNormal = Mathx.NormalizeOrZero(sphereHit.Normal with { Y = 0 });
        var planeTangent = Towards(direction, Vector3.Cross(Vector3.UnitY, planeNormal));
        float tangentDist = moveDistance * Cosine(direction, planeTangent);
        if (tangentDist < ShortestStep) return false;
        if (PhysicsWorld.SphereCast(originP, BodyRadius, planeTangent, tangentDist, layers, out _) || IsWallAhead(originP, planeTangent, tangentDist, layers, out _)) return false;
        moveDistance = tangentDist;
        direction = planeTangent;
        return true;
    }

    // ---- Skills that move their user -------------------------------------------------------------------------

    /// <summary>
    /// Shortens the movement of a skill to <see cref="BodyRadius"/> from the first obstacle. Returns false if that is a wall. If it is a walkable
    /// slope, turns the direction upwards.
    /// </summary>
    public static bool CheckCanSkillMoveTo(IWalker? entity, Vector3 startPos, ref float moveDistance, ref Vector3 direction) =>
        CheckSkillMove(entity, startPos + new Vector3(0, 0.8f, 0), BodyRadius, ref moveDistance, ref direction);

    /// <summary>
    /// Shortens the movement of a skill to a given distance from the first obstacle. Returns false if that is a wall. If it is a walkable slope,
    /// turns the direction upwards.
    /// </summary>
    /// <param name="stopMoveDis">The distance to keep from the obstacle, in metres.</param>
    public static bool CheckCanSkillMoveTo(IWalker? entity, Vector3 startPos, float stopMoveDis, ref float moveDistance, ref Vector3 direction) =>
        CheckSkillMove(entity, startPos + new Vector3(0, 0.5f + (0.5f * stopMoveDis), 0), stopMoveDis, ref moveDistance, ref direction);

    /// <summary>Whether there is a wall ahead that stops a teleport skill even if a path leads around it.</summary>
    /// <param name="rayCastHeight">The height above the start at which to search, in metres.</param>
    public static bool CheckRayColliderDwall(IWalker? entity, Vector3 startPos, float raycastLength, Vector3 direction, float rayCastHeight) =>
        HasPlace(entity)
        && PhysicsWorld.Raycast(startPos + new Vector3(0, rayCastHeight, 0), direction, raycastLength, entity.GetNotMoveWall(), out _);

    /// <summary>Whether there is a wall of <see cref="IWalker.GetNotMoveWall"/> between two points on the ground that are close together.</summary>
    /// <param name="rayCastHeight">The height above the ground at which to search, in metres.</param>
    /// <param name="margin">How far to search beyond the second point, in metres.</param>
    internal static bool IsWallBetween(IWalker entity, Vector3 from, Vector3 to, float rayCastHeight, float margin = 0)
    {
        Vector3 way = to - from, flat = way with { Y = 0 };
        return CheckRayColliderDwall(entity, from, way.Length() + margin, Mathx.NormalizeOrZero(way), rayCastHeight)
            || CheckRayColliderDwall(entity, from, flat.Length() + margin, Mathx.NormalizeOrZero(flat), rayCastHeight)
            || (way.Y > 0 && !CheckDirSlope(way) && IsTopOfWall(to));

        // Whether a position on the ground is the top of a wall. Just beside a low wall, the search for the ground finds its top, too.
        bool IsTopOfWall(Vector3 place)
        {
            Collider? wall = null;
            return PhysicsWorld.OverlapSphere(place, FootRadius + Margin, entity.GetNotMoveWall(), new Span<Collider>(ref wall!)) > 0;
        }
    }

    /// <summary>Whether no wall blocks a teleport. Walkable slopes don't block it, but a wall behind them does.</summary>
    /// <param name="rayCastHeight">The height above the ground at which to search for walls, in metres.</param>
    public static bool CheckCanInstantMoveTo(IWalker? entity, Vector3 startPos, float raycastLength, Vector3 direction, float rayCastHeight)
    {
        if (!HasPlace(entity)) return false;
        LayerMask layers = entity.GetMoveSkillLayer();
        var side = Mathx.NormalizeOrZero(new Vector3(direction.Z, 0, -direction.X)) * 0.2f;
        return IsFreeOfWalls(startPos, direction, raycastLength, rayCastHeight, layers)
            && IsFreeOfWalls(startPos + side, direction, raycastLength, rayCastHeight, layers)
            && IsFreeOfWalls(startPos - side, direction, raycastLength, rayCastHeight, layers);
    }

    private static bool IsFreeOfWalls(Vector3 ground, Vector3 direction, float length, float height, LayerMask layers)
    {
        var start = ground + new Vector3(0, height, 0);
        while (PhysicsWorld.Raycast(start, direction, length, layers, out var hit))
        {
            if (IsSteep(hit)) return false;
            // Without a rise, the next ray would hit the same slope again.
            start = hit.Point + new Vector3(0, MathF.Max(height, 0.1f), 0);
            length -= hit.Distance;
        }

        return true;
    }

    private static bool CheckSkillMove(IWalker? entity, Vector3 origin, float radius, ref float moveDistance, ref Vector3 direction)
    {
        if (!HasPlace(entity)) return false;
        LayerMask layers = entity.GetMoveSkillLayer();
        bool isHit = PhysicsWorld.SphereCast(origin, radius, direction, moveDistance, layers, out var hit);
        if (IsWallAhead(origin, direction, isHit ? hit.Distance : moveDistance, layers, out var wall))
        {
            moveDistance = MathF.Max(wall.Distance - radius, 0);
            return false;
        }

        if (!isHit) return true;
        if (IsSteep(hit))
        {
            moveDistance = hit.Distance >= SlideDistance ? hit.Distance - Margin : 0;
            return false;
        }

        moveDistance = hit.Distance;
        direction = FollowSlope(direction, hit);
        return true;
    }

    // ---- Flying ----------------------------------------------------------------------------------------------

    /// <summary>
    /// Checks a step in flight. Before an obstacle, shortens it, redirects it along the surface or raises it by 0.3 metres. Returns false when no way
    /// is free.
    /// </summary>
    /// <param name="direction">The step's direction, a unit vector.</param>
    /// <param name="deltaVec">The step, which is replaced by the possible one.</param>
    public static bool CheckCanFlyForward(IWalker? entity, Vector3 direction, float moveDistance, ref Vector3 deltaVec)
    {
        const float distanceKept = 0.6f;
        if (!HasPlace(entity) || entity.headNode.OrNull() is not { } headNode) return false;
        LayerMask layers = entity.GetMoveColliderLayer();
        var feet = entity.positionAgent!.Position + new Vector3(0, 0.01f, 0);
        var head = headNode.Position;
        var middle = (feet + head) / 2;
        var quarter = (head - feet) / 4;

        if (!PhysicsWorld.CapsuleCast(feet + quarter, head - quarter, 0.3f, direction, moveDistance, layers, out var hit)
            && !CastThreeRays(feet, middle, head, direction, moveDistance, layers, out hit)) return true;
        if (hit.Distance > distanceKept)
        {
            deltaVec = direction * (hit.Distance - distanceKept);
            return true;
        }

        if (!TryFlyAlong(direction, hit.Normal, out var along)) return false;
        float alongDistance = moveDistance * Cosine(direction, along);
        if (!CastThreeRays(feet, middle, head, along, alongDistance, layers, out _))
        {
            deltaVec = along * alongDistance;
            return true;
        }

        var lift = new Vector3(0, 0.3f, 0);
        if (!CastThreeRays(feet + lift, middle + lift, head + lift, direction, moveDistance, layers, out hit))
        {
            deltaVec += lift;
            return true;
        }

        // Above stands another obstacle. It helps only if it doesn't turn the flight the same way as the first.
        if (!TryFlyAlong(direction, hit.Normal, out var alongOther) || Mathx.Angle(alongOther, along) < 5) return false;
        if (CastThreeRays(feet + lift, middle + lift, head + lift, along, alongDistance, layers, out _)) return false;
        deltaVec = lift + (along * alongDistance);
        return true;
    }

    /// <summary>Turns a flight direction so that it runs along the surface ahead. Returns false when the flight meets the surface head-on.</summary>
    private static bool TryFlyAlong(Vector3 direction, Vector3 normal, out Vector3 along)
    {
        float angle = Mathx.Angle(direction, normal);
        var axis = Mathx.NormalizeOrZero(Vector3.Cross(direction, normal));
        along = Towards(direction, Vector3.Cross(axis, normal));
        return MathF.Min(angle, 180 - angle) >= 5;
    }

    // ---- Ground and water ------------------------------------------------------------------------------------

    /// <summary>Finds the ground under a foot, which has a radius of 0.2 metres. Returns false when there is none.</summary>
    public static bool CheckDownRayCast(IWalker entity, Vector3 pos, out CastHit hit, float rayLength)
    {
        LayerMask layers = entity.GetMapHeightColliderLayer();
        return PhysicsWorld.SphereCast(pos, FootRadius, -Vector3.UnitY, rayLength, layers, out hit)
            || PhysicsWorld.Raycast(pos, -Vector3.UnitY, rayLength, layers, out hit);
    }

    /// <summary>Finds the surface exactly below a point or, without one, the ground up to 0.2 metres beside it.</summary>
    /// <param name="up">Whether to search for the surface above the point instead. Without one, the ground below still counts.</param>
    public static bool DoubleDownRayCast(IWalker entity, Vector3 pos, out CastHit hit, float rayLength, bool up = false)
    {
        LayerMask layers = entity.GetMapHeightColliderLayer();
        return PhysicsWorld.Raycast(pos, up ? Vector3.UnitY : -Vector3.UnitY, rayLength, layers, out hit)
            || PhysicsWorld.SphereCast(pos + new Vector3(0, FootRadius, 0), FootRadius, -Vector3.UnitY, rayLength, layers, out hit);
    }

    /// <summary>Whether a point is at sea: the ground material there is the sea, and the first surface within 1.8 metres below is water.</summary>
    public static bool CheckInWater(IWalker entity, float x, float y, float z)
    {
        var ground = Facade.GetManager<FootstepsManager>().OrNull()?.getFootstepInfo(x, z);
        return ground?.material == FootstepsManager.OCEAN_MAT
            && CheckDownRayCast(entity, new Vector3(x, y + 0.4f, z), out var hit, 2)
            && hit.GameObject.Layer == LayerDefine.LAYER_WATER;
    }

    private static bool HasPlace([NotNullWhen(true)] IWalker? entity) => entity?.positionAgent.OrNull() is not null;

    // ---- Directions and surfaces -----------------------------------------------------------------------------

    /// <summary>
    /// Whether the first surface on a line is a wall. Complements a sphere cast, which ignores walls that the sphere overlaps at its start: a thin
    /// entity gets that close to them.
    /// </summary>
    private static bool IsWallAhead(Vector3 origin, Vector3 direction, float distance, LayerMask layers, out CastHit wall) =>
        PhysicsWorld.Raycast(origin, direction, distance, layers, out wall) && IsSteep(wall);

    private static bool IsSteep(in CastHit hit) => Mathx.Angle(hit.Normal, Vector3.UnitY) > SteepestWalk;

    private static Vector3 FollowSlope(Vector3 direction, in CastHit slope)
    {
        float angle = Mathx.Angle(slope.Normal, Vector3.UnitY);
        var axis = Vector3.Cross(direction, Vector3.UnitY);
        return Vector3.Transform(direction, Mathx.AngleAxis(angle, axis));
    }

    /// <summary>Returns the direction of sliding along a surface: the tangent or its opposite, whichever is closer to the given direction.</summary>
    private static Vector3 Towards(Vector3 direction, Vector3 tangent) => Vector3.Dot(direction, tangent) < 0 ? -tangent : tangent;

    private static float Cosine(Vector3 a, Vector3 b) => MathF.Cos(Mathx.Angle(a, b) * Mathx.DegreesToRadians);

    /// <summary>Casts three parallel rays, one after the other until one hits. Returns whether one did.</summary>
    private static bool CastThreeRays(Vector3 first, Vector3 second, Vector3 third, Vector3 direction, float distance, LayerMask layers, out CastHit hit) =>
        PhysicsWorld.Raycast(first, direction, distance, layers, out hit)
        || PhysicsWorld.Raycast(second, direction, distance, layers, out hit)
        || PhysicsWorld.Raycast(third, direction, distance, layers, out hit);
}
