using Engine.Graphics;

namespace Recipes.Pictures;

/// <summary>The background of the forge: a wall of dark stones, lit by a fire in its middle.</summary>
public sealed class ForgeWall : Recipe<Texture2D>
{
    /// <summary>The number of rows of stones. Even, so that the texture tiles vertically: tall previews show more than its height.</summary>
    private const int Rows = 10;

    public int Size = 256;
    public Color Stone = new(0.17f, 0.14f, 0.14f);
    public Color Fire = new(1, 0.46f, 0.16f);

    protected override Texture2D Build(RecipeContext context)
    {
        var texture = new Texture2D(Size, Size) { IsReadable = false };
        var pixels = new Color32[Size * Size];
        for (int i = 0; i < pixels.Length; i++) pixels[i] = (Color32)Shade(new Vector2(i % Size, i / Size) / Size);
        texture.SetPixels(pixels);
        return texture;
    }

    private Color Shade(Vector2 at)
    {
        float row = at.Y * Rows, column = (at.X * Rows / 1.7f) + (MathF.Floor(row) % 2 / 2);
        var inside = new Vector2(column - MathF.Floor(column), row - MathF.Floor(row));
        float joint = TerrainHeight.Ease(0.03f, 0.1f, MathF.Min(MathF.Min(inside.X, 1 - inside.X) * 1.7f, MathF.Min(inside.Y, 1 - inside.Y)));
        float uneven = 0.8f + (0.4f * new SeededRandom((int)((MathF.Floor(row) * 31) + MathF.Floor(column))).Between(0f, 1));
        float light = MathF.Exp(-Vector2.DistanceSquared(at, new Vector2(0.5f, 0.5f)) * 9);
        var wall = Stone * (uneven * (0.45f + (0.55f * joint)));
        return Color.Lerp(wall, Fire, light * (0.28f + (0.14f * joint))).WithAlpha(1);
    }
}
