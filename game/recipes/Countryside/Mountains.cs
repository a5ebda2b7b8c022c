using Engine.Graphics;
using Engine.Rendering;

namespace Recipes.Countryside;

/// <summary>Mountains around a landscape, as scenery: the mesh gets coarser with the distance.</summary>
public sealed class Mountains : Recipe<GameObject>
{
    /// <summary>The map position from which the mountains are seen, in the centre of their circle.</summary>
    public Vector2 Center = new(128);

    /// <summary>Distances from the centre at which the mountains begin (Near) and end (Far), in metres.</summary>
    public float Near = 140;
    public float Far = 1000;

    /// <summary>Approximate height of the hills between the peaks, in metres.</summary>
    public float Foothills = 55;

    /// <summary>The peaks of the skyline: [x, height, z]. The foot of each mountain has a radius of up to 1.9 times its height.</summary>
    public Vector3[] Peaks = [];

    public float SnowLine = 190;

    /// <summary>Side of the squares into which the mountains are divided for culling, in metres.</summary>
    public float Square = 280;
    public int Seed = 1;
    public Color Forest = new(0.3f, 0.42f, 0.36f);
    public Color Meadow = new(0.5f, 0.56f, 0.36f);
    public Color Stone = new(0.5f, 0.5f, 0.57f);
    public Color Snow = new(0.95f, 0.95f, 0.98f);
    public Material? Surface;

    protected override GameObject Build(RecipeContext context)
    {
        var noise = new Noise(Seed);
        var places = SpreadPoints();
        var corners = places.Select(place => new Vector3(place.X, HeightAt(place, noise), place.Y)).ToArray();
        var squares = Triangulation.Triangulate(places).Where(triangle => IsWithin(places, triangle) && FacesLandscape(corners[triangle.A], corners[triangle.B], corners[triangle.C]))
            .GroupBy(triangle => SquareOf(places[triangle.A])).OrderBy(static square => square.Key);

        var all = context.CreateObject(nameof(Mountains));
        foreach (var square in squares)
        {
            var rocks = new MeshBuilder { Crease = 22 };
            foreach (var (a, b, c) in square) rocks.Triangle(corners[a], corners[b], corners[c]);
            rocks.PaintFaces((place, facing, _) => ColorAt(place, facing, noise));
            context.AddMesh(context.CreateObject($"Mountains {square.Key.X} {square.Key.Y}", all), rocks.ToMesh(nameof(Mountains)), Surface, ShadowCasting.Off);
        }

        return all;
    }

    /// <summary>Returns the map positions of the vertices: rings around the centre, whose distances grow outwards.</summary>
    private Vector2[] SpreadPoints()
    {
        const float Growth = 1.042f;
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(Near);
        var dice = new SeededRandom(Seed);
        var points = new List<Vector2>();
        for (float radius = Near; radius < Far; radius *= Growth)
        {
            int count = (int)(MathF.Tau / (Growth - 1));
            for (int i = 0; i < count; i++)
            {
                var (sin, cos) = MathF.SinCos((i + dice.Between(-0.35f, 0.35f)) * MathF.Tau / count);
                points.Add(Center + (new Vector2(cos, sin) * radius * (1 + dice.Between(-0.02f, 0.02f))));
            }
        }

        return [.. points];
    }

    private float HeightAt(Vector2 place, Noise noise)
    {
        float distance = Vector2.Distance(place, Center);
        var at = new Vector3(place.X, 0, place.Y);
        float hills = Foothills * TerrainHeight.Ease(Near, Near * 2.4f, distance) * (0.7f + noise.Fractal(at / 130, 4));
        float highest = 0;
        foreach (var peak in Peaks) highest = MathF.Max(highest, PeakAt(place, peak, noise));
        return MathF.Max(hills, highest + (hills * 0.25f)) - 8;
    }

    /// <summary>Returns the height of one mountain at a map position: a cone with spurs and gullies at its foot; 0 outside of it.</summary>
    private static float PeakAt(Vector2 place, Vector3 peak, Noise noise)
    {
        var way = place - new Vector2(peak.X, peak.Z);
        float distance = way.Length(), reach = peak.Y * 1.9f;
        if (distance >= reach) return 0;
        var side = new Vector3(way.X, 0, way.Y) / MathF.Max(distance, 1);
        float spurs = 0.62f + (0.38f * MathF.Abs(MathF.Sin((noise.At((side * 0.9f) + (peak / 97)) * 6) + (distance * 0.012f))));
        float share = distance / (reach * spurs);
        return share >= 1 ? 0 : peak.Y * MathF.Pow(1 - share, 1.35f) * (1 + (0.25f * share * noise.Fractal(new Vector3(place.X, 0, place.Y) / 55, 3)));
    }

    private Color ColorAt(Vector3 place, Vector3 facing, Noise noise)
    {
        float height = place.Y + (noise.At(place / 45) * 26);
        var green = Color.Lerp(Forest, Meadow, 0.4f + noise.At(place / 60));
        var color = Color.Lerp(green, Stone, TerrainHeight.Ease(SnowLine * 0.32f, SnowLine * 0.6f, height + ((1 - facing.Y) * 60)));
        return height > SnowLine && facing.Y > 0.5f ? Snow : color;
    }

    private (int X, int Y) SquareOf(Vector2 place) => ((int)MathF.Floor(place.X / Square), (int)MathF.Floor(place.Y / Square));

    /// <summary>Whether a triangle faces any position in the landscape. Most on the far sides of the mountains don't, and are left out.</summary>
    private bool FacesLandscape(Vector3 a, Vector3 b, Vector3 c)
    {
        // Up to the corners of the landscape, and higher than any tower.
        float reach = Near * 1.35f, height = 100;
        var up = Vector3.Cross(b - a, c - a);
        if (up.Y < 0) up = -up;
        return Vector3.Dot(up, new Vector3(Center.X, height, Center.Y) - a) + (reach * new Vector2(up.X, up.Z).Length()) > 0;
    }

    /// <summary>Whether a triangle belongs to the mountains. The triangulation also fills the hole in their middle.</summary>
    private bool IsWithin(Vector2[] places, (int A, int B, int C) triangle) =>
        Vector2.Distance((places[triangle.A] + places[triangle.B] + places[triangle.C]) / 3, Center) > Near;
}
