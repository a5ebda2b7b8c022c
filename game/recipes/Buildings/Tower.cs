using Engine.Graphics;

namespace Recipes.Buildings;

/// <summary>The ruin of a round tower: rings of stones with a ragged upper edge, a gate, and a few slits for windows.</summary>
public sealed class Tower : Recipe<GameObject>
{
    public float Radius = 4.6f;
    public float Height = 14;

    /// <summary>Fraction of the height that is missing on the broken side.</summary>
    public float Broken = 0.62f;

    /// <summary>The direction of the broken side in degrees: 0 is +x, 90 is +z.</summary>
    public float BrokenSide = 140;

    public float Thickness = 0.75f;
    public int Seed = 1;
    public Color Stone = new(0.72f, 0.67f, 0.61f);
    public Color Moss = new(0.47f, 0.53f, 0.31f);
    public Material? Surface;

    protected override GameObject Build(RecipeContext context)
    {
        var tower = context.CreateObject(nameof(Tower));
        context.AddMesh(tower, Simplifier.AddTinyLod(BuildRings().ToMesh(nameof(Tower))), Surface);
        context.AddWalls(tower, BuildWalls());
        return tower;
    }

    private MeshBuilder BuildRings()
    {
        const int Stones = 16;
        const float Course = 0.78f;
        var dice = new SeededRandom(Seed);
        var noise = new Noise(Seed);
        var rings = new MeshBuilder { Crease = 20 };
        for (int row = 0; row * Course < Height; row++)
        {
            float low = (row * Course) - (row == 0 ? 2.4f : 0), high = (row + 1) * Course;
            for (int i = 0; i < Stones; i++)
            {
                float from = (i + (row % 2 * 0.5f)) * 360f / Stones, to = from + (360f / Stones);
                if (high > EdgeAt((from + to) / 2, noise) || IsOpen((from + to) / 2, low, high)) continue;
                // The top rings lean out, and carry battlements.
                bool isTop = high > Height * 0.8f;
                if (high > Height * 0.9f && i % 2 == 0) continue;
                float taper = (isTop ? 1.06f : 1) - (0.12f * high / Height), out_ = (Radius * taper) + dice.Between(-0.07f, 0.09f) + (row == 0 ? 0.25f : 0);
                rings.Color = Color.Lerp(dice.Shade(Stone, 0.12f), Moss, TerrainHeight.Ease(4, 0, high) * 0.5f * dice.Between(0f, 1));
                AddStone(rings, from, to, low, high, (Radius * taper) - Thickness, out_);
            }
        }

        return rings.Paint((_, facing, color) => facing.Y > 0.7f ? Color.Lerp(color, Moss, 0.55f) : color).Occlude(reach: 2.5f, strength: 0.6f, rays: 32);
    }

    /// <summary>Returns the height of the remaining wall in a direction in degrees.</summary>
    private float EdgeAt(float direction, Noise noise)
    {
        float broken = 0.5f + (0.5f * MathF.Cos(Mathx.DeltaAngle(direction, BrokenSide) * Mathx.DegreesToRadians));
        return Height * (1 - (Broken * broken * broken) - (0.07f * (1 + noise.At(new Vector3(direction / 34, 0, 0))) * MathF.Min(1, broken * 4)));
    }

    /// <summary>Whether a stone is left out for an opening: the gate, which faces -z, or a window slit.</summary>
    /// <param name="direction">The direction of its middle in degrees.</param>
    /// <param name="low">The height of its lower edge.</param>
    private static bool IsOpen(float direction, float low, float high)
    {
        return (low < 2.2f && IsNear(270, 18)) || (high is > 4 and < 5.6f && IsNear(200 + (high * 9), 9)) || (high is > 8.2f and < 9.6f && IsNear(300, 9));

        bool IsNear(float middle, float reach) => MathF.Abs(Mathx.DeltaAngle(direction, middle)) < reach;
    }

    /// <summary>Adds a stone between two directions in degrees. It is narrower outside, so that the joints are visible but not open.</summary>
    private static void AddStone(MeshBuilder rings, float from, float to, float low, float high, float inner, float outer)
    {
        const float Joint = 0.25f;
        Vector3 At(float direction, float radius, float height)
        {
            var (sin, cos) = MathF.SinCos(direction * Mathx.DegreesToRadians);
            return new Vector3(cos * radius, height, sin * radius);
        }

        var (a, b, c, d) = (At(from + Joint, outer, low), At(to - Joint, outer, low), At(to - Joint, outer, high), At(from + Joint, outer, high));
        var (e, f, g, h) = (At(from, inner, low), At(to, inner, low), At(to, inner, high), At(from, inner, high));
        rings.Quad(a, d, c, b).Quad(f, g, h, e).Quad(d, h, g, c).Quad(e, h, d, a).Quad(b, c, g, f).Quad(a, b, f, e);
    }

    /// <summary>Builds a plain low wall for collisions, with the gate open.</summary>
    private MeshBuilder BuildWalls()
    {
        var walls = new MeshBuilder();
        for (int direction = 0; direction < 360; direction += 20)
            if (!IsOpen(direction + 10, 0, 1)) AddStone(walls, direction, direction + 20, -1, 5, Radius - Thickness, Radius + 0.1f);
        return walls;
    }
}
