using Engine.Graphics;

namespace Recipes.Countryside;

/// <summary>A square metre of grass around the origin. Vertex colours are factors of the ground colour; alpha is the stiffness in the wind.</summary>
/// <remarks>The first texture coordinates are the position of the tuft's root. The second are 1 for blades that are left out at a distance.</remarks>
public sealed class TuftSquare : Recipe<Mesh>
{
    public int Tufts = 7;
    public int Blades = 5;
    public float Height = 0.34f;
    public int Seed = 1;

    protected override Mesh Build(RecipeContext context)
    {
        var dice = new SeededRandom(Seed);
        int side = (int)MathF.Ceiling(MathF.Sqrt(Tufts));
        var (places, colors, roots, nears) = (new List<Vector3>(), new List<Color32>(), new List<Vector2>(), new List<Vector2>());
        for (int i = 0; i < Tufts; i++)
        {
            // At most one tuft in each cell of the square, to spread them evenly.
            var root = (new Vector2(i % side, i / side) + new Vector2(dice.Between(0.15f, 0.85f), dice.Between(0.15f, 0.85f))) / side - new Vector2(0.5f);
            float size = Height * dice.Between(0.7f, 1.3f), turn = dice.Between(0, MathF.Tau);
            for (int blade = 0; blade < Blades; blade++) AddBlade(root, size, turn + (blade * MathF.Tau / Blades) + dice.Between(-0.4f, 0.4f), isNear: blade % 2 == 1);
        }

        var mesh = new Mesh { Vertices = [.. places], Colors = [.. colors], Uvs = [.. roots] };
        mesh.SetUvs(1, [.. nears]);
        mesh.SetTriangles([.. Enumerable.Range(0, places.Count)]);
        return mesh;

        void AddBlade(Vector2 root, float size, float turn, bool isNear)
        {
            var (sin, cos) = MathF.SinCos(turn);
            var foot = new Vector3(root.X, -0.02f, root.Y);
            var across = new Vector3(-sin, 0, cos) * size * 0.14f;
            var tip = foot + (new Vector3(cos, 0, sin) * size * dice.Between(0.3f, 0.85f)) + new Vector3(0, size * dice.Between(0.7f, 1.2f), 0);
            places.AddRange([foot - across, tip, foot + across]);
            roots.AddRange([root, root, root]);
            nears.AddRange(Enumerable.Repeat(new Vector2(isNear ? 1 : 0), 3));
            var low = (Color32)new Color(0.66f, 0.7f, 0.66f, 1);
            colors.AddRange([low, (Color32)Color.Lerp(Color.White, new Color(1, 0.97f, 0.78f), dice.Between(0f, 1)).WithAlpha(0.2f), low]);
        }
    }
}
