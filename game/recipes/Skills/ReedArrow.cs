/*
 * Sweeps a shaft and a pointed tip along z, then adds three vanes at the tail. The builder's
 * colour is changed before each part, so the order of the steps decides which part gets which
 * colour.
 */
using Engine.Graphics;

namespace Recipes.Skills;

/// <summary>An arrow cut from a reed, which flies along +z.</summary>
public sealed class ReedArrow : Recipe<Mesh>
{
    public Color Reed = new(0.78f, 0.74f, 0.38f);
    public Color Flag = new(0.5f, 0.62f, 0.26f);
    public Color Tip = new(1, 0.93f, 0.66f, 0.35f);

    protected override Mesh Build(RecipeContext context)
    {
        var arrow = new MeshBuilder { Crease = 30, Color = Reed }.Sweep([new(0, 0, -0.55f), new(0, 0, 0.45f)], [0.022f, 0.022f], sides: 5);
        arrow.Color = Tip;
        // The tip starts at 0.42, inside the shaft's end at 0.45, so no gap shows.
        arrow.Sweep([new(0, 0, 0.42f), new(0, 0, 0.68f)], [0.05f, 0.004f], sides: 4);
        arrow.Color = Flag;
        foreach (float turn in (ReadOnlySpan<float>)[0, 120, 240])
        {
            var vane = Vector3.Transform(new Vector3(0, 0.13f, 0), Mathx.AngleAxis(turn, Vector3.UnitZ));
            Vector3 a = new(0, 0, -0.24f), b = new Vector3(0, 0, -0.5f) + vane, c = new(0, 0, -0.58f);
            // Both windings are added, so the flat vane shows from either side.
            arrow.Triangle(a, b, c).Triangle(a, c, b);
        }

        return arrow.ToMesh(nameof(ReedArrow));
    }
}
