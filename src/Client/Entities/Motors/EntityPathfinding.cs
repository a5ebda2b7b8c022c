using Engine.Navigation;
using KX.Utility;

namespace KX.Entites;

/// <summary>Finds paths on the navigation mesh, and free positions.</summary>
internal static class EntityPathfinding
{
    /// <summary>A path that ends within this distance of its target, in metres, counts as reaching it.</summary>
    public const float ArrivalTolerance = 0.6f;

    private static readonly NavigationPath path = new();

    /// <summary>Returns the waypoints of a path, which may end before the target; null when there is none.</summary>
    public static Vector3[]? Find(Vector3 start, Vector3 target) => NavigationWorld.FindPath(start, target, path) ? [.. path.Corners] : null;

    /// <summary>
    /// Returns the length of the path to the target. Negative if there is none, if it ends elsewhere, or if it is longer than
    /// <paramref name="most"/>.
    /// </summary>
    public static float MeasurePath(Vector3 start, Vector3 target, float most)
    {
        if (!NavigationWorld.FindPath(start, target, path)) return -0.1f;
        if (path.Corners.Count < 2) return -0.2f;
        float gap = Vector3.Distance(target, path.Corners[^1]), length = path.Length;
        return gap > ArrivalTolerance ? -gap : length > most ? -most : length;
    }

    public static bool Reaches(Vector3 start, Vector3 target) =>
        NavigationWorld.FindPath(start, target, path) && Vector3.Distance(target, path.Corners[^1]) <= ArrivalTolerance;

    /// <summary>
    /// Whether the entity can move in a straight line from where it is, in the direction and over the distance from <paramref name="start"/> to
    /// <paramref name="target"/>.
    /// </summary>
    /// <param name="layer">The only layer that is checked; null for all those that block the entity.</param>
    public static bool IsFree(MovableEntity entity, Vector3 start, Vector3 target, int? layer)
    {
        float length = Vector3.Distance(start, target), distance = length;
        Vector3 wanted = Mathx.NormalizeOrZero(target - start), direction = wanted;
        return MoveUtil.CheckCanMoveTo(entity, length, ref direction, ref distance, 1 << layer) && length - distance <= 0.01f && direction == wanted;
    }

    /// <summary>Returns a position near the entity that it can reach in a straight line; its own position when there is none.</summary>
    /// <param name="angle">The first direction to try, in degrees from the entity's forward direction.</param>
    /// <param name="most">The distance of the position from the entity; less in front of an obstacle.</param>
    /// <param name="least">Directions with an obstacle up to this distance are skipped.</param>
    /// <param name="step">The angle in degrees between the directions that are tried.</param>
    public static Vector3 FindFreePosition(MovableEntity entity, float angle, float most, float least, float step)
    {
        var place = entity.GetClientPos();
        // With steps of nearly 0 degrees, the search would never end.
        if (MathF.Abs(step) < 1) step = 360;
        for (float offset = 0; MathF.Abs(offset) < 360; offset += step)
        {
            float distance = most;
            var direction = Vector3.Transform(Vector3.UnitZ, Mathx.AngleAxis(angle + offset, Vector3.UnitY) * entity.positionAgent!.Rotation);
            if (!MoveUtil.CheckCanMoveTo(entity, most, ref direction, ref distance) || distance <= least) continue;
            var found = place + (direction * distance);
            return found with { Y = entity.GetMapHeight(found.X, found.Y, found.Z) };
        }

        return place;
    }
}
