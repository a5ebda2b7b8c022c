using Engine.Graphics;
using Engine.Rendering;

namespace Recipes.Countryside;

/// <summary>The water surfaces of a landscape: a lake and streams.</summary>
/// <remarks>
/// Vertex colours: red is the depth as a fraction of <see cref="Clear"/>, green the foam, alpha the opacity. Streams fade out where the lake
/// begins.
/// </remarks>
public sealed class Waters : Recipe<GameObject>
{
    /// <summary>The path of the landscape's .land file, a <see cref="LandPlan"/>.</summary>
    public string Plan = "";

    public Material? Lake;
    public Material? Streams;

    /// <summary>Depth of the water at which the ground becomes invisible, in metres.</summary>
    public float Clear = 1.6f;

    protected override GameObject Build(RecipeContext context)
    {
        var ground = Ground.Of(context, Plan);
        var waters = context.CreateObject(nameof(Waters));
        Add(context, waters, "Lake", BuildLake(ground), Lake);
        foreach (var stream in ground.Relief.Streams) Add(context, waters, stream.Name, BuildStream(ground, stream), Streams);
        return waters;
    }

    private static void Add(RecipeContext context, GameObject waters, string name, Mesh mesh, Material? surface)
    {
        var water = context.CreateObject(name, waters);
        water.Layer = context.FindLayer("Water");
        context.AddMesh(water, mesh, surface, ShadowCasting.Off);
    }

    /// <summary>Builds the surface of the lake from the terrain below, lifted to height 0, so that the depth is known at each vertex.</summary>
    private Mesh BuildLake(Ground ground)
    {
        var under = ground.Triangles.Where(triangle => IsUnderLake(ground, triangle.A) || IsUnderLake(ground, triangle.B) || IsUnderLake(ground, triangle.C)).ToArray();
        int[] used = [.. under.SelectMany(static triangle => new[] { triangle.A, triangle.B, triangle.C }).Distinct()];
        var numbers = used.Index().ToDictionary(static item => item.Item, static item => item.Index);
        var mesh = new Mesh
        {
            Name = "Lake",
            Vertices = Array.ConvertAll(used, corner => ground.Corners[corner] with { Y = 0 }),
            Colors = Array.ConvertAll(used, corner => ColorOf(-ground.Corners[corner].Y, foam: 0, LakeOpacityAt(ground, corner))),
        };
        mesh.SetTriangles([.. under.SelectMany(triangle => new[] { numbers[triangle.A], numbers[triangle.B], numbers[triangle.C] })]);
        return mesh;
    }

    private static bool IsUnderLake(Ground ground, int corner)
    {
        var place = ground.Corners[corner];
        return place.Y < 0 && ground.Relief.Shore.SignedDistance(new Vector2(place.X, place.Z)) < 0.5f;
    }

    private static float LakeOpacityAt(Ground ground, int corner)
    {
        var place = new Vector2(ground.Corners[corner].X, ground.Corners[corner].Z);
        return ground.Relief.IsStream(place) ? 1 - StreamOpacityAt(ground, place) : 1;
    }

    /// <summary>Returns the opacity of a stream at a map position: 1 on land, 0 on the lake, with a transition at the shore.</summary>
    private static float StreamOpacityAt(Ground ground, Vector2 place) => TerrainHeight.Ease(-1.2f, 0.6f, ground.Relief.Shore.SignedDistance(place));

    /// <summary>Builds a stream: a ribbon along its course, five vertices wide, with foam on steep parts.</summary>
    private Mesh BuildStream(Ground ground, TerrainPath stream)
    {
        const int Across = 5;
        var points = stream.Course.Points;
        var (places, colors, flow, corners) = (new List<Vector3>(), new List<Color32>(), new List<Vector2>(), new List<int>());
        for (int i = 0; i < points.Length; i++)
        {
            var left = stream.Course.Left(i);
            float drop = (stream.Heights[Math.Max(i - 2, 0)] - stream.Heights[Math.Min(i + 2, points.Length - 1)]) / 4;
            for (int k = 0; k < Across; k++)
            {
                float side = (k / (Across - 1f) * 2) - 1;
                var place = points[i] + (left * side * (stream.HalfWidth + 0.35f));
                places.Add(new Vector3(place.X, stream.Heights[i] - 0.07f, place.Y));
                colors.Add(ColorOf(1.1f * (1 - (side * side)), TerrainHeight.Ease(0.12f, 0.8f, drop), StreamOpacityAt(ground, place)));
                flow.Add(new Vector2(side * stream.HalfWidth, i));
                if (i == 0 || k == 0) continue;
                int at = places.Count - 1;
                corners.AddRange([at - Across - 1, at - Across, at - 1, at - Across, at, at - 1]);
            }
        }

        var mesh = new Mesh { Name = stream.Name, Vertices = [.. places], Colors = [.. colors], Uvs = [.. flow] };
        mesh.SetTriangles([.. corners]);
        return mesh;
    }

    private Color32 ColorOf(float depth, float foam, float share) => (Color32)new Color(Math.Clamp(depth / Clear, 0, 1), foam, 0, share);
}
