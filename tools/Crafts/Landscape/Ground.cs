using System.Collections.Concurrent;
using Crafts.Shapes;

namespace Crafts.Landscape;

/// <summary>The terrain mesh of a landscape, with queries for the height and normal at a position.</summary>
public sealed class Ground
{
    private const float Cell = 6;

    private static readonly ConcurrentDictionary<string, Lazy<Ground>> known = new();

    private readonly Dictionary<(int X, int Y), List<int>> cells = [];

    private Ground(LandPlan plan)
    {
        Plan = plan;
        Relief = new TerrainHeight(plan);
        Paint = new GroundPaint(plan, Relief);
        var places = GroundPoints.Spread(plan, Relief);
        Corners = new Vector3[places.Length];
        Parallel.For(0, places.Length, i => Corners[i] = new Vector3(places[i].X, Relief.HeightAt(places[i]), places[i].Y));
        Triangles = [.. Triangulation.Triangulate(places)];
        for (int i = 0; i < Triangles.Length; i++) Register(i);
    }

    public LandPlan Plan { get; }

    public TerrainHeight Relief { get; }

    public GroundPaint Paint { get; }

    public Vector3[] Corners { get; }

    /// <summary>The triangles of the terrain as indices into <see cref="Corners"/>, clockwise as seen from above.</summary>
    public (int A, int B, int C)[] Triangles { get; }

    /// <summary>Returns the terrain of a plan. Cached by the text of the plan, since several recipes use the same terrain.</summary>
    /// <param name="path">The file of the plan.</param>
    public static Ground Of(RecipeContext context, string path)
    {
        // Read for each caller, so that an error in the plan counts for each bundle that uses it.
        var plan = ReadPlan(context, path);
        return known.GetOrAdd(context.ReadText(path), _ => new Lazy<Ground>(() => new Ground(plan))).Value;
    }

    public float HeightAt(Vector2 place) => Find(place, out var triangle) ? HeightOn(triangle, place) : Relief.HeightAt(place);

    /// <summary>Returns the normal of the terrain's triangle at a position; straight up beyond its border.</summary>
    public Vector3 NormalAt(Vector2 place) => Find(place, out var triangle) ? FacingOf(triangle) : Vector3.UnitY;

    public Vector3 FacingOf((int A, int B, int C) triangle)
    {
        var (a, b, c) = (Corners[triangle.A], Corners[triangle.B], Corners[triangle.C]);
        return Vector3.Normalize(Vector3.Cross(b - a, c - a));
    }

    private static LandPlan ReadPlan(RecipeContext context, string path)
    {
        var plan = context.Read<LandPlan>(path);
        return SpotHeights.FindError(plan.Heights) is { } error ? throw new RecipeException($"{path}: heights: {error}") : plan;
    }

    private void Register(int triangle)
    {
        var (a, b, c) = Triangles[triangle];
        var box = Bounds.Of([Corners[a], Corners[b], Corners[c]]);
        for (int y = (int)MathF.Floor(box.Min.Z / Cell); y <= (int)MathF.Floor(box.Max.Z / Cell); y++)
        {
            for (int x = (int)MathF.Floor(box.Min.X / Cell); x <= (int)MathF.Floor(box.Max.X / Cell); x++)
            {
                if (!cells.TryGetValue((x, y), out var cell)) cells.Add((x, y), cell = []);
                cell.Add(triangle);
            }
        }
    }

    private bool Find(Vector2 place, out (int A, int B, int C) found)
    {
        found = default;
        if (!cells.TryGetValue(((int)MathF.Floor(place.X / Cell), (int)MathF.Floor(place.Y / Cell)), out var cell)) return false;
        foreach (int index in cell)
        {
            found = Triangles[index];
            if (IsRight(found.A, found.B, place) && IsRight(found.B, found.C, place) && IsRight(found.C, found.A, place)) return true;
        }

        return false;
    }

    private bool IsRight(int from, int to, Vector2 place)
    {
        var (a, b) = (Corners[from], Corners[to]);
        return ((b.X - a.X) * (place.Y - a.Z)) - ((b.Z - a.Z) * (place.X - a.X)) <= 1e-4f;
    }

    private float HeightOn((int A, int B, int C) triangle, Vector2 place)
    {
        var normal = FacingOf(triangle);
        var corner = Corners[triangle.A];
        return corner.Y - (((normal.X * (place.X - corner.X)) + (normal.Z * (place.Y - corner.Z))) / normal.Y);
    }
}
