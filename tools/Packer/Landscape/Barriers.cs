using Engine.Physics;
using Packer.Shapes;

namespace Packer.Landscape;

/// <summary>Says where one can go on a piece of land: ground to walk on, and walls of air before the cliffs and the deep water.</summary>
/// <param name="ford">How deep one can wade.</param>
/// <param name="gaps">Where the walls leave a gap: x, z and radius.</param>
internal sealed class Barriers(Ground ground, float ford, Vector3[] gaps)
{
    public void AddTo(RecipeContext context, GameObject land)
    {
        var within = ground.Triangles.Where(triangle => ground.Relief.BeyondCliffs(MiddleOf(triangle)) < 4).ToLookup(triangle => IsDeep(triangle) || IsStream(MiddleOf(triangle)));
        Collide(land, "Ground", within[false]);
        // Who finds a way by himself keeps out of the water and takes the bridge.
        var bed = context.CreateObject("Beds", land);
        bed.Layer = context.FindLayer("Water");
        Collide(bed, "Beds", within[true]);

        var walls = new MeshBuilder();
        AddWall(walls, ground.Relief.Cliffs, aside: -1.2f, height: 14);
        AddWall(walls, ground.Relief.Shore, aside: FindFord(), height: 5);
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

    private bool IsDeep((int A, int B, int C) triangle) =>
        MathF.Min(ground.Corners[triangle.A].Y, MathF.Min(ground.Corners[triangle.B].Y, ground.Corners[triangle.C].Y)) < -ford && ground.Relief.Shore.Contains(MiddleOf(triangle));

    private bool IsStream(Vector2 place) =>
        ground.Relief.Streams.Any(stream => stream.Course.LeastDistance(place) < stream.HalfWidth && stream.Course.Distance(place) < stream.HalfWidth);

    /// <summary>How far out from the shore the lake gets too deep.</summary>
    private float FindFord()
    {
        float out_ = 0;
        while (ground.Relief.Shore is { IsEmpty: false } shore && out_ < 10 && ground.Relief.HeightAt(shore.Points[0] + (shore.Left(0) * out_)) > -ford) out_ += 0.2f;
        return out_;
    }

    /// <summary>Adds a wall along a closed line, that one bumps into from both sides.</summary>
    /// <param name="aside">How far within the line it stands.</param>
    private void AddWall(MeshBuilder walls, Course line, float aside, float height)
    {
        const int Step = 4;
        const float Sunk = 3;
        var feet = new List<Vector3>();
        for (int i = 0; i < line.Points.Length; i += Step)
        {
            var place = line.Points[i] + (line.Left(i) * aside);
            feet.Add(new Vector3(place.X, ground.HeightAt(place) - Sunk, place.Y));
        }

        for (int i = 0; i < feet.Count; i++)
        {
            var (from, to, up) = (feet[i], feet[(i + 1) % feet.Count], new Vector3(0, height + Sunk, 0));
            var middle = new Vector2(from.X + to.X, from.Z + to.Z) / 2;
            if (Array.Exists(gaps, gap => Vector2.Distance(middle, new Vector2(gap.X, gap.Y)) < gap.Z)) continue;
            walls.Quad(from, from + up, to + up, to).Quad(to, to + up, from + up, from);
        }
    }
}
