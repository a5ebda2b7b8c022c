/*
 * Merges one two-sided triangle per stalk, and a swept head on some, into a single mesh; all draws
 * share one seeded sequence, so an added or reordered draw changes every later stalk.
 */
using Engine.Graphics;

namespace Recipes.Countryside;

/// <summary>A clump of reeds with brown heads, for the edge of still water. Vertex alpha is the stiffness in the wind.</summary>
public sealed class Reeds : Recipe<Mesh>
{
    public float Height = 1.5f;
    public int Stalks = 13;
    public int Seed = 1;
    public Color Leaves = new(0.47f, 0.58f, 0.3f);
    public Color Heads = new(0.47f, 0.31f, 0.2f);

    protected override Mesh Build(RecipeContext context)
    {
        var dice = new SeededRandom(Seed);
        var reeds = new MeshBuilder { Alpha = 0.4f, Crease = 80 };
        for (int i = 0; i < Stalks; i++)
        {
            var foot = new Vector3(dice.Between(-0.5f, 0.5f), -0.3f, dice.Between(-0.5f, 0.5f));
            // The 0.3 makes up for the sunken foot: tips end 0.9 to 1.5 above the origin at the
            // default Height.
            var tip = foot + new Vector3(dice.Between(-0.28f, 0.28f), 0.3f + (Height * dice.Between(0.6f, 1f)), dice.Between(-0.28f, 0.28f));
            var across = Vector3.Normalize(Vector3.Cross(tip - foot, dice.Direction())) * 0.035f;
            var green = dice.Shade(Leaves, 0.14f);
            // Opposite windings show the blade from both sides.
            reeds.Add(new MeshBuilder { Crease = 0 }.Triangle(foot - across, tip, foot + across).Triangle(foot + across, tip, foot - across)
                .Paint((place, _, _) => green * (place == tip ? 1.15f : 0.8f)).SetAlpha(place => place == tip ? 0.4f : 1));
            // Of 13 stalks, numbers 0, 3, 6, 9 and 12 get heads.
            if (i % 3 != 0) continue;
            reeds.Color = dice.Shade(Heads, 0.1f);
            // The builder's alpha of 0.4 equals that of the blade tips, so both have the same
            // stiffness.
            reeds.Sweep([Vector3.Lerp(foot, tip, 0.76f), Vector3.Lerp(foot, tip, 0.82f), Vector3.Lerp(foot, tip, 0.95f), tip], [0.012f, 0.04f, 0.032f, 0], sides: 5);
        }

        return reeds.ToMesh(nameof(Reeds));
    }
}
