using Engine.Graphics;

namespace Recipes.Pictures;

/// <summary>A tileable texture of clouds, for cloud shadows, mist and the like.</summary>
public sealed class CloudCover : Recipe<Texture2D>
{
    public int Size = 256;
    public int Seed = 1;

    /// <summary>Value of the noise, from 0 to 1, around which the clouds begin: higher for fewer clouds.</summary>
    public float Clear = 0.52f;

    /// <summary>Softness of the clouds' edges: the range of the noise in which clouds become dense.</summary>
    public float Edge = 0.18f;

    protected override Texture2D Build(RecipeContext context)
    {
        float[] cover = new float[Size * Size];
        float weight = 0.5f;
        for (int cells = 4; cells <= 32; cells *= 2, weight /= 2) AddNoise(cover, cells, weight);

        var texture = new Texture2D(Size, Size, TextureFormat.R8, isData: true) { IsReadable = false };
        texture.SetData(Array.ConvertAll(cover, share => (byte)(255 * TerrainHeight.Ease(Clear - (Edge / 3), Clear + (Edge * 2 / 3), share / 0.9375f))));
        return texture;
    }

    /// <summary>Adds tileable value noise to the cover: random values up to a weight at the points of a grid, smoothly interpolated.</summary>
    /// <param name="cells">Number of grid cells along each side.</param>
    private void AddNoise(float[] cover, int cells, float weight)
    {
        var dice = new SeededRandom(Seed + cells);
        float[] corners = [.. Enumerable.Range(0, cells * cells).Select(_ => dice.Between(0f, weight))];
        for (int i = 0; i < cover.Length; i++)
        {
            float x = i % Size * cells / (float)Size, y = i / Size * cells / (float)Size;
            int left = (int)x, below = (int)y;
            float across = TerrainHeight.Ease(0, 1, x - left), up = TerrainHeight.Ease(0, 1, y - below);
            cover[i] += Mathx.Lerp(Mathx.Lerp(At(left, below), At(left + 1, below), across), Mathx.Lerp(At(left, below + 1), At(left + 1, below + 1), across), up);
        }

        float At(int x, int y) => corners[(y % cells * cells) + (x % cells)];
    }
}
