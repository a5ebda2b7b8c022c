namespace Crafts.Shapes;

/// <summary>Delaunay triangulation of points on a plane.</summary>
/// <remarks>
/// Incremental: the triangle around each new point is split into three, and edges are flipped until no circumcircle contains another
/// point. Triangle t has the half-edges 3t, 3t + 1 and 3t + 2; each stores its start point and its twin in the adjacent triangle.
/// </remarks>
public sealed class Triangulation
{
    private const int None = -1;

    private readonly List<Vector2> points;
    private readonly List<int> starts = [];
    private readonly List<int> twins = [];
    private int last;

    private Triangulation(ReadOnlySpan<Vector2> given)
    {
        points = [.. given];
        var min = points.Aggregate(Vector2.Min);
        var max = points.Aggregate(Vector2.Max);
        float reach = Vector2.Distance(min, max) * 20;
        points.AddRange([min - new Vector2(reach), new(max.X + (reach * 2), min.Y - reach), new(min.X - reach, max.Y + (reach * 2))]);
        starts.AddRange([given.Length, given.Length + 1, given.Length + 2]);
        twins.AddRange([None, None, None]);
    }

    /// <summary>
    /// Returns the Delaunay triangles of a set of points as indices of the points, clockwise when y points up.
    /// Faster if successive points are near each other.
    /// </summary>
    public static List<(int A, int B, int C)> Triangulate(ReadOnlySpan<Vector2> points)
    {
        var work = new Triangulation(points);
        for (int i = 0; i < points.Length; i++) work.Insert(i);
        var triangles = new List<(int, int, int)>();
        for (int i = 0; i < work.starts.Count; i += 3)
        {
            var (a, b, c) = (work.starts[i], work.starts[i + 1], work.starts[i + 2]);
            if (Math.Max(a, Math.Max(b, c)) < points.Length) triangles.Add((a, c, b));
        }

        return triangles;
    }

    private static int Next(int edge) => edge % 3 == 2 ? edge - 2 : edge + 1;

    private static int Previous(int edge) => edge % 3 == 0 ? edge + 2 : edge - 1;

    private void Insert(int point)
    {
        int first = Find(points[point]) * 3;
        var (a, b, c) = (starts[first], starts[first + 1], starts[first + 2]);
        var (ab, bc, ca) = (twins[first], twins[first + 1], twins[first + 2]);
        int second = starts.Count, third = second + 3;
        starts[first + 2] = point;
        starts.AddRange([b, c, point, c, a, point]);
        twins.AddRange([None, None, None, None, None, None]);
        Pair(first, ab);
        Pair(second, bc);
        Pair(third, ca);
        Pair(first + 1, second + 2);
        Pair(second + 1, third + 2);
        Pair(third + 1, first + 2);
        Settle(first);
        Settle(second);
        Settle(third);
        last = first / 3;
    }

    /// <summary>Finds the triangle that contains a position, by walking towards it from the previously inserted point.</summary>
    private int Find(Vector2 place)
    {
        int triangle = last;
        for (int step = 0; step < starts.Count; step++)
        {
            int edge = triangle * 3, end = edge + 3;
            while (edge < end && (twins[edge] == None || Side(points[starts[edge]], points[starts[Next(edge)]], place) >= 0)) edge++;
            if (edge == end) break;
            triangle = twins[edge] / 3;
        }

        return triangle;
    }

    /// <summary>Flips an edge that violates the Delaunay condition, and then checks the other two edges of the adjacent triangle.</summary>
    private void Settle(int edge)
    {
        int twin = twins[edge];
        if (twin == None) return;
        int point = starts[Previous(edge)], other = starts[Previous(twin)];
        if (!InCircle(points[starts[edge]], points[starts[Next(edge)]], points[point], points[other])) return;

        int next = Next(edge), nextOfTwin = Next(twin);
        var (beyond, beyondTwin) = (twins[next], twins[nextOfTwin]);
        starts[next] = other;
        starts[nextOfTwin] = point;
        Pair(edge, beyondTwin);
        Pair(twin, beyond);
        Pair(next, nextOfTwin);
        Settle(edge);
        Settle(Previous(twin));
    }

    private void Pair(int edge, int twin)
    {
        twins[edge] = twin;
        if (twin != None) twins[twin] = edge;
    }

    private static double Side(Vector2 from, Vector2 to, Vector2 place) =>
        (((double)to.X - from.X) * ((double)place.Y - from.Y)) - (((double)to.Y - from.Y) * ((double)place.X - from.X));

    private static bool InCircle(Vector2 a, Vector2 b, Vector2 c, Vector2 place)
    {
        double ax = (double)a.X - place.X, ay = (double)a.Y - place.Y, bx = (double)b.X - place.X, by = (double)b.Y - place.Y, cx = (double)c.X - place.X, cy = (double)c.Y - place.Y;
        return (((ax * ax) + (ay * ay)) * ((bx * cy) - (cx * by))) - (((bx * bx) + (by * by)) * ((ax * cy) - (cx * ay)))
            + (((cx * cx) + (cy * cy)) * ((ax * by) - (bx * ay))) > 1e-9;
    }
}
