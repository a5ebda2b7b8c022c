using Engine.Graphics;
using Engine.Physics;
using Engine.Rendering;
using Packer.Landscape;
using Packer.Shapes;

namespace Packer.Recipes;

/// <summary>The ground of a plan, in squares that are drawn one by one, with a mesh to walk on and walls of air where nobody should go.</summary>
public sealed class Land : Recipe<GameObject>
{
    /// <summary>The file that says how the land lies.</summary>
    public string Plan = "";

    public Material? Surface;

    /// <summary>The side of the squares.</summary>
    public float Square = 35;

    /// <summary>How much each facet shows its own slope and colour: 0 for smooth hills, 1 for hard edges.</summary>
    public float Facets = 0.35f;

    /// <summary>Whether hills darken what lies behind them. Slopes that face away from the sun are dark in any case.</summary>
    public bool ThrowsShadows;

    /// <summary>How deep one can wade.</summary>
    public float Ford = 0.6f;

    /// <summary>Where the walls of air leave a gap: x, z and radius.</summary>
    public Vector3[] Gaps = [];

    protected override GameObject Build(RecipeContext context)
    {
        var ground = Ground.Of(context, Plan);
        var land = context.CreateObject(nameof(Land));
        land.Layer = context.FindLayer("Ground");
        AddColliders(context, ground, land);
        var slopes = FindSlopes(ground);
        var squares = ground.Triangles.GroupBy(triangle => SquareOf(ground.Corners[triangle.A])).OrderBy(static square => square.Key);
        foreach (var square in squares)
        {
            var part = context.CreateObject($"Ground {square.Key.X} {square.Key.Y}", land);
            part.Layer = land.Layer;
            var renderer = part.AddComponent<MeshRenderer>();
            renderer.Mesh = BuildSquare(ground, slopes, [.. square]);
            renderer.SharedMaterial = Surface;
            renderer.ShadowCasting = ThrowsShadows ? ShadowCasting.On : ShadowCasting.Off;
        }

        return land;
    }

    // ---- Where one can go ----------------------------------------------------------------------------------------

    private void AddColliders(RecipeContext context, Ground ground, GameObject land)
    {
        var within = ground.Triangles.Where(triangle => ground.Relief.Cliffs.Outside(MiddleOf(ground, triangle)) < 4 || ground.Relief.Cliffs.IsEmpty).ToLookup(triangle => IsDeep(ground, triangle) || IsStream(ground, MiddleOf(ground, triangle)));
        land.AddComponent<MeshCollider>().Mesh = Collide("Ground", ground.Corners, within[false]);
        // Who finds a way by himself keeps out of the water and takes the bridge.
        var bed = context.CreateObject("Beds", land);
        bed.Layer = context.FindLayer("Water");
        bed.AddComponent<MeshCollider>().Mesh = Collide("Beds", ground.Corners, within[true]);

        var walls = new MeshBuilder();
        AddWall(walls, ground, ground.Relief.Cliffs, aside: -1.2f, height: 14);
        AddWall(walls, ground, ground.Relief.Shore, aside: FindFord(ground), height: 5);
        if (walls.TriangleCount == 0) return;
        var air = context.CreateObject("Air walls", land);
        air.Layer = context.FindLayer("AirWall");
        var mesh = walls.ToMesh();
        air.AddComponent<MeshCollider>().Mesh = new CollisionMesh(mesh.Vertices, mesh.Indices) { Name = "Air walls" };
    }

    private static CollisionMesh Collide(string name, Vector3[] corners, IEnumerable<(int A, int B, int C)> triangles)
    {
        int[] indices = [.. triangles.SelectMany(static triangle => new[] { triangle.A, triangle.B, triangle.C })];
        int[] used = [.. indices.Distinct()];
        var numbers = used.Index().ToDictionary(static item => item.Item, static item => item.Index);
        return new CollisionMesh(Array.ConvertAll(used, corner => corners[corner]), Array.ConvertAll(indices, corner => numbers[corner])) { Name = name };
    }

    private static Vector2 MiddleOf(Ground ground, (int A, int B, int C) triangle)
    {
        var middle = (ground.Corners[triangle.A] + ground.Corners[triangle.B] + ground.Corners[triangle.C]) / 3;
        return new Vector2(middle.X, middle.Z);
    }

    private bool IsDeep(Ground ground, (int A, int B, int C) triangle) =>
        MathF.Min(ground.Corners[triangle.A].Y, MathF.Min(ground.Corners[triangle.B].Y, ground.Corners[triangle.C].Y)) < -Ford
        && ground.Relief.Shore.Contains(MiddleOf(ground, triangle));

    private static bool IsStream(Ground ground, Vector2 place) =>
        ground.Relief.Streams.Any(stream => stream.Course.LeastDistance(place) < stream.HalfWidth && stream.Course.Distance(place) < stream.HalfWidth);

    /// <summary>How far out from the shore the lake gets too deep.</summary>
    private float FindFord(Ground ground)
    {
        float out_ = 0;
        while (ground.Relief.Shore is { IsEmpty: false } shore && out_ < 10 && ground.Relief.HeightAt(shore.Points[0] + (InwardAt(shore, 0) * out_)) > -Ford) out_ += 0.2f;
        return out_;
    }

    private static Vector2 InwardAt(Course line, int point)
    {
        var left = line.Left(point);
        return line.Contains(line.Points[point] + (left * 0.5f)) ? left : -left;
    }

    /// <summary>A wall along a closed line, that one bumps into from both sides.</summary>
    /// <param name="aside">How far within the line it stands.</param>
    private void AddWall(MeshBuilder walls, Ground ground, Course line, float aside, float height)
    {
        const int Step = 4;
        var feet = new List<Vector3>();
        for (int i = 0; i < line.Points.Length; i += Step)
        {
            var place = line.Points[i] + (InwardAt(line, i) * aside);
            feet.Add(new Vector3(place.X, ground.HeightAt(place) - 3, place.Y));
        }

        for (int i = 0; i < feet.Count; i++)
        {
            var (from, to, up) = (feet[i], feet[(i + 1) % feet.Count], new Vector3(0, height + 3, 0));
            if (Array.Exists(Gaps, gap => Vector2.Distance(new Vector2(from.X + to.X, from.Z + to.Z) / 2, new Vector2(gap.X, gap.Y)) < gap.Z)) continue;
            walls.Quad(from, from + up, to + up, to).Quad(to, to + up, from + up, from);
        }
    }

    // ---- What one sees -------------------------------------------------------------------------------------------

    private (int X, int Y) SquareOf(Vector3 place) => ((int)MathF.Floor(place.X / Square), (int)MathF.Floor(place.Z / Square));

    /// <summary>The mean direction at every corner.</summary>
    private static Vector3[] FindSlopes(Ground ground)
    {
        var slopes = new Vector3[ground.Corners.Length];
        foreach (var triangle in ground.Triangles)
        {
            var facing = ground.FacingOf(triangle);
            foreach (int corner in (ReadOnlySpan<int>)[triangle.A, triangle.B, triangle.C]) slopes[corner] += facing;
        }

        return Array.ConvertAll(slopes, Mathx.NormalizeOrZero);
    }

    private Mesh BuildSquare(Ground ground, Vector3[] slopes, (int A, int B, int C)[] triangles)
    {
        var (places, normals, colors) = (new Vector3[triangles.Length * 3], new Vector3[triangles.Length * 3], new Color32[triangles.Length * 3]);
        var dice = new Dice(triangles.Length);
        for (int i = 0; i < triangles.Length; i++)
        {
            var (a, b, c) = triangles[i];
            var facing = ground.FacingOf(triangles[i]);
            var middle = (ground.Corners[a] + ground.Corners[b] + ground.Corners[c]) / 3;
            var kind = ground.Paint.KindAt(middle, facing);
            var color = dice.Shade(ground.Paint.ColorOf(kind, middle, facing), 0.03f);
            float facets = facing.Y < 0.8f ? 1 : Facets;
            for (int k = 0; k < 3; k++)
            {
                int corner = k switch { 0 => a, 1 => b, _ => c };
                places[(i * 3) + k] = ground.Corners[corner];
                normals[(i * 3) + k] = Vector3.Normalize(Vector3.Lerp(slopes[corner], facing, facets));
                colors[(i * 3) + k] = (Color32)Color.Lerp(ground.Paint.ColorOf(kind, ground.Corners[corner], facing), color, facets);
            }
        }

        var mesh = new Mesh { Name = "Ground", Vertices = places, Normals = normals, Colors = colors };
        mesh.SetTriangles([.. Enumerable.Range(0, places.Length)]);
        return mesh;
    }
}
