using Engine.Audio;
using Engine.Graphics;
using Engine.Physics;
using Engine.Rendering;

namespace Recipes.Vaults;

/// <summary>A module of a dungeon: a room, or one cell of a corridor. Its origin is its centre, and its light is baked into a light map.</summary>
/// <remarks>
/// North, East, South and West: the cell with a door on that side, counted from the west or south. The first is 1, and 0 means no door.
/// </remarks>
public sealed class Vault : Recipe<GameObject>
{
    private const float Height = 4.2f;
    private const float Thickness = 0.6f;

    /// <summary>Height above the walls at which the vaulted ceiling has faded to black, in metres.</summary>
    private const float Gloom = 3;

    private static readonly Vector3 wallUp = new(0, Height, 0);
    private static readonly Color iron = new(0.2f, 0.19f, 0.22f), wood = new(0.38f, 0.27f, 0.19f);

    /// <summary>Side length of a dungeon cell in metres.</summary>
    public float Tile = 4;
    public int Columns = 1;
    public int Rows = 1;
    public int North;
    public int East;
    public int South;
    public int West;
    public VaultInterior Interior;
    public int MostTorches = 99;
    public int Seed = 1;
    public Color Wall = new(0.53f, 0.57f, 0.66f);
    public Color Floor = new(0.44f, 0.47f, 0.55f);
    public Material? Stones;
    public Material? Paint;

    private readonly List<Vector3> flames = [];
    private readonly List<Doorway> doorways = [];
    private readonly List<Bounds> obstacles = [];
    private readonly MeshBuilder irons = new() { Crease = 20 };

    /// <summary>Invisible planes within the walls, two-sided, for occlusion culling.</summary>
    private readonly MeshBuilder occluders = new();
    private StoneWork work = null!;

    private Vector3 Size => new(Columns * Tile, 0, Rows * Tile);

    /// <summary>Whether the module is a room, and not a cell of a corridor.</summary>
    private bool IsRoom => Columns * Rows > 1;

    protected override GameObject Build(RecipeContext context)
    {
        work = new StoneWork(Seed) { Color = Floor };
        var inner = (Size / 2) - new Vector3(Thickness, 0, Thickness);
        work.Face(-inner, new Vector3(inner.X * 2, 0, 0), new Vector3(0, 0, inner.Z * 2), 1.35f, 1.35f);
        BuildSide(Vector3.UnitZ, North);
        BuildSide(Vector3.UnitX, East);
        BuildSide(-Vector3.UnitZ, South);
        BuildSide(-Vector3.UnitX, West);
        Furnish();
        if (IsRoom) BuildRoof();

        var vault = context.CreateObject(nameof(Vault));
        var stones = context.AddMesh(vault, work.ToMesh("Stones"), Stones, ShadowCasting.Off);
        context.AddMesh(vault, occluders.ToMesh("Cores"), null, ShadowCasting.ShadowsOnly).HidesOthers = true;
        if (irons.TriangleCount > 0) context.AddMesh(context.CreateObject("Irons", vault), irons.ToMesh("Irons"), Paint, ShadowCasting.Off);
        if (!IsRoom)
        {
            context.AddMesh(context.CreateObject("Beams", vault), BuildBeams().ToMesh("Beams"), Paint, ShadowCasting.Off);
            AddRemains(context, vault);
        }

        AddColliders(context, vault);
        foreach (var flame in flames) AddLamp(context.CreateObject("Flame", vault, flame));
        AddLightMap(context, vault, stones);
        return vault;
    }

    // ---- Walls -----------------------------------------------------------------------------------------------

    private void BuildSide(Vector3 outward, int door)
    {
        var along = Vector3.Cross(Vector3.UnitY, outward);
        float half = Vector3.Dot(Vector3.Abs(along), Size) / 2, reach = Vector3.Dot(Vector3.Abs(outward), Size) / 2;
        var side = new VaultSide(outward, along, reach);
        AddWall(side, half - Thickness, half, isSeen: false);
        // Closes the corner, where there would be a gap between the planes of two sides.
        AddOccluder(side, (Thickness / 2) - half, Thickness - half);
        if (door == 0)
        {
            AddWall(side, Thickness - half, half - Thickness, isSeen: true);
            return;
        }

        // Doors are counted along the axes, independent of the direction of the side.
        float middle = ((door - 0.5f) * Tile) - half, at = Vector3.Dot(along, Vector3.One) * middle;
        var (left, right) = (at - (Doorway.Width / 2), at + (Doorway.Width / 2));
        doorways.Add(new Doorway(side.At(at, 0, 0), along));
        AddWall(side, Thickness - half, left, isSeen: true);
        AddWall(side, right, half - Thickness, isSeen: true);
        work.Color = Wall;
        work.Face(side.At(left, Thickness, 0), outward * Thickness, wallUp, 1, 0.53f);
        work.Face(side.At(right, 0, 0), -outward * Thickness, wallUp, 1, 0.53f);
        if (IsRoom) AddLintel(side, left, right);
        work.Color = Floor;
        work.Face(side.At(left, Thickness, 0), along * Doorway.Width, outward * Thickness, 1.35f, 1.35f);
    }

    /// <summary>Adds the wall above a door. The door is as high as the corridor outside, which is lower than a room.</summary>
    /// <param name="left">Where the door begins, in metres to the right of the side's middle.</param>
    /// <param name="right">Where the door ends, in metres to the right of the side's middle.</param>
    private void AddLintel(VaultSide side, float left, float right)
    {
        const float low = 3.4f;
        var (along, up) = (side.Along * (right - left), new Vector3(0, Height - low, 0));
        work.Face(side.At(left, Thickness, low), along, up, 3, 1);
        work.Face(side.At(right, 0, low), -along, up, 3, 1);
        work.Face(side.At(left, 0, low), along, -side.Outward * Thickness, 3, 1);
    }

    /// <summary>Adds a part of a wall with its top, its collider and its plane for occlusion culling. A long visible part gets torches.</summary>
    /// <param name="from">Where the part begins, in metres to the right of the side's middle.</param>
    /// <param name="to">Where the part ends, in metres to the right of the side's middle.</param>
    /// <param name="isSeen">Whether it has a face towards the inside, and is not just a corner.</param>
    private void AddWall(VaultSide side, float from, float to, bool isSeen)
    {
        float length = to - from;
        if (length < 0.01f) return;
        work.Color = Wall;
        if (isSeen) work.Face(side.At(from, Thickness, 0), side.Along * length, wallUp, 1.05f, 0.53f);
        work.Color = Wall * 0.8f;
        work.Face(side.At(from, Thickness, Height), side.Along * length, side.Outward * Thickness, 1.05f, 1);
        obstacles.Add(Bounds.Empty.Include(side.At(from, Thickness, 0)).Include(side.At(to, 0, Height)));
        AddOccluder(side, from, to);

        int torches = isSeen && length > 2 ? Math.Max(1, (int)MathF.Round(length / 9)) : 0;
        for (int i = 0; i < torches && flames.Count < MostTorches; i++) AddTorch(side, from + ((i + 0.5f) * length / torches));
    }

    /// <summary>Adds the vaulted ceiling of a room, which bends in from every wall and fades to black. Invisible from above.</summary>
    private void BuildRoof()
    {
        const float reach = 3.2f;
        const int bends = 4;
        work.Color = Wall * 0.9f;
        foreach (var outward in (ReadOnlySpan<Vector3>)[Vector3.UnitZ, Vector3.UnitX, -Vector3.UnitZ, -Vector3.UnitX])
        {
            var along = Vector3.Cross(Vector3.UnitY, outward);
            float half = (Vector3.Dot(Vector3.Abs(along), Size) / 2) - Thickness;
            var side = new VaultSide(outward, along, Vector3.Dot(Vector3.Abs(outward), Size) / 2);
            Vector3 At(int bend)
            {
                var (sine, cosine) = MathF.SinCos(MathF.PI / 2 * bend / bends);
                return side.At(-half, Thickness + (reach * (1 - cosine)), Height + (Gloom * sine));
            }

            for (int bend = 0; bend < bends; bend++) work.Face(At(bend), along * half * 2, At(bend + 1) - At(bend), 1.3f, 0.6f);
        }

        // A black ceiling, since the background behind it would be brighter.
        work.Face((-Size / 2) with { Y = Height + Gloom }, new Vector3(0, 0, Size.Z), new Vector3(Size.X, 0, 0), 99, 99);
        work.FadeToBlack(Height, Height + Gloom);
    }

    private void AddOccluder(VaultSide side, float from, float to)
    {
        Vector3 foot = side.At(from, Thickness / 2, 0), end = side.At(to, Thickness / 2, 0);
        occluders.Quad(foot, foot + wallUp, end + wallUp, end).Quad(end, end + wallUp, foot + wallUp, foot);
    }

    private void AddTorch(VaultSide side, float at)
    {
        var wall = side.At(at, Thickness, 1.75f);
        var bowl = wall - (side.Outward * 0.4f) + new Vector3(0, 0.25f, 0);
        irons.Color = iron;
        irons.Beam(wall, bowl, 0.05f, 0.05f);
        AddFire(bowl, 1);
    }

    /// <summary>Adds an iron bowl with a flame, which is also a light source.</summary>
    /// <param name="bowl">The position of the bowl's lowest point.</param>
    /// <param name="size">The scale; 1 for a torch.</param>
    private void AddFire(Vector3 bowl, float size)
    {
        irons.Color = iron;
        irons.Revolve([new(0, 0), new(0.11f * size, 0.05f * size), new(0.14f * size, 0.16f * size), new(0.09f * size, 0.13f * size)], bowl, sides: 8);
        var flame = new MeshBuilder { Crease = 20 }.Revolve([new(0.1f, 0.12f), new(0.13f, 0.24f), new(0.05f, 0.45f), new(0, 0.6f)], sides: 6)
            .Paint(static (place, _, _) => Color.Lerp(new Color(1, 0.74f, 0.3f), new Color(1, 0.36f, 0.1f), place.Y * 1.7f)).SetAlpha(static place => 0.3f + (0.5f * place.Y));
        irons.Add(flame, bowl, scale: size);
        flames.Add(bowl + new Vector3(0, 0.4f * size, 0));
    }

    // ---- Corridors -------------------------------------------------------------------------------------------

    /// <summary>Builds the beams and ceiling boards of a corridor. The beams rest on the corners of the cell, and also cross its doorways.</summary>
    private MeshBuilder BuildBeams()
    {
        const float high = 3.3f;
        var (dice, beams) = (new SeededRandom(Seed + 7), new MeshBuilder { Crease = 10 });
        float half = Tile / 2, inner = half - Thickness + 0.12f;
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
        {
            beams.Color = dice.Shade(wood, 0.1f);
            beams.Beam(new Vector3(-half, high, inner * side), new Vector3(half, high, inner * side), 0.26f, 0.3f);
            beams.Color = dice.Shade(wood, 0.1f);
            beams.Beam(new Vector3(inner * side, high - 0.02f, -half), new Vector3(inner * side, high - 0.02f, half), 0.26f, 0.3f);
            foreach (float end in (ReadOnlySpan<float>)[-1, 1])
                beams.Beam(new Vector3(inner * side, 2.5f, inner * end), new Vector3((inner - 0.62f) * side, high - 0.1f, inner * end), 0.13f, 0.13f)
                    .Beam(new Vector3(inner * side, 2.5f, inner * end), new Vector3(inner * side, high - 0.1f, (inner - 0.62f) * end), 0.13f, 0.13f);
        }

        // The ceiling boards lie across the corridor; some are missing.
        bool turned = North == 0 || South == 0;
        for (float at = -half + 0.2f; at < half; at += 0.4f)
        {
            if (dice.Between(0f, 1) < 0.3f) continue;
            beams.Color = dice.Shade(wood * 0.75f, 0.16f);
            Vector3 from = new(-half, high + 0.2f, at), to = new(half, high + 0.2f + dice.Between(-0.03f, 0.03f), at + dice.Between(-0.06f, 0.06f));
            if (turned) (from, to) = (new(from.Z, from.Y, from.X), new(to.Z, to.Y, to.X));
            beams.Beam(from, to, 0.34f, 0.05f);
        }

        return beams.Occlude(reach: 1, strength: 0.6f, rays: 24, onGround: false);
    }

    /// <summary>Adds one prop of each kind at a closed wall, if there is any. All are inactive: the game activates at most one, at random.</summary>
    private void AddRemains(RecipeContext context, GameObject vault)
    {
        (Vector3 Outward, int Door)[] sides = [(Vector3.UnitZ, North), (Vector3.UnitX, East), (-Vector3.UnitZ, South), (-Vector3.UnitX, West)];
        Vector3[] closed = [.. sides.Where(static side => side.Door == 0).Select(static side => side.Outward)];
        if (closed.Length == 0) return;
        var remains = context.CreateObject(nameof(Remains), vault);
        var dice = new SeededRandom(Seed + 3);

        // The torch is on the first closed wall, so the props are on the last one.
        var outward = closed[^1];
        foreach (var (name, build) in Remains.All)
        {
            var thing = context.CreateObject(name, remains, outward * ((Tile / 2) - Thickness));
            thing.Transform.LocalRotation = Mathx.LookRotation(-outward, Vector3.UnitY);
            context.AddMesh(thing, build(dice).Occlude(reach: 0.5f, strength: 0.5f, rays: 24, onGround: false).ToMesh(name), Paint, ShadowCasting.Off);
            thing.SetActive(false);
        }
    }

    // ---- Interior --------------------------------------------------------------------------------------------

    private void Furnish()
    {
        work.Color = Wall;
        var inner = (Size / 2) - new Vector3(Thickness);
        switch (Interior)
        {
            case VaultInterior.Pillars:
                for (float z = Tile - (Size.Z / 2); z < inner.Z - 1; z += Tile)
                {
                    AddPillar(new Vector3(4, 0, z));
                    AddPillar(new Vector3(-4, 0, z));
                }

                break;
            case VaultInterior.Tombs:
                for (float x = Tile - (Size.X / 2); x < inner.X - 1; x += Tile)
                {
                    AddBlock(new Vector3(x, 0, 1.5f), new Vector3(1.1f, 0.75f, 2.2f));
                    AddBlock(new Vector3(x, 0.75f, 1.5f), new Vector3(1.3f, 0.2f, 2.4f));
                }

                break;
            case VaultInterior.Altar:
                AddBlock(default, new Vector3(3.2f, 0.25f, 3.2f));
                AddBlock(new Vector3(0, 0.25f, 0), new Vector3(1.6f, 0.75f, 1.6f));
                AddFire(new Vector3(0, 1, 0), 2.6f);
                break;
            case VaultInterior.Hall:
                foreach (var corner in (ReadOnlySpan<Vector3>)[new(-1, 0, -1), new(1, 0, -1), new(-1, 0, 1), new(1, 0, 1)])
                {
                    var foot = corner * (inner - new Vector3(1.6f));
                    AddBlock(foot, new Vector3(1.3f, 0.3f, 1.3f));
                    AddBlock(foot + new Vector3(0, 0.3f, 0), new Vector3(0.8f, 0.6f, 0.8f));
                    AddFire(foot + new Vector3(0, 0.9f, 0), 2.2f);
                }

                break;
            case VaultInterior.Stairs:
                for (int step = 0; step < 9; step++)
                    AddBlock(new Vector3(0, 0, -inner.Z + 0.2f + (0.4f * step)), new Vector3(2.4f, 0.25f * (9 - step), 0.4f));
                break;
        }
    }

    private void AddPillar(Vector3 foot)
    {
        AddBlock(foot, new Vector3(1, 0.35f, 1));
        AddBlock(foot + new Vector3(0, 0.35f, 0), new Vector3(0.7f, Height - 0.7f, 0.7f));
        AddBlock(foot + new Vector3(0, Height - 0.35f, 0), new Vector3(1, 0.35f, 1));
        work.Block(foot + wallUp, new Vector3(0.7f, Gloom, 0.7f));
    }

    private void AddBlock(Vector3 foot, Vector3 size)
    {
        work.Block(foot, size);
        var half = new Vector3(size.X, 0, size.Z) / 2;
        obstacles.Add(new Bounds(foot - half, foot + half + new Vector3(0, size.Y, 0)));
    }

    // ---- Objects ---------------------------------------------------------------------------------------------

    /// <summary>Adds colliders for the ground, and for walls and furniture, which also stop the camera and teleport skills.</summary>
    private void AddColliders(RecipeContext context, GameObject vault)
    {
        var ground = context.CreateObject("Ground", vault);
        ground.Layer = context.FindLayer("Ground");
        AddBox(ground, new Bounds((-Size / 2) with { Y = -0.5f }, Size / 2));
        foreach (string layer in (ReadOnlySpan<string>)["Ground", "StaticWall"])
        {
            var walls = context.CreateObject("Walls", vault);
            walls.Layer = context.FindLayer(layer);
            foreach (var obstacle in obstacles) AddBox(walls, obstacle);
        }
    }

    private static void AddBox(GameObject owner, Bounds bounds)
    {
        var box = owner.AddComponent<BoxCollider>();
        (box.Center, box.Size) = (bounds.Center, bounds.Size);
    }

    /// <summary>Adds the sound of a fire, and a light for all objects except the stones, which have baked light.</summary>
    private static void AddLamp(GameObject flame)
    {
        flame.AddComponent<SoundSource>().Event = "event:/Nature/Embers";
        var light = flame.AddComponent<Light>();
        (light.Kind, light.Color, light.Intensity, light.Range) = (LightKind.Point, new Color(1, 0.72f, 0.42f), 2.4f, 8);
    }

    private void AddLightMap(RecipeContext context, GameObject vault, Renderer stones)
    {
        var map = work.Bake("Light", new VaultLight(work.ShadowTriangles, flames, doorways).Find);
        var renderers = new Dictionary<string, object?>[] { new() { ["renderer"] = stones, ["lightmapOffsetScale"] = work.Placement } };
        if (!IsRoom)
        {
            context.AddComponent(vault, "LightMapScript", ("J_renderer", renderers), ("J_Lightmap", new Dictionary<string, object?>[] { new() { ["lightmapFar"] = map } }));
            return;
        }

        static int OrNone(int door) => door > 0 ? door : -1;
        context.AddComponent(
            vault, "RoomInfo", ("width", Columns), ("height", Rows),
            ("northX", OrNone(North)), ("eastZ", OrNone(East)), ("southX", OrNone(South)), ("westZ", OrNone(West)),
            ("lightMapFars", new[] { context.Store("Light", map) }), ("rendererInfos", renderers));
    }
}

/// <summary>How a room of a dungeon is furnished.</summary>
public enum VaultInterior
{
    None,
    Pillars,
    Tombs,
    Altar,
    Hall,
    Stairs,
}
