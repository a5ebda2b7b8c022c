using Crafts.Shapes;

namespace Crafts.Landscape;

/// <summary>Distributes the vertices of the terrain mesh: densely along everything that needs a clean edge, sparsely elsewhere.</summary>
public sealed class GroundPoints
{
    /// <summary>
    /// Cell size of the grid that finds neighbours, in metres. The search covers two cells on each side, so <see cref="RoomAt"/> must not return more
    /// than twice this size.
    /// </summary>
    private const float Cell = 4;

    private readonly LandPlan plan;
    private readonly TerrainHeight relief;
    private readonly SeededRandom dice;
    private readonly List<Vector2> points = [];
    private readonly Dictionary<(int X, int Y), List<Vector2>> cells = [];

    private GroundPoints(LandPlan plan, TerrainHeight relief)
    {
        this.plan = plan;
        this.relief = relief;
        dice = new SeededRandom(plan.Seed);
    }

    /// <summary>Returns the vertices of the terrain mesh, row by row, so that neighbours in the list are near each other.</summary>
    public static Vector2[] Spread(LandPlan plan, TerrainHeight relief)
    {
        var work = new GroundPoints(plan, relief);
        work.AddEdges();
        work.AddBorder();
        work.Fill();
        return [.. work.points.OrderBy(static point => (int)MathF.Floor(point.Y / 6)).ThenBy(static point => (int)MathF.Floor(point.Y / 6) % 2 == 0 ? point.X : -point.X)];
    }

    private void AddEdges()
    {
        foreach (var path in relief.Paths) AddAlong(path.Course, spacing: 1.9f, -path.HalfWidth, 0, path.HalfWidth);
        foreach (var stream in relief.Streams) AddAlong(stream.Course, 2, -stream.HalfWidth - 1.4f, -stream.HalfWidth, 0, stream.HalfWidth, stream.HalfWidth + 1.4f);
        AddAlong(relief.Shore, 2.2f, -1.6f, 0, 1.5f);
        AddAlong(relief.Cliffs, 2.6f, 0.3f, -2, -3.9f, -6.2f);
        foreach (var platform in plan.Platforms)
            for (int i = 0; i < 9; i++) Add(platform.At + (Around(i / 9f) * platform.Radius), 1.2f);
        foreach (var area in plan.Areas)
            if (area.Fade <= 0) AddAlong(new Course(area.Outline, isClosed: true), 2.4f, 0);
    }

    /// <summary>Adds rows of points along a curve.</summary>
    /// <param name="spacing">The approximate distance between the points of a row, in metres.</param>
    /// <param name="distances">The distance of each row from the curve, in metres; positive to its left.</param>
    private void AddAlong(Course course, float spacing, params ReadOnlySpan<float> distances)
    {
        if (course.IsEmpty) return;
        for (float at = 0; at < course.Points.Length; at += spacing)
        {
            int point = (int)at;
            var left = course.Left(point);
            foreach (float distance in distances) Add(course.Points[point] + (left * (distance + dice.Between(-0.12f, 0.12f))), spacing * 0.45f);
        }
    }

    private void AddBorder()
    {
        var (from, to) = (-plan.Margin, plan.Size + plan.Margin);
        const int Steps = 34;
        for (int i = 0; i < Steps; i++)
        {
            float along = Mathx.Lerp(from, to, i / (float)Steps), back = from + to - along;
            foreach (var corner in (ReadOnlySpan<Vector2>)[new(along, from), new(to, along), new(back, to), new(from, back)]) Add(corner, 0.1f);
        }
    }

    /// <summary>Fills the remaining area with random points that keep a minimum distance to all others.</summary>
    private void Fill()
    {
        float side = plan.Size + (plan.Margin * 2);
        int throws = (int)(side * side * 0.9f);
        for (int i = 0; i < throws; i++)
        {
            var place = new Vector2(dice.Between(0, side), dice.Between(0, side)) - new Vector2(plan.Margin);
            Add(place, RoomAt(place));
        }
    }

    private float RoomAt(Vector2 place)
    {
        if (relief.BeyondCliffs(place) > 7) return 6;
        return relief.Shore.DistanceToBounds(place) == 0 && relief.Shore.SignedDistance(place) < -4 ? 6.5f : 3.1f;
    }

    private void Add(Vector2 point, float room)
    {
        float least = -plan.Margin, most = plan.Size + plan.Margin;
        if (point.X < least || point.Y < least || point.X > most || point.Y > most) return;
        var (x, y) = ((int)MathF.Floor(point.X / Cell), (int)MathF.Floor(point.Y / Cell));
        for (int row = y - 2; row <= y + 2; row++)
            for (int column = x - 2; column <= x + 2; column++)
                if (cells.TryGetValue((column, row), out var near) && near.Exists(other => Vector2.DistanceSquared(other, point) < room * room)) return;

        if (!cells.TryGetValue((x, y), out var cell)) cells.Add((x, y), cell = []);
        cell.Add(point);
        points.Add(point);
    }

    private static Vector2 Around(float share)
    {
        var (sin, cos) = MathF.SinCos(share * MathF.Tau);
        return new Vector2(cos, sin);
    }
}
