using Engine.Physics;

namespace Recipes.Countryside;

/// <summary>The colliders of a landscape: the ground, the beds of lake and streams, and invisible walls at the foot of the cliffs.</summary>
internal sealed class Barriers(Ground ground)
{
    /// <summary>Height of a swimmer's feet in the lake, whose surface is at height 0.</summary>
    private const float SwimmingHeight = -0.4f;

    public void AddTo(RecipeContext context, GameObject land)
    {
        var within = ground.Triangles.Where(triangle => ground.Relief.BeyondCliffs(MiddleOf(triangle)) < 4).ToLookup(triangle => IsWet(MiddleOf(triangle)));
        Collide(land, "Ground", within[false], static corner => corner);
        // Excluded from the navigation mesh, so that paths use the bridge instead of the water.
        var bed = context.CreateObject("Beds", land);
        bed.Layer = context.FindLayer("Water");
        bed.Tag = "water";
        Collide(bed, "Beds", within[true], corner => ground.Relief.Shore.SignedDistance(new Vector2(corner.X, corner.Z)) < 0 ? corner with { Y = MathF.Max(corner.Y, SwimmingHeight) } : corner);

        var walls = new MeshBuilder();
        AddWall(walls, ground.Relief.Cliffs, aside: -1.2f, height: 14);
        if (walls.TriangleCount == 0) return;
        var air = context.CreateObject("Air walls", land);
        air.Layer = context.FindLayer("AirWall");
        context.AddCollider(air, walls, "Air walls");
    }

    private void Collide(GameObject owner, string name, IEnumerable<(int A, int B, int C)> triangles, Func<Vector3, Vector3> place)
    {
        int[] indices = [.. triangles.SelectMany(static triangle => new[] { triangle.A, triangle.B, triangle.C })];
        int[] used = [.. indices.Distinct()];
        var numbers = used.Index().ToDictionary(static item => item.Item, static item => item.Index);
        owner.AddComponent<MeshCollider>().Mesh = new CollisionMesh(Array.ConvertAll(used, corner => place(ground.Corners[corner])), Array.ConvertAll(indices, corner => numbers[corner])) { Name = name };
    }

    private Vector2 MiddleOf((int A, int B, int C) triangle)
    {
        var middle = (ground.Corners[triangle.A] + ground.Corners[triangle.B] + ground.Corners[triangle.C]) / 3;
        return new Vector2(middle.X, middle.Z);
    }

    private bool IsWet(Vector2 place) => ground.Relief.Shore.SignedDistance(place) < -0.3f || ground.Relief.IsStream(place);

    /// <summary>Adds a two-sided wall along a closed line.</summary>
    /// <param name="aside">Distance of the wall from the line: positive inside, negative outside.</param>
    /// <param name="height">Height of the wall above the ground.</param>
    private void AddWall(MeshBuilder walls, Course line, float aside, float height)
    {
        const int Step = 4;
        const float Sunk = 3;
        var posts = new List<(Vector3 Foot, Vector3 Top)>();
        for (int i = 0; i < line.Points.Length; i += Step)
        {
            var place = line.Points[i] + (line.Left(i) * aside);
            float foot = ground.HeightAt(place);
            posts.Add((new Vector3(place.X, foot - Sunk, place.Y), new Vector3(place.X, foot + height, place.Y)));
        }

        for (int i = 0; i < posts.Count; i++)
        {
            var (from, to) = (posts[i], posts[(i + 1) % posts.Count]);
            walls.Quad(from.Foot, from.Top, to.Top, to.Foot).Quad(to.Foot, to.Top, from.Top, from.Foot);
        }
    }
}
