using Framework;

namespace GameServer.Land;

/// <summary>Finds the way of one creature around obstacles, one waypoint at a time.</summary>
internal sealed class PathFollower(Ground ground)
{
    /// <summary>The maximum number of cells that a path search examines.</summary>
    private const int MaxVisitedCells = 400;
    /// <summary>Seconds between two path searches of a creature.</summary>
    private const double Interval = 0.5;

    private Vector2 waypoint;
    private double searchedAt = double.NegativeInfinity;

    /// <summary>Whether the creature can't get any nearer to its destination.</summary>
    public bool IsStuck { get; private set; }

    /// <summary>
    /// Returns the position to walk to next, in a straight line: the destination, or a waypoint on a path towards it. If no path leads
    /// nearer, returns the position of the creature at the last search.
    /// </summary>
    public Vector2 NextWaypoint(Vector2 from, Vector2 to, double now)
    {
        if (ground.IsWalkable(from, to))
        {
            IsStuck = false;
            return to;
        }

        if (now >= searchedAt + Interval) (waypoint, searchedAt) = (FindWaypoint(from, to), now);
        return waypoint;
    }

    /// <summary>
    /// Searches a path to the destination, or as near to it as possible. Returns the last point of the path that can be reached in a
    /// straight line, or the start if no path leads nearer.
    /// </summary>
    private Vector2 FindWaypoint(Vector2 from, Vector2 to)
    {
        AStar.Search(Ground.CellAt(from), out var path, new Search(ground, Ground.CellAt(to)), MaxVisitedCells);
        IsStuck = path is null;
        return path is null ? from : path.Skip(1).Select(static point => new Vector2(point.X, point.Y)).TakeWhile((point, i) => i == 0 || ground.IsWalkable(from, point)).Last();
    }

    /// <summary>The rules of the path search: possible steps, and their costs of 10, or 14 for a diagonal one.</summary>
    private sealed class Search(Ground ground, Point2 goal) : AStarMethod
    {
        public int GetG(Point2 point, Direction8 direction) => Direction8Utility.IsDiagonal(direction) ? 14 : 10;

        public int GetH(Point2 point)
        {
            var (x, y) = (Math.Abs(point.X - goal.X), Math.Abs(point.Y - goal.Y));
            return (Math.Max(x, y) * 10) + (Math.Min(x, y) * 4);
        }

        public int GetGOnTurn() => 0;

        /// <summary>
        /// Whether a creature can step to a neighbouring cell. A diagonal step needs both cells beside it free, so that creatures don't cut
        /// corners.
        /// </summary>
        public bool CanMove(Point2 point, Point2 next) => ground.IsWalkable(next.X, next.Y) && ground.IsWalkable(point.X, next.Y) && ground.IsWalkable(next.X, point.Y);

        public bool IsArrive(Point2 point) => point == goal;
    }
}
