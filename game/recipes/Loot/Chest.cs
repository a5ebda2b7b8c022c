/*
 * Builds the chest as a tree of objects: the root holds the box and the collider, and below it
 * hang "Lid" and "Glow", which carries the coins and a light. Build places them and hands their
 * renderers to a detail group, while the other methods only make geometry, each in the space of
 * its own object. BuildBox and BuildLid both measure from size, so the lid keeps fitting the box.
 * The random seeds are fixed, so the same colours give the same chest again.
 */
using Engine.Graphics;
using Engine.Physics;
using Engine.Rendering;

namespace Recipes.Loot;

/// <summary>A treasure chest with iron bands. Its object "Lid" rotates about its back edge, and "Glow" is the content with its light.</summary>
public sealed class Chest : Recipe<GameObject>
{
    /// <summary>
    /// Height of the lid's hinge, just above the top board, which ends at 0.455.
    /// </summary>
    private const float Height = 0.46f;

    private static readonly Vector3 size = new(1.06f, Height, 0.64f);

    public Color Wood = new(0.4f, 0.25f, 0.16f);
    public Color Iron = new(0.3f, 0.29f, 0.33f);
    public Color Gold = new(0.95f, 0.68f, 0.25f);
    public Material? Surface;

    protected override GameObject Build(RecipeContext context)
    {
        var chest = context.CreateObject(nameof(Chest));
        var box = context.AddMesh(chest, BuildBox().ToMesh("Box"), Surface);
        // Spans 0 to 0.72 in height, so it reaches above the box into the closed lid. It belongs
        // to the root and doesn't turn with the lid.
        var body = chest.AddComponent<BoxCollider>();
        (body.Center, body.Size) = (new Vector3(0, 0.36f, 0), new Vector3(size.X, 0.72f, size.Z));
        var lid = context.AddMesh(context.CreateObject("Lid", chest, new Vector3(0, Height, -size.Z / 2)), BuildLid().ToMesh("Lid"), Surface);

        var glow = context.CreateObject("Glow", chest, new Vector3(0, Height - 0.06f, 0));
        var hoard = context.AddMesh(glow, BuildHoard().ToMesh("Hoard"), Surface, ShadowCasting.Off);
        var light = context.CreateObject("Light", glow, new Vector3(0, 0.5f, 0.2f)).AddComponent<Light>();
        (light.Kind, light.Color, light.Intensity, light.Range) = (LightKind.Point, new Color(1, 0.78f, 0.42f), 0, 5);

        // The coins are hidden at a distance, and the whole chest farther away.
        chest.AddComponent<DetailGroup>().Levels =
        [
            new DetailLevel { ScreenHeight = 0.015f, Renderers = [box, lid, hoard] },
            new DetailLevel { ScreenHeight = 0.008f, Renderers = [box, lid] },
        ];
        return chest;
    }

    /// <summary>Builds the box, open above: four walls of boards with iron bands.</summary>
    private MeshBuilder BuildBox()
    {
        var (dice, box) = (new SeededRandom(3), new MeshBuilder { Crease = 10 });
        const float thick = 0.06f;
        for (int board = 0; board < 3; board++)
        {
            // Boards are 0.134 high at steps of 0.14, which leaves gaps of 0.006: the first spans
            // 0.041 to 0.175, the second starts at 0.181.
            float low = 0.04f + (board * 0.14f);
            foreach (float side in (ReadOnlySpan<float>)[-1, 1])
            {
                box.Color = dice.Shade(Wood, 0.14f);
                box.Box(new Vector3(0, low + 0.068f, side * (size.Z - thick) / 2), new Vector3(size.X, 0.134f, thick));
                box.Color = dice.Shade(Wood, 0.14f);
                // The end walls are shorter by two thicknesses, 0.52 instead of 0.64, to fit
                // between front and back.
                box.Box(new Vector3(side * (size.X - thick) / 2, low + 0.068f, 0), new Vector3(thick, 0.134f, size.Z - (2 * thick)));
            }
        }

        box.Color = Wood * 0.4f;
        box.Box(new Vector3(0, 0.07f, 0), new Vector3(size.X - thick, 0.04f, size.Z - thick));
        box.Color = Iron;
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
        {
            foreach (float end in (ReadOnlySpan<float>)[-1, 1]) box.Box(new Vector3(0.36f * side, 0.23f, end * size.Z / 2), new Vector3(0.09f, 0.44f, 0.025f));
            box.Box(new Vector3(side * size.X / 2, 0.24f, 0), new Vector3(0.03f, 0.05f, 0.24f));
        }

        return box.Occlude(reach: 0.4f, strength: 0.5f, rays: 24);
    }

    /// <summary>Builds the lid: half a barrel, with the plate of its lock. Its origin is its back edge.</summary>
    private MeshBuilder BuildLid()
    {
        const int boards = 6;
        var (dice, lid) = (new SeededRandom(8), new MeshBuilder { Crease = 10 });
        var middle = new Vector3(0, 0, size.Z / 2);
        for (int i = 0; i < boards; i++)
        {
            lid.Color = dice.Shade(Wood, 0.14f);
            // Each board is made lying flat, 0.25 above the barrel's axis, and Bow swings it into
            // place. At a width of 0.175, neighbours 30 degrees apart overlap, so the curve has no
            // gaps.
            lid.Add(new MeshBuilder { Color = lid.Color, Crease = 10 }.Box(new Vector3(0, 0.25f, 0), new Vector3(size.X + 0.02f, 0.05f, 0.175f)), Bow(i));
            foreach (float side in (ReadOnlySpan<float>)[-1, 1])
                lid.Add(new MeshBuilder { Color = Iron, Crease = 10 }.Box(new Vector3(0.36f * side, 0.285f, 0), new Vector3(0.09f, 0.025f, 0.18f)), Bow(i));
        }

        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
        {
            lid.Color = Wood * 0.8f;
            // Deform swaps the axes in a cycle: the outline, extruded lying flat, stands upright
            // across the depth, with its thickness along X. A cycle doesn't mirror, so no face is
            // turned inside out.
            lid.Add(new MeshBuilder { Color = lid.Color, Crease = 10 }.Extrude([new(-0.3f, 0), new(-0.24f, 0.15f), new(0, 0.23f), new(0.24f, 0.15f), new(0.3f, 0)], default, 0.04f)
                .Deform(static place => new Vector3(place.Y - 0.02f, place.Z, place.X)), middle + new Vector3(side * ((size.X / 2) - 0.03f), 0, 0));
        }

        lid.Color = Gold * 0.8f;
        lid.Box(middle + new Vector3(0, 0, (size.Z / 2) + 0.02f), new Vector3(0.15f, 0.18f, 0.04f));
        lid.Color = Iron * 0.4f;
        lid.Box(middle + new Vector3(0, -0.02f, (size.Z / 2) + 0.042f), new Vector3(0.03f, 0.07f, 0.01f));
        return lid;

        // Turns first and moves second, so that boards turn about the barrel's axis and not about
        // the hinge. The six angles run from -75 to 75 degrees.
        Matrix4x4 Bow(int board) => Matrix4x4.CreateFromQuaternion(Mathx.Euler(-75 + (board * 30), 0, 0)) * Matrix4x4.CreateTranslation(middle);
    }

    /// <summary>
    /// Scatters 26 flat coins in the space of "Glow", which sits at 0.4, so their origins lie
    /// between 0.34 and 0.43, below the rim. An added or moved throw of the dice rearranges the
    /// heap.
    /// </summary>
    private MeshBuilder BuildHoard()
    {
        var (dice, hoard) = (new SeededRandom(2), new MeshBuilder { Crease = 0 });
        for (int i = 0; i < 26; i++)
        {
            hoard.Add(new MeshBuilder { Color = dice.Shade(Gold, 0.2f), Glow = 0.28f, Crease = 0 }.Revolve([new(0, 0), new(0.06f, 0), new(0.06f, 0.015f), new(0, 0.015f)], sides: 6),
                Matrix4x4.CreateFromQuaternion(Mathx.Euler(dice.Between(-40f, 40f), dice.Between(0f, 360f), 0)) * Matrix4x4.CreateTranslation(dice.Between(-0.42f, 0.42f), dice.Between(-0.06f, 0.03f), dice.Between(-0.2f, 0.2f)));
        }

        return hoard;
    }
}
