using Framework;

namespace GameServer.Land;

/// <summary>Leads one creature around what is in its way.</summary>
internal sealed class Guide(Ground ground)
{
    /// <summary>A search gives up when it has met so many cells, and the next one is made so many seconds later.</summary>
    private const int MostCells = 400;
    private const double Interval = 0.5;

    private Vector2 corner;
    private double searched = double.NegativeInfinity;

    /// <summary>No way leads nearer to where it was to go last.</summary>
    public bool IsAtEnd { get; private set; }

    /// <summary>Where to go on to straight ahead, to come to a place in the end.</summary>
    public Vector2 Lead(Vector2 from, Vector2 to, double now)
    {
        if (ground.IsFree(from, to))
        {
            IsAtEnd = false;
            return to;
        }

        if (now >= searched + Interval) (corner, searched) = (FindCorner(from, to), now);
        return corner;
    }

    /// <summary>The last point of the way there that one sees from here.</summary>
    private Vector2 FindCorner(Vector2 from, Vector2 to)
    {
        AStar.Search(Ground.PointAt(from), out var path, new Search(ground, Ground.PointAt(to)), MostCells);
        IsAtEnd = path is null;
        return path is null ? from : path.Skip(1).Select(static point => new Vector2(point.X, point.Y)).TakeWhile((point, i) => i == 0 || ground.IsFree(from, point)).Last();
    }

    /// <summary>Straight steps cost 10, slanting ones 14.</summary>
    private sealed class Search(Ground ground, Point2 goal) : AStarMethod
    {
        public int GetG(Point2 point, Direction8 direction) => Direction8Utility.IsDiagonal(direction) ? 14 : 10;

        public int GetH(Point2 point)
        {
            var (x, y) = (Math.Abs(point.X - goal.X), Math.Abs(point.Y - goal.Y));
            return (Math.Max(x, y) * 10) + (Math.Min(x, y) * 4);
        }

        public int GetGOnTurn() => 0;

        /// <summary>Nobody slips through between two corners.</summary>
        public bool CanMove(Point2 point, Point2 next) => ground.IsFree(next.X, next.Y) && ground.IsFree(point.X, next.Y) && ground.IsFree(next.X, point.Y);

        public bool IsArrive(Point2 point) => point == goal;
    }
}
