/*
 * Builds two mirrored jaws, each with its teeth and an eye, and merges them into one mesh.
 * Multiplying x by side does the mirroring, so one set of numbers shapes both halves.
 */
using Engine.Graphics;

namespace Recipes.Skills;

/// <summary>The head of a pike, the fish, pointing up with open jaws.</summary>
public sealed class Pike : Recipe<Mesh>
{
    public Color Back = new(0.2f, 0.46f, 0.44f);
    public Color Belly = new(0.78f, 0.9f, 0.76f);
    public Color Eye = new(1, 0.82f, 0.48f, 0.2f);

    protected override Mesh Build(RecipeContext context)
    {
        var pike = new MeshBuilder { Crease = 30 };
        foreach (int side in (ReadOnlySpan<int>)[-1, 1])
        {
            // The side facing the other jaw gets the Belly colour. Painting comes before the teeth
            // are added, so they stay white.
            var jaw = new MeshBuilder { Crease = 30, Color = Back }
                .Sweep([new(0.02f * side, 0, 0), new(0.1f * side, 0.6f, 0), new(0.24f * side, 1.15f, 0), new(0.34f * side, 1.5f, 0)], [0.3f, 0.26f, 0.15f, 0.03f], sides: 7)
                .Paint((place, _, color) => place.X * side < 0.1f ? Belly : color);
            jaw.Color = Color.White;
            for (float height = 0.75f; height < 1.35f; height += 0.15f)
            {
                var root = new Vector3((0.02f + (0.2f * (height - 0.6f))) * side, height, 0);
                // Each tooth points towards the other jaw and slightly up: at height 0.75 it runs
                // from x 0.05 to -0.07, times side.
                jaw.Sweep([root, root - new Vector3(0.12f * side, -0.05f, 0)], [0.035f, 0.002f], sides: 3);
            }

            pike.Add(jaw);
            pike.Add(new MeshBuilder { Color = Eye }.Sphere(new Vector3(0.26f * side, 0.72f, 0.12f), 0.06f, 0));
        }

        return Simplifier.AddTinyLod(pike.ToMesh(nameof(Pike)));
    }
}
