using Engine.Graphics;

namespace Recipes.Pictures;

/// <summary>Tileable detail texture of the ground. Red: grass strokes; green: grains of earth; blue: irregularity of the edge between both.</summary>
public sealed class Turf : Recipe<Texture2D>
{
    public int Size = 512;
    public int Seed = 1;

    protected override Texture2D Build(RecipeContext context)
    {
        var dice = new SeededRandom(Seed);
        var (grass, earth, edges) = (new Canvas(Size), new Canvas(Size), new Canvas(Size));

        // Broad soft daubs first, then tufts of short strokes over them, the darker ones at their feet.
        for (int i = 0; i < 90; i++) grass.Daub(Place(), new Vector2(60, 34), dice.Between(0, MathF.Tau), dice.Between(-0.08f, 0.08f));
        for (int i = 0; i < 1300; i++)
        {
            var (foot, shade) = (Place(), dice.Between(-0.1f, 0.16f));
            grass.Daub(foot - new Vector2(0, 2), new Vector2(8, 3), 0, -0.08f);
            for (int blade = 0; blade < 5; blade++) grass.Daub(foot + new Vector2(dice.Between(-7f, 7), dice.Between(0f, 6)), new Vector2(10, 1.5f), (MathF.PI / 2) + dice.Between(-0.7f, 0.7f), shade);
        }

        for (int i = 0; i < 120; i++) earth.Daub(Place(), new Vector2(50, 22), dice.Between(-0.4f, 0.4f), dice.Between(-0.14f, 0.14f));
        for (int i = 0; i < 700; i++) earth.Daub(Place(), new Vector2(dice.Between(2f, 5), dice.Between(1.5f, 3)), dice.Between(0, MathF.PI), dice.Between(-0.22f, 0.26f));
        for (int i = 0; i < 700; i++) edges.Daub(Place(), new Vector2(26, 15), dice.Between(0, MathF.Tau), dice.Between(-0.3f, 0.3f));

        var texture = new Texture2D(Size, Size, mips: true, isData: true) { Anisotropy = 8, IsReadable = false };
        var pixels = new Color32[Size * Size];
        for (int i = 0; i < pixels.Length; i++) pixels[i] = (Color32)new Color(grass.At(i), earth.At(i), edges.At(i));
        texture.SetPixels(pixels);
        return texture;

        Vector2 Place() => new(dice.Between(0f, Size), dice.Between(0f, Size));
    }

    /// <summary>A tileable greyscale image.</summary>
    private sealed class Canvas(int size)
    {
        private readonly float[] pixels = new float[size * size];

        public float At(int pixel) => Math.Clamp(0.5f + pixels[pixel], 0, 1);

        /// <summary>Adds a shade to an oval with soft edges: positive lightens, negative darkens.</summary>
        /// <param name="reach">The radii in pixels.</param>
        /// <param name="turn">The rotation in radians.</param>
        public void Daub(Vector2 middle, Vector2 reach, float turn, float shade)
        {
            var (sin, cos) = MathF.SinCos(turn);
            int around = (int)MathF.Ceiling(MathF.Max(reach.X, reach.Y));
            for (int y = -around; y <= around; y++)
            {
                for (int x = -around; x <= around; x++)
                {
                    var across = new Vector2((x * cos) + (y * sin), (y * cos) - (x * sin)) / reach;
                    float cover = 1 - across.LengthSquared();
                    if (cover > 0) pixels[(Wrap((int)middle.Y + y) * size) + Wrap((int)middle.X + x)] += shade * MathF.Min(1, cover * 2.5f);
                }
            }
        }

        private int Wrap(int at) => (at + size) % size;
    }
}
