/*
 * Builds an object with one mesh, a box collider and a point light, measured from the middle of
 * the floor, with the door towards negative z. BuildMesh passes a single MeshBuilder through the
 * Add methods, then adds the plinth and the chimney. The builder's Color is shared state that
 * applies to the boxes added after it, so each step sets it before its first box. Occlude comes
 * last, when all shapes are in place.
 */
using Engine.Graphics;
using Engine.Physics;
using Engine.Rendering;
using Packer.Shapes;

namespace Packer.Recipes;

/// <summary>A small timbered house: walls, roof and chimney as one mesh, with a box to bump into and a lamp beside the door.</summary>
public sealed class Cottage : Recipe<GameObject>
{
    /// <summary>
    /// Only the gables use this; the walls below them are one solid box.
    /// </summary>
    private const float WallThickness = 0.2f;
    /// <summary>
    /// Measured horizontally, beyond the walls at the eaves and at the gable ends.
    /// </summary>
    private const float Overhang = 0.45f;

    public float Width = 6;
    public float Depth = 4.6f;
    public float WallHeight = 2.5f;
    public float RoofHeight = 2.3f;
    public int Seed = 1;
    public Color Plaster = new(0.87f, 0.8f, 0.68f);
    public Color Timber = new(0.33f, 0.23f, 0.16f);
    public Color Tiles = new(0.62f, 0.29f, 0.2f);

    /// <summary>What it is painted with. The colours come from the mesh.</summary>
    public Material? Surface;

    protected override GameObject Build(RecipeContext context)
    {
        var house = context.CreateObject(nameof(Cottage));
        var renderer = house.AddComponent<MeshRenderer>();
        renderer.Mesh = BuildMesh().ToMesh("Cottage");
        renderer.SharedMaterial = Surface ? Surface : new Material(BuiltInMaterials.Lit) { Name = "Painted" };

        var walls = house.AddComponent<BoxCollider>();
        // The origin lies on the ground, so the box is raised by half its height. It ends at the
        // top of the walls and leaves out the roof.
        walls.Center = new Vector3(0, WallHeight / 2, 0);
        walls.Size = new Vector3(Width, WallHeight, Depth);

        var lamp = context.CreateObject("Lamp", house, new Vector3(0.9f, 2.1f, -(Depth / 2) - 0.35f)).AddComponent<Light>();
        lamp.Kind = LightKind.Point;
        lamp.Color = new Color(1, 0.75f, 0.45f);
        lamp.Range = 5;
        return house;
    }

    private MeshBuilder BuildMesh()
    {
        // Only the roof draws from the dice, so one seed gives the same tiles each time.
        var dice = new Dice(Seed);
        var house = new MeshBuilder { Crease = 20 };
        AddWalls(house);
        AddTimber(house);
        AddOpenings(house);
        AddRoof(house, dice);
        house.Color = new Color(0.5f, 0.47f, 0.44f);
        house.Box(new Vector3(0, 0.1f, 0), new Vector3(Width + 0.25f, 0.3f, Depth + 0.25f));
        // The chimney reaches from 0.2 to 1.3 roof heights above the walls: its foot is hidden
        // under the roof and its top stands 0.3 roof heights over the ridge.
        house.Box(new Vector3(Width * 0.28f, WallHeight + (RoofHeight * 0.75f), Depth * 0.12f), new Vector3(0.6f, RoofHeight * 1.1f, 0.6f));
        return house.Occlude(reach: 1.5f, strength: 0.7f);
    }

    /// <summary>Long walls, and gables that go up to the ridge.</summary>
    private void AddWalls(MeshBuilder house)
    {
        house.Color = Plaster;
        house.Box(new Vector3(0, WallHeight / 2, 0), new Vector3(Width - 0.1f, WallHeight, Depth - 0.1f));
        var gable = new MeshBuilder { Color = Plaster, Crease = 20 }
            .Extrude([new(-Depth / 2, 0), new(Depth / 2, 0), new(0, RoofHeight)], default, WallThickness);
        // Half the thickness is taken off because the extrusion starts at its own origin. With a
        // width of 6 the right gable spans x from 2.75 to 2.95, flush with the wall box below.
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
            house.Add(gable, StandUp * Matrix4x4.CreateTranslation((side * ((Width / 2) - 0.15f)) - (WallThickness / 2), WallHeight, 0));
    }

    /// <summary>Lays what was extruded upwards along x, with its outline upright and its depth along z.</summary>
    private static Matrix4x4 StandUp => new(0, 0, 1, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1);

    private void AddTimber(MeshBuilder house)
    {
        house.Color = Timber;
        const float Beam = 0.16f;
        var (x, z) = (Width / 2, Depth / 2);
        // Five posts on each long side, at x = -3, -1.5, 0, 1.5 and 3 for a width of 6. They stand
        // out from the plaster, which is 0.05 further in than their middle.
        for (int i = 0; i <= 4; i++)
        {
            float at = Mathx.Lerp(-x, x, i / 4f);
            foreach (float side in (ReadOnlySpan<float>)[-z, z]) house.Box(new Vector3(at, WallHeight / 2, side), new Vector3(Beam, WallHeight, Beam));
        }

        // The upper beam ends exactly at the top of the wall. Beams are a little thinner than
        // posts, so that their faces do not coincide and flicker.
        foreach (float height in (ReadOnlySpan<float>)[WallHeight * 0.45f, WallHeight - (Beam / 2)])
        {
            foreach (float side in (ReadOnlySpan<float>)[-z, z]) house.Box(new Vector3(0, height, side), new Vector3(Width, Beam, Beam * 0.9f));
            foreach (float side in (ReadOnlySpan<float>)[-x, x]) house.Box(new Vector3(side, height, 0), new Vector3(Beam * 0.9f, Beam, Depth));
        }

        foreach (float side in (ReadOnlySpan<float>)[-x, x]) house.Box(new Vector3(side, (WallHeight + RoofHeight) / 2, 0), new Vector3(Beam * 0.9f, WallHeight + RoofHeight - 0.3f, Beam));
    }

    private void AddOpenings(MeshBuilder house)
    {
        float front = -(Depth / 2) - 0.04f;
        house.Color = Timber * 0.8f;
        house.Box(new Vector3(0, 1, front), new Vector3(1.1f, 2.05f, 0.16f));
        house.Color = new Color(0.42f, 0.27f, 0.16f);
        house.Box(new Vector3(0, 0.98f, front - 0.05f), new Vector3(0.86f, 1.88f, 0.12f));
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
        {
            foreach (float wall in (ReadOnlySpan<float>)[front, -front])
            {
                // 0.375 of the width is halfway between the posts at a quarter and at half of it,
                // so a window sits in the outer bay.
                var place = new Vector3(side * Width * 0.375f, WallHeight * 0.7f, wall);
                house.Color = Timber * 0.85f;
                house.Box(place, new Vector3(0.85f, 0.8f, 0.14f));
                house.Color = new Color(1, 0.86f, 0.55f);
                // Frame, pane and bars share one centre and grow deeper by 0.04 each, so each
                // shows 0.02 in front of the one before.
                house.Box(place, new Vector3(0.68f, 0.62f, 0.18f));
                house.Color = Timber * 0.85f;
                house.Box(place, new Vector3(0.06f, 0.7f, 0.22f)).Box(place, new Vector3(0.75f, 0.06f, 0.22f));
            }
        }
    }

    /// <summary>Rows of tiles that overlap, each a little out of line.</summary>
    private void AddRoof(MeshBuilder house, Dice dice)
    {
        float slope = MathF.Sqrt((Depth * Depth / 4) + (RoofHeight * RoofHeight));
        float angle = MathF.Atan2(RoofHeight, Depth / 2) * Mathx.RadiansToDegrees;
        // Lengthens the slope in proportion to the overhang. With the default sizes the slope is
        // 3.25 and the angle 45 degrees, which gives 3.25 * (1 + 0.9 / 4.6) = 3.89.
        float length = slope * (1 + (2 * Overhang / Depth));
        const int Rows = 9;
        // Rounds to whole tiles and then fits their width to the roof: 6.9 / 0.42 gives 16 columns
        // of 0.43.
        int columns = (int)MathF.Round((Width + (2 * Overhang)) / 0.42f);
        var (tileWidth, tileLength) = ((Width + (2 * Overhang)) / columns, length / Rows);
        var half = new MeshBuilder { Crease = 20 };
        var tilt = Matrix4x4.CreateFromQuaternion(Mathx.Euler(-5, 0, 0));
        for (int row = 0; row < Rows; row++)
        {
            // Every other row is shifted by half a tile, with half tiles at its ends.
            for (float left = row % 2 == 0 ? 0 : -0.5f; left < columns; left++)
            {
                // Cuts tiles off at the roof's edges: with 16 columns, a shifted row starts with 0
                // to 0.5 and ends with 15.5 to 16.
                var (from, to) = (MathF.Max(left, 0), MathF.Min(left + 1, columns));
                // The half is laid out flat, with the ridge at z = 0 and the eaves towards
                // negative z, so that it can be tilted about the ridge.
                var place = new Vector3((((from + to) / 2) - (columns / 2f)) * tileWidth, 0.1f + dice.Between(0, 0.02f), -(row + 0.42f) * tileLength);
                var tile = new MeshBuilder { Color = dice.Shade(Tiles, 0.16f) }.Box(default, new Vector3((to - from) * tileWidth * 0.98f, 0.06f, tileLength * 1.25f));
                half.Add(tile, tilt * Matrix4x4.CreateTranslation(place));
            }
        }

        half.Color = Timber;
        // A board under the tiles closes the gaps between them, as each is 2 percent narrower than
        // its column.
        half.Box(new Vector3(0, 0.02f, -length / 2), new Vector3(Width + (2 * Overhang) - 0.1f, 0.08f, length));
        // The same half is used twice, tilted first and then turned by 0 or 180 degrees, so both
        // sides show the same irregular tiles.
        for (int side = 0; side < 2; side++)
            house.Add(half, Matrix4x4.CreateFromQuaternion(Mathx.Euler(0, side * 180, 0) * Mathx.Euler(-angle, 0, 0)) * Matrix4x4.CreateTranslation(0, WallHeight + RoofHeight, 0));
        house.Color = Tiles * 0.85f;
        // Covers the seam where the two halves meet.
        house.Box(new Vector3(0, WallHeight + RoofHeight + 0.14f, 0), new Vector3(Width + (2 * Overhang), 0.14f, 0.3f));
    }
}
