using Engine.Physics;

namespace Recipes.Countryside;

/// <summary>Says where one can go on a piece of land: ground to walk on, and walls of air before the cliffs and the deep water.</summary>
/// <param name="ford">How deep one can wade.</param>
internal sealed class Barriers(Ground ground, float ford)
{
    public void AddTo(RecipeContext context, GameObject land)
    {
        var within = ground.Triangles.Where(triangle => ground.Relief.BeyondCliffs(MiddleOf(triangle)) < 4).ToLookup(triangle => IsWet(MiddleOf(triangle)));
        Collide(land, "Ground", within[false]);
        // Who finds a way by himself keeps out of the water and takes the bridge.
        var bed = context.CreateObject("Beds", land);
        bed.Layer = context.FindLayer("Water");
        bed.Tag = "water";
        Collide(bed, "Beds", within[true]);

        var walls = new MeshBuilder();
        AddWall(walls, ground.Relief.Cliffs, static _ => -1.2f, static foot => foot + 14);
        // Too high to step over from the ford, and low enough for jetties to lead across.
        AddWall(walls, ground.Relief.Shore, FindFord, static _ => 0.5f);
        if (walls.TriangleCount == 0) return;
        var air = context.CreateObject("Air walls", land);
        air.Layer = context.FindLayer("AirWall");
        context.AddCollider(air, walls, "Air walls");
    }

    private void Collide(GameObject owner, string name, IEnumerable<(int A, int B, int C)> triangles)
    {
        int[] indices = [.. triangles.SelectMany(static triangle => new[] { triangle.A, triangle.B, triangle.C })];
        int[] used = [.. indices.Distinct()];
        var numbers = used.Index().ToDictionary(static item => item.Item, static item => item.Index);
        owner.AddComponent<MeshCollider>().Mesh = new CollisionMesh(Array.ConvertAll(used, corner => ground.Corners[corner]), Array.ConvertAll(indices, corner => numbers[corner])) { Name = name };
    }

    private Vector2 MiddleOf((int A, int B, int C) triangle)
    {
        var middle = (ground.Corners[triangle.A] + ground.Corners[triangle.B] + ground.Corners[triangle.C]) / 3;
        return new Vector2(middle.X, middle.Z);
    }

    private bool IsWet(Vector2 place) => ground.Relief.Shore.Outside(place) < -0.3f || ground.Relief.IsStream(place);

    /// <summary>How far out from a point of the shore the lake gets too deep.</summary>
    private float FindFord(int point)
    {
        var shore = ground.Relief.Shore;
        float out_ = 0;
        while (out_ < 10 && ground.HeightAt(shore.Points[point] + (shore.Left(point) * out_)) > -ford) out_ += 0.2f;
        return out_;
    }

    /// <summary>Adds a wall along a closed line, that one bumps into from both sides.</summary>
    /// <param name="aside">How far within the line it stands, by the point.</param>
    /// <param name="top">How high it reaches, by the height of the ground.</param>
    private void AddWall(MeshBuilder walls, Course line, Func<int, float> aside, Func<float, float> top)
    {
        const int Step = 4;
        const float Sunk = 3;
        var posts = new List<(Vector3 Foot, Vector3 Top)>();
        for (int i = 0; i < line.Points.Length; i += Step)
        {
            var place = line.Points[i] + (line.Left(i) * aside(i));
            float height = ground.HeightAt(place);
            posts.Add((new Vector3(place.X, height - Sunk, place.Y), new Vector3(place.X, top(height), place.Y)));
        }

        for (int i = 0; i < posts.Count; i++)
        {
            var (from, to) = (posts[i], posts[(i + 1) % posts.Count]);
            walls.Quad(from.Foot, from.Top, to.Top, to.Foot).Quad(to.Foot, to.Top, from.Top, from.Foot);
        }
    }
}
