/*
 * Sweeps two three-sided tubes, a long branch and a side twig, into one mesh that stretches with
 * Length.
 */
using Engine.Graphics;

namespace Recipes.Fields;

/// <summary>A dead branch that lies on the ground.</summary>
public sealed class Twigs : Recipe<Mesh>
{
    public float Length = 0.9f;
    public int Seed = 1;
    public Color Bark = new(0.44f, 0.34f, 0.25f);

    protected override Mesh Build(RecipeContext context)
    {
        var dice = new SeededRandom(Seed);
        var branch = new MeshBuilder { Crease = 30, Color = Bark };
        // Both sweeps use this point, so the twig stays joined to the branch. Its radius of 0.03
        // there lies within the branch's 0.04.
        var fork = new Vector3(Length * 0.05f, 0.06f, Length * 0.1f);
        branch.Sweep([new(-Length * 0.1f, 0.03f, -Length / 2), fork, new(Length * 0.02f, 0.1f, Length / 2)], [0.05f, 0.04f, 0.015f], sides: 3);
        branch.Sweep([fork, fork + new Vector3(Length * dice.Between(0.25f, 0.4f), 0.05f, Length * 0.2f)], [0.03f, 0.01f], sides: 3);
        return branch.ToMesh(nameof(Twigs));
    }
}
