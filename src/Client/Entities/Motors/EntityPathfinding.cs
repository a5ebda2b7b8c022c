using Engine.Navigation;
using KX.Utility;

namespace KX.Entites;

/// <summary>Finds paths on the navigation mesh, and free positions.</summary>
internal static class EntityPathfinding
{
    /// <summary>A path that ends within this distance of its target reaches it.</summary>
    public const float Near = 0.6f;

    private static readonly NavigationPath path = new();

    /// <summary>Returns the waypoints of a path; null when there is none.</summary>
    public static Vector3[]? Find(Vector3 start, Vector3 target) => NavigationWorld.FindPath(start, target, path) ? [.. path.Corners] : null;

    /// <summary>
    /// Returns the length of a path. Negative results are: -0.1 when there is none, -0.2 when it is a single point, otherwise the distance
    /// between its end and the target, or <paramref name="most"/> when it is longer than that.
    /// </summary>
    public static float Measure(Vector3 start, Vector3 target, float most)
    {
        if (!NavigationWorld.FindPath(start, target, path)) return -0.1f;
        if (path.Corners.Count < 2) return -0.2f;
        float gap = Vector3.Distance(target, path.Corners[^1]), length = path.Length;
        return gap > Near ? -gap : length > most ? -most : length;
    }

    public static bool Reaches(Vector3 start, Vector3 target) =>
        NavigationWorld.FindPath(start, target, path) && Vector3.Distance(target, path.Corners[^1]) <= Near;

    /// <summary>Whether an entity can move in a straight line between two positions.</summary>
    public static bool IsFree(MovableEntity entity, Vector3 start, Vector3 target, int? layer)
    {
        float length = Vector3.Distance(start, target), distance = length;
        Vector3 wanted = Mathx.NormalizeOrZero(target - start), direction = wanted;
        return MoveUtil.CheckCanMoveTo(entity, length, ref direction, ref distance, 1 << layer) && length - distance <= 0.01f && direction == wanted;
    }

    /// <summary>Searches around the entity, from an angle on, for a direction with free space; returns its own position when there is none.</summary>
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
