using Engine.Graphics;

namespace Recipes.Skills;

/// <summary>Three leaning crystals that stand on the ground, the largest a metre long.</summary>
public sealed class Crystal : Recipe<Mesh>
{
    public int Seed = 1;

    protected override Mesh Build(RecipeContext context)
    {
        var dice = new SeededRandom(Seed);
        var all = new MeshBuilder { Crease = 10, Color = Color.White };
        for (int i = 0; i < 3; i++)
        {
            // The heights are 1, 0.72 and 0.44, and the widths shrink in proportion.
            float height = 1 - (0.28f * i), width = 0.13f * height;
            // The order matters: each crystal tilts about its foot, then turns by 2.2 radians more
            // than the last, then moves to its place.
            var lean = Matrix4x4.CreateRotationX(dice.Between(0.1f, 0.4f)) * Matrix4x4.CreateRotationY(i * 2.2f) * Matrix4x4.CreateTranslation(0.1f * i, 0, 0.06f * i);
            // The profile starts at -0.1, so that the tilted foot stays below the ground.
            all.Add(new MeshBuilder { Crease = 10, Color = Color.White }.Revolve([new(width * 0.7f, -0.1f), new(width, height * 0.7f), new(0, height)], sides: 5), lean);
        }

        return all.ToMesh(nameof(Crystal));
    }
}
