/*
 * Builds a barrier as wide as Doorway.Width from upright bars with pointed tips and three
 * crossbars, all in one mesh, and closes it with a single box collider.
 */
using Engine.Graphics;
using Engine.Physics;
using Engine.Rendering;

namespace Recipes.Vaults;

/// <summary>Bars that close a doorway. The origin is at the middle of the threshold.</summary>
public sealed class Grate : Recipe<GameObject>
{
    private const int Bars = 9;
    private const float Height = 2.7f;

    public Color Iron = new(0.2f, 0.19f, 0.22f);
    public Material? Surface;

    protected override GameObject Build(RecipeContext context)
    {
        var bars = new MeshBuilder { Crease = 20, Color = Iron };
        float half = Doorway.Width / 2;
        for (int i = 0; i < Bars; i++)
        {
            // The half step centres each bar in its share of the width: nine shares of 0.311 m put
            // the outermost bars at x = -1.244 and 1.244, half a gap from the walls.
            float x = Mathx.Lerp(-half, half, (i + 0.5f) / Bars);
            // The tip starts 5 cm below the end of the bar, so that no gap shows between them.
            bars.Beam(new(x, 0, 0), new(x, Height - 0.15f, 0), 0.07f, 0.07f).Revolve([new(0.055f, 0), new(0, 0.22f)], new Vector3(x, Height - 0.2f, 0), sides: 4);
        }

        foreach (float y in (ReadOnlySpan<float>)[0.5f, 1.5f, 2.3f]) bars.Beam(new(-half, y, 0), new(half, y, 0), 0.09f, 0.05f);

        var grate = context.CreateObject(nameof(Grate));
        grate.Layer = context.FindLayer("Ground");
        context.AddMesh(grate, bars.ToMesh("Bars"), Surface);
        // One solid box instead of a collider per bar: nothing fits through the gaps, and changing
        // the number of bars doesn't affect what is blocked.
        var body = grate.AddComponent<BoxCollider>();
        (body.Center, body.Size) = (new Vector3(0, Height / 2, 0), new Vector3(Doorway.Width, Height, 0.3f));
        return grate;
    }
}
