using Engine.Graphics;
using Engine.Rendering;

namespace Recipes.Buildings;

/// <summary>A timber-framed house with a steep roof and an optional wing: a visible mesh, and simple ones for collisions and shadows.</summary>
/// <remarks>The door faces -z.</remarks>
public sealed class Cottage : Recipe<GameObject>
{
    private const float Beam = 0.17f;
    private const float Sill = 0.35f;

    public float Width = 7;
    public float Depth = 5.4f;

    /// <summary>The height of a storey in metres.</summary>
    public float Storey = 2.5f;

    /// <summary>The number of storeys, 1 or 2. With two, the lower one is built of stone.</summary>
    public int Storeys = 1;

    public float RoofHeight = 3.1f;

    /// <summary>Distance by which a wing with its own roof extends from the front, beside the door, in metres; 0 for no wing.</summary>
    public float Wing;

    public int Seed = 1;
    public Color Plaster = new(0.91f, 0.84f, 0.7f);
    public Color Timber = new(0.43f, 0.3f, 0.21f);
    public Color Tiles = new(0.7f, 0.36f, 0.24f);
    public Color Stone = new(0.62f, 0.58f, 0.55f);
    public Color Shutters = new(0.32f, 0.47f, 0.46f);
    public Color Lamplight = new(1, 0.74f, 0.4f);
    public Color Glass = new(0.33f, 0.42f, 0.5f);

    /// <summary>The material of the mesh, which shows its vertex colours.</summary>
    public Material? Surface;

    /// <summary>The material of the chimney smoke; null for no smoke.</summary>
    public Material? Smoke;

    /// <summary>The positions of point lights, each in front of a ground floor wall with lit windows.</summary>
    private readonly List<Vector3> lampPositions = [];

    /// <summary>The panes of the lit windows.</summary>
    private readonly MeshBuilder lit = new();

    private float WallHeight => Storey * Storeys;

    private Vector3 Chimney => new(-Width * 0.27f, WallHeight + (RoofHeight * 0.35f), Depth * 0.14f);

    private float ChimneyHeight => RoofHeight * 0.95f;

    protected override GameObject Build(RecipeContext context)
    {
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(Depth);
        var house = context.CreateObject(nameof(Cottage));
        context.AddMesh(house, Simplifier.AddTinyLod(BuildHouse(new SeededRandom(Seed)).ToMesh(nameof(Cottage))), Surface, ShadowCasting.Off);
        context.AddMesh(house, BuildShadow().ToMesh("Shadow"), Surface, ShadowCasting.ShadowsOnly).HidesOthers = true;
        var shell = BuildBarrier(Width, Depth, WallHeight, RoofHeight);
        if (Wing > 0) shell.Add(BuildBarrier(WingDepth + Wing, WingWidth, Storey, WingRoof), PlaceOfWing);
        context.AddWalls(house, shell);
        var evening = context.CreateObject("Lamplight", house);
        context.AddMesh(evening, lit.ToMesh("Lamplight"), Surface, ShadowCasting.Off);
        foreach (var glow in lampPositions) AddLamp(context.CreateObject("Lamp", evening, glow));
        context.AddComponent(evening, "ShownAtNight", ("dusk", 0.19f));
        if (Smoke is not null) context.AddMesh(context.CreateObject("Smoke", house, Chimney + new Vector3(0, ChimneyHeight, 0)), new ChimneySmoke().Build(), Smoke, ShadowCasting.Off);
        return house;
    }

    private void AddLamp(GameObject owner)
    {
        var lamp = owner.AddComponent<Light>();
        (lamp.Kind, lamp.Color, lamp.Intensity, lamp.Range) = (LightKind.Point, Lamplight, 1.1f, 5);
    }

    // ---- The wing: a smaller house, rotated by 90 degrees --------------------------------------------------------

    private float WingWidth => Width * 0.46f;

    private float WingDepth => Depth * 0.5f;

    private float WingRoof => RoofHeight * 0.74f;

    private Matrix4x4 PlaceOfWing =>
        Matrix4x4.CreateFromQuaternion(Mathx.Euler(0, 90, 0)) * Matrix4x4.CreateTranslation((Width - WingWidth) / 2, 0, -(Wing + WingDepth) / 2);

    private MeshBuilder BuildHouse(SeededRandom dice)
    {
        var house = BuildBody(Width, Depth, Storeys, RoofHeight, Matrix4x4.Identity, dice);
        if (Wing > 0) house.Add(BuildBody(WingDepth + Wing, WingWidth, 1, WingRoof, PlaceOfWing, dice), PlaceOfWing);
        AddDoor(house, new Vector3(Wing > 0 ? -Width * 0.14f : 0, 0, -Depth / 2));
        AddChimney(house, Chimney, ChimneyHeight, dice);
        return house.RemoveHidden().Occlude(reach: 1.8f, strength: 0.66f, rays: 36);
    }

    // ---- Walls ---------------------------------------------------------------------------------------------------

    /// <summary>Builds plain walls with a gable at both ends and two slopes between them, with the ridge along x.</summary>
    /// <param name="walls">Height of the walls.</param>
    /// <param name="roof">Height of the roof above the walls.</param>
    private static MeshBuilder BuildShell(float width, float depth, float walls, float roof) =>
        new MeshBuilder { Crease = 20 }.Add(
            new MeshBuilder { Crease = 20 }.Extrude([new(-depth / 2, 0), new(depth / 2, 0), new(depth / 2, walls), new(0, walls + roof), new(-depth / 2, walls)], default, width),
            StandUp * Matrix4x4.CreateTranslation(-width / 2, 0, 0));

    /// <summary>Builds the collision mesh: the walls, and a roof whose eaves have an underside.</summary>
    /// <param name="walls">Height of the walls.</param>
    /// <param name="roof">Height of the roof above the walls.</param>
    private static MeshBuilder BuildBarrier(float width, float depth, float walls, float roof) =>
        BuildShell(width, depth, walls, roof).Add(new ShingledRoof(width, depth, roof).BuildOutline(hasUnderside: true), new Vector3(0, walls, 0));

    private MeshBuilder BuildShadow()
    {
        var shadow = BuildShadow(Width, Depth, WallHeight, RoofHeight);
        return Wing > 0 ? shadow.Add(BuildShadow(WingDepth + Wing, WingWidth, Storey, WingRoof), PlaceOfWing) : shadow;
    }

    /// <summary>Builds the shadow mesh: the outline of the roof, and walls slightly inside of the visible ones, to leave those unshaded.</summary>
    private static MeshBuilder BuildShadow(float width, float depth, float walls, float roof)
    {
        const float Within = 0.5f;
        return BuildShell(width - Within, depth - Within, walls, roof - Within).Add(new ShingledRoof(width, depth, roof - 0.15f).BuildOutline(), new Vector3(0, walls, 0));
    }

    /// <summary>Rotates an upward extrusion so that it runs along x, and its outline stands upright.</summary>
    private static Matrix4x4 StandUp => new(0, 0, 1, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1);

    private MeshBuilder BuildBody(float width, float depth, int storeys, float roof, in Matrix4x4 place, SeededRandom dice)
    {
        float walls = Storey * storeys, stone = storeys > 1 ? Storey : Sill;
        var body = BuildShell(width - 0.1f, depth - 0.1f, walls, roof - 0.24f).Paint((_, facing, _) => facing.Y > 0.2f ? Timber * 0.5f : Plaster);
        body.Color = Stone;
        body.Crease = 20;
        body.Box(new Vector3(0, (stone / 2) - 0.3f, 0), new Vector3(width + 0.14f, stone + 0.6f, depth + 0.14f));
        if (storeys > 1) AddMasonry(body, width + 0.16f, depth + 0.16f, stone, dice);
        AddFrame(body, width, depth, stone, walls, roof);
        for (int storey = 0; storey < storeys; storey++)
        {
            foreach (float wall in (ReadOnlySpan<float>)[-1, 1])
            {
                var bright = AddWindows(body, width, wall * depth / 2, (storey * Storey) + (Storey * 0.58f), place, dice);
                if (storey == 0 && bright.Count > 0) lampPositions.Add(Vector3.Transform(new Vector3(bright.Average(), Storey * 0.58f, wall * ((depth / 2) + 0.9f)), place));
            }
        }

        foreach (float side in (ReadOnlySpan<float>)[-1, 1]) AddWindow(body, new Vector2(0.62f, 0.7f), new Vector3(side * width / 2, walls + (roof * 0.3f), 0), side * -90, place, IsAtHome(dice));
        return body.Add(new ShingledRoof(width, depth, roof) { Tiles = Tiles, Timber = Timber }.Build(dice), new Vector3(0, walls, 0));
    }

    /// <summary>Adds single stones here and there on stone walls.</summary>
    private void AddMasonry(MeshBuilder body, float width, float depth, float height, SeededRandom dice)
    {
        for (int wall = 0; wall < 4; wall++)
        {
            var (length, away) = wall % 2 == 0 ? (width, depth) : (depth, width);
            var stones = new MeshBuilder { Crease = 20 };
            for (float low = 0.05f; low < height - 0.3f; low += 0.34f)
            {
                for (float left = (-length / 2) + dice.Between(0f, 0.4f); left < (length / 2) - 0.7f; left += dice.Between(0.5f, 1.5f))
                {
                    float right = left + dice.Between(0.36f, 0.62f);
                    stones.Color = dice.Shade(Stone, 0.2f);
                    stones.Quad(new(left, low, -away / 2), new(left, low + 0.29f, -away / 2), new(right, low + 0.29f, -away / 2), new(right, low, -away / 2));
                }
            }

            body.Add(stones, Matrix4x4.CreateFromQuaternion(Mathx.Euler(0, wall * 90, 0)));
        }
    }

    private void AddFrame(MeshBuilder body, float width, float depth, float foot, float walls, float roof)
    {
        body.Color = Timber;
        var (x, z) = (width / 2, depth / 2);
        int fields = (int)MathF.Round(width / 1.7f);
        foreach (float side in (ReadOnlySpan<float>)[-z, z])
        {
            for (int i = 0; i <= fields; i++) body.Beam(new Vector3(Mathx.Lerp(-x, x, i / (float)fields), foot, side), new Vector3(Mathx.Lerp(-x, x, i / (float)fields), walls, side), Beam, Beam);
            foreach (float height in (ReadOnlySpan<float>)[foot + 0.08f, walls - 0.08f]) body.Beam(new Vector3(-x, height, side), new Vector3(x, height, side), Beam, Beam);
        }

        foreach (float side in (ReadOnlySpan<float>)[-x, x])
        {
            foreach (float height in (ReadOnlySpan<float>)[foot + 0.08f, walls]) body.Beam(new Vector3(side, height, -z), new Vector3(side, height, z), Beam, Beam);
            body.Beam(new Vector3(side, foot, 0), new Vector3(side, walls + roof - 0.3f, 0), Beam, Beam);
            foreach (float brace in (ReadOnlySpan<float>)[-1, 1])
            {
                body.Beam(new Vector3(side, walls, brace * z * 0.08f), new Vector3(side, walls + (roof * 0.46f), brace * z * 0.46f), Beam * 0.8f, Beam * 0.8f);
                body.Beam(new Vector3(side, foot, brace * z * 0.3f), new Vector3(side, walls, brace * z * 0.94f), Beam * 0.8f, Beam * 0.8f);
            }
        }
    }

    // ---- Openings ------------------------------------------------------------------------------------------------

    private static bool IsAtHome(SeededRandom dice) => dice.Between(0f, 1) < 0.55f;

    /// <summary>Adds two windows to a front or back wall, and returns the x coordinates of the lit ones.</summary>
    /// <param name="wall">The z coordinate of the wall.</param>
    /// <param name="height">Height of the centres of the windows.</param>
    /// <param name="house">The placement of this part of the house, for the lit panes.</param>
    private List<float> AddWindows(MeshBuilder body, float width, float wall, float height, in Matrix4x4 house, SeededRandom dice)
    {
        var bright = new List<float>();
        foreach (float place in (ReadOnlySpan<float>)[-width * 0.32f, width * 0.32f])
        {
            bool isLit = IsAtHome(dice);
            if (isLit) bright.Add(place);
            AddWindow(body, new Vector2(0.8f, 0.95f), new Vector3(place, height, wall), wall < 0 ? 0 : 180, house, isLit);
        }

        return bright;
    }

    private void AddWindow(MeshBuilder body, Vector2 size, Vector3 place, float yaw, in Matrix4x4 house, bool isLit)
    {
        body.Add(BuildWindow(size.X, size.Y), place, yaw);
        if (!isLit) return;

        // Directly in front of the glass, behind its bars.
        var (x, y) = (size.X / 2, size.Y / 2);
        var pane = new MeshBuilder { Color = Lamplight, Glow = 0.28f }.Quad(new(-x, -y, -0.135f), new(-x, y, -0.135f), new(x, y, -0.135f), new(x, -y, -0.135f));
        lit.Add(new MeshBuilder().Add(pane, place, yaw), house);
    }

    /// <summary>Builds a window with open shutters that faces -z, with its centre at the origin.</summary>
    private MeshBuilder BuildWindow(float width, float height)
    {
        var window = new MeshBuilder { Crease = 20, Color = Timber };
        window.Box(new Vector3(0, 0, -0.03f), new Vector3(width + 0.16f, height + 0.16f, 0.16f));
        window.Color = Glass;
        window.Box(new Vector3(0, 0, -0.05f), new Vector3(width, height, 0.16f));
        window.Color = Timber;
        window.Box(new Vector3(0, 0, -0.07f), new Vector3(0.05f, height, 0.16f)).Box(new Vector3(0, height * 0.12f, -0.07f), new Vector3(width, 0.05f, 0.16f));
        window.Color = Shutters;
        foreach (float side in (ReadOnlySpan<float>)[-1, 1]) window.Box(new Vector3(side * ((width * 0.77f) + 0.1f), 0, -0.07f), new Vector3(width * 0.48f, height + 0.1f, 0.08f));
        return window;
    }

    private void AddDoor(MeshBuilder house, Vector3 place)
    {
        var door = new MeshBuilder { Crease = 20, Color = Timber * 0.9f };
        door.Box(new Vector3(0, 1.05f, -0.06f), new Vector3(1.3f, 2.2f, 0.2f));
        door.Color = Color.Lerp(Shutters, Timber, 0.35f);
        door.Box(new Vector3(0, 1.02f, -0.1f), new Vector3(1, 2, 0.2f));
        door.Color = Stone;
        door.Box(new Vector3(0, 0.05f, -0.55f), new Vector3(1.7f, 0.26f, 0.9f));

        // A little roof on two posts.
        door.Color = Timber;
        foreach (float side in (ReadOnlySpan<float>)[-0.85f, 0.85f]) door.Beam(new Vector3(side, 0, -1), new Vector3(side, 2.35f, -1), 0.13f, 0.13f);
        door.Color = Tiles * 0.9f;
        foreach (float side in (ReadOnlySpan<float>)[-1, 1]) door.Beam(new Vector3(side * 0.52f, 2.64f, -1.3f), new Vector3(side * 0.52f, 2.64f, 0), 1.24f, 0.1f);
        house.Add(door.Deform(point => point.Y > 2.5f ? point with { Y = point.Y + 0.28f - (MathF.Abs(point.X) * 0.5f) } : point), place);
    }

    private void AddChimney(MeshBuilder house, Vector3 foot, float height, SeededRandom dice)
    {
        var chimney = new MeshBuilder { Crease = 20, Color = Stone };
        for (int i = 0; i < 4; i++)
        {
            chimney.Color = dice.Shade(Stone, 0.1f);
            chimney.Box(new Vector3(0, (i + 0.5f) * height / 4, 0), new Vector3(0.78f + dice.Between(-0.04f, 0.04f), height / 4, 0.78f + dice.Between(-0.04f, 0.04f)));
        }

        chimney.Color = Stone * 0.8f;
        house.Add(chimney.Box(new Vector3(0, height, 0), new Vector3(0.98f, 0.16f, 0.98f)), foot);
    }
}
