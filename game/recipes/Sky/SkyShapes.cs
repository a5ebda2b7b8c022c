using Engine.Graphics;

namespace Recipes.Sky;

/// <summary>The shapes of all sky layers, in eight strips one above the other. In each, x runs around the horizon, and y up to the zenith.</summary>
public sealed class SkyShapes : Recipe<Texture2D>
{
    public int Width = 1024;
    public int Height = 1024;

    private static readonly Noise noise = new(11);

    /// <summary>The density functions of the texture's strips, from the lowest up. They take a direction and its height (1 at the zenith).</summary>
    private static readonly Func<Vector3, float, float>[] strips =
    [
        static (_, _) => 0, Veils, Plumes, Flock, Bands, StarBand, Tatters, Haze,
    ];

    protected override Texture2D Build(RecipeContext context)
    {
        byte[] shapes = new byte[Width * Height];
        int strip = Height / strips.Length;
        Parallel.For(0, Height, y =>
        {
            float up = (y % strip + 0.5f) / strip;
            for (int x = 0; x < Width; x++)
                shapes[(y * Width) + x] = (byte)(255 * Math.Clamp(strips[y / strip](Heavens.DirectionOf(360f * x / Width, up * 90), up), 0, 1));
        });
        var texture = new Texture2D(Width, Height, TextureFormat.R8, isData: true) { IsReadable = false };
        texture.SetData(shapes);
        return texture;
    }

    /// <summary>Returns the position on a flat cloud layer that is seen in a direction, so that clouds are closer together at the horizon.</summary>
    private static Vector2 CloudLayerAt(Vector3 way) => new Vector2(way.X, way.Z) / (way.Y + 0.22f);

    private static float Fractal(Vector2 place, float seed, int octaves) => 0.5f + (0.9f * noise.Fractal(new Vector3(place, seed), octaves));

    private static float Veils(Vector3 way, float up)
    {
        var at = CloudLayerAt(way) * new Vector2(0.5f, 1.1f);
        return TerrainHeight.Ease(0.45f, 0.95f, Fractal(at, 1, 4)) * 0.55f;
    }

    /// <summary>Returns the density of cirrus clouds in a direction: long thin streaks.</summary>
    private static float Plumes(Vector3 way, float up)
    {
        var at = CloudLayerAt(way);
        at += new Vector2(0, 0.35f) * Fractal(at * 0.8f, 5, 2);
        float where = TerrainHeight.Ease(0.5f, 0.72f, Fractal(at * 0.75f, 2, 2));
        return where * MathF.Pow(Fractal(new Vector2(at.X * 1.1f, at.Y * 7.5f), 3, 4), 2.2f) * 1.7f;
    }

    private static float Flock(Vector3 way, float up)
    {
        var at = CloudLayerAt(way);
        float where = TerrainHeight.Ease(0.5f, 0.7f, Fractal(at * 0.6f, 7, 2));
        // With more detail the clouds would have visible edges.
        return where * TerrainHeight.Ease(0.46f, 0.78f, Fractal(new Vector2(at.X * 3, at.Y * 4.5f), 8, 2)) * 0.85f;
    }

    private static float Bands(Vector3 way, float up)
    {
        var at = CloudLayerAt(way);
        float wave = Fractal(at * new Vector2(0.35f, 0.9f), 9, 3);
        float line = MathF.Sin((at.Y * 5) + (wave * 3)) * 0.5f;
        return TerrainHeight.Ease(0.15f, 0.62f, line + (wave - 0.5f)) * TerrainHeight.Ease(0.75f, 0.2f, up) * 0.8f;
    }

    private static float StarBand(Vector3 way, float up)
    {
        var at = way * 3.2f;
        float dust = 0.5f + (0.5f * noise.Fractal(at * 1.7f, 4)), gap = Heavens.BandAt(way, 0.07f) * TerrainHeight.Ease(0.42f, 0.62f, 0.5f + (0.5f * noise.Fractal(at * 1.2f + new Vector3(9), 3)));
        return Heavens.BandAt(way, 0.24f) * (0.25f + (0.75f * dust)) * (1 - (0.8f * gap));
    }

    private static float Tatters(Vector3 way, float up) => TerrainHeight.Ease(0.58f, 0.75f, Fractal(CloudLayerAt(way) * 1.6f, 12, 5)) * 0.7f;

    private static float Haze(Vector3 way, float up) => (0.35f + (0.4f * Fractal(CloudLayerAt(way) * 0.35f, 14, 3))) * TerrainHeight.Ease(1, 0.1f, up);
}
