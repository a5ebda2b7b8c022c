using System.Diagnostics;
using System.Runtime.InteropServices;
using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Everything that can be seen, by number: boxes side by side for culling, and a record each for the shaders.</summary>
/// <remarks>
/// A renderer keeps its number as long as it is active, and so does each of many still things. Draws that were asked for in this frame only come after them.
/// <see cref="Refresh"/> takes up what has moved, once for all cameras of a frame; until the next time everything here stands still.
/// </remarks>
internal static class RenderWorld
{
    private const int SlotsPerRange = 128;

    /// <summary>So few are looked through before others could wake up for them.</summary>
    private const int FewSlots = 2048;

    private static readonly Stack<int> free = new();
    private static readonly RefreshWork refresh = new();
    private static readonly List<Renderer> builders = [];
    private static readonly List<MeshRenderer> hiders = [];

    private static Renderer?[] renderers = [];
    private static Transform[] transforms = [];
    private static ObjectRecord[] records = [];
    private static long[] versions = [];

    /// <summary>Whose still thing stands in a slot, and which of them it is.</summary>
    private static StillDraws?[] stills = [];
    private static int[] places = [];

    /// <summary>The refresh that last found something changed.</summary>
    private static int[] changes = [];

    /// <summary>The boxes, each number in a list of its own so that many are tested at once.</summary>
    private static float[] centerX = [], centerY = [], centerZ = [], extentX = [], extentY = [], extentZ = [];

    /// <summary>The layer of what is drawn, as a bit; none for what is switched off or only throws shadows.</summary>
    private static uint[] drawnLayers = [];

    /// <summary>The layer of what throws shadows.</summary>
    private static uint[] shadowLayers = [];

    /// <summary>The layer of anything that is there, also of what is switched off.</summary>
    private static uint[] presentLayers = [];

    private static int used;

    /// <summary>Grows with every refresh.</summary>
    public static int RefreshCount { get; private set; }

    /// <summary>Every slot below this may hold something.</summary>
    public static int Count { get; private set; }

    /// <summary>How long a list needs to be to hold something for every slot.</summary>
    public static int Room => renderers.Length;

    /// <summary>Slots from here on hold what was asked for in this frame only.</summary>
    public static int FirstFrameDraw { get; private set; }

    public static Renderer? RendererAt(int slot) => slot < FirstFrameDraw ? renderers[slot] : null;

    public static StillDraws? StillAt(int slot) => slot < FirstFrameDraw ? stills[slot] : null;

    /// <summary>Which of the still things of its kind stands in a slot.</summary>
    public static int PlaceAt(int slot) => places[slot];

    /// <summary>What was asked for in this frame and stands in a slot, and which of its instances that is.</summary>
    public static FrameDraw FrameDrawAt(int slot, out int instance) => FrameDraws.At(slot - FirstFrameDraw, out instance);

    public static Vector3 CenterOf(int slot) => new(centerX[slot], centerY[slot], centerZ[slot]);

    public static Vector3 ExtentsOf(int slot) => new(extentX[slot], extentY[slot], extentZ[slot]);

    public static ref readonly ObjectRecord RecordOf(int slot) => ref records[slot];

    /// <summary>The refresh that last found something changed about a renderer.</summary>
    public static int LastChangeOf(int slot) => changes[slot];

    /// <summary>Tells an object its lamps, as the camera that is drawn next numbers them.</summary>
    public static void SetLamps(int slot, uint lamps) => records[slot].Lamps = lamps;

    /// <summary>Those that views are asked about what stands behind them.</summary>
    public static ReadOnlySpan<MeshRenderer> Hiders => CollectionsMarshal.AsSpan(hiders);

    public static uint[] DrawnLayers => drawnLayers;

    public static uint[] ShadowLayers => shadowLayers;

    public static uint[] PresentLayers => presentLayers;

    // ---- Coming and going ------------------------------------------------------------------------------------

    public static void Add(Renderer renderer)
    {
        if (renderer.Slot >= 0) return;
        int slot = TakeSlot();
        renderers[slot] = renderer;
        transforms[slot] = renderer.Transform;
        versions[slot] = 0;
        renderer.Slot = slot;
        if (renderer.BuildsForCamera) builders.Add(renderer);
        if (renderer is MeshRenderer { HidesOthers: true } hider) hiders.Add(hider);
    }

    /// <summary>Gives a still thing its place for good, and answers its slot.</summary>
    public static int Add(StillDraws draws, int place, in Matrix4x4 matrix)
    {
        int slot = TakeSlot();
        (stills[slot], places[slot], changes[slot]) = (draws, place, RefreshCount);
        records[slot] = new ObjectRecord(matrix);
        SetBox(slot, draws.Mesh.Bounds.Transform(matrix));
        return slot;
    }

    public static void Remove(Renderer renderer)
    {
        if (renderer.Slot < 0) return;
        Remove(renderer.Slot);
        Visibility.Forget(renderer.Slot);
        renderer.Slot = -1;
        builders.Remove(renderer);
        if (renderer is MeshRenderer hider) hiders.Remove(hider);
    }

    public static void Remove(int slot)
    {
        (renderers[slot], stills[slot]) = (null, null);
        SetLayers(slot, 0, 0);
        free.Push(slot);
    }

    /// <summary>Says in which layers a slot is drawn and throws shadows.</summary>
    public static void SetLayers(int slot, uint drawn, uint shadow) => (drawnLayers[slot], shadowLayers[slot], presentLayers[slot]) = (drawn, shadow, 0);

    /// <summary>The renderer's mesh, materials or bounds are others now.</summary>
    public static void Touch(Renderer renderer)
    {
        if (renderer.Slot >= 0) versions[renderer.Slot] = 0;
    }

    // ---- Each frame ------------------------------------------------------------------------------------------

    /// <summary>Takes up where everything is now.</summary>
    public static void Refresh()
    {
        RefreshCount++;
        int guests = FrameDraws.Matrices.Count;
        FirstFrameDraw = used;
        Count = used + guests;
        MakeRoom(Count);
        // Boxes are tested in whole vectors: what is left of earlier frames behind the last one must not count.
        foreach (uint[] layers in (ReadOnlySpan<uint[]>)[drawnLayers, shadowLayers, presentLayers]) layers.AsSpan(Count, Vector<uint>.Count).Clear();
        Workers.Run(refresh, used, used > FewSlots ? SlotsPerRange : FewSlots);
        for (int i = 0; i < guests; i++) PlaceFrameDraw(used + i, i);
    }

    /// <summary>Lets those renderers build their meshes that do so for each camera that sees them.</summary>
    public static void BuildFor(Camera camera, in Frustum view, LayerMask layers)
    {
        for (int i = 0; i < builders.Count; i++)
        {
            int slot = builders[i].Slot;
            if ((drawnLayers[slot] & layers.Bits) == 0 || !view.Touches(CenterOf(slot), ExtentsOf(slot).Length())) continue;
            try
            {
                builders[i].BuildFor(camera);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, builders[i]);
            }
        }
    }

    /// <summary>Collects the slots whose box touches a view and whose layer is among those wanted.</summary>
    public static int Cull(in Frustum view, uint layers, uint[] layersOfSlots, int[] into)
    {
        int found = 0;
        var wanted = new Vector<uint>(layers);
        for (int start = 0; start < Count; start += Vector<float>.Count)
        {
            var inside = Vector.AndNot(Vector<uint>.AllBitsSet, Vector.Equals(new Vector<uint>(layersOfSlots, start) & wanted, Vector<uint>.Zero));
            if (inside == Vector<uint>.Zero) continue;
            var (x, y, z) = (new Vector<float>(centerX, start), new Vector<float>(centerY, start), new Vector<float>(centerZ, start));
            var (width, height, depth) = (new Vector<float>(extentX, start), new Vector<float>(extentY, start), new Vector<float>(extentZ, start));
            for (int i = 0; i < Frustum.PlaneCount; i++)
            {
                var plane = view[i];
                var reach = (x * plane.X) + (y * plane.Y) + (z * plane.Z) + new Vector<float>(plane.W)
                    + (width * MathF.Abs(plane.X)) + (height * MathF.Abs(plane.Y)) + (depth * MathF.Abs(plane.Z));
                inside &= Vector.AsVectorUInt32(Vector.GreaterThanOrEqual(reach, Vector<float>.Zero));
            }

            if (inside == Vector<uint>.Zero) continue;
            for (int lane = 0; lane < Vector<float>.Count; lane++)
                if (inside[lane] != 0) into[found++] = start + lane;
        }

        return found;
    }

    /// <summary>The lowest that anything reaches which is drawn in some layers.</summary>
    public static float FindLowest(uint layers)
    {
        var lowest = new Vector<float>(float.MaxValue);
        var wanted = new Vector<uint>(layers);
        for (int start = 0; start < Count; start += Vector<float>.Count)
        {
            var isNone = Vector.Equals(new Vector<uint>(drawnLayers, start) & wanted, Vector<uint>.Zero);
            var low = new Vector<float>(centerY, start) - new Vector<float>(extentY, start);
            lowest = Vector.Min(lowest, Vector.ConditionalSelect(Vector.AsVectorSingle(isNone), new Vector<float>(float.MaxValue), low));
        }

        float found = float.MaxValue;
        for (int lane = 0; lane < Vector<float>.Count; lane++) found = MathF.Min(found, lowest[lane]);
        return found == float.MaxValue ? 0 : found;
    }

    /// <summary>Brings the records of a range of renderers up to date.</summary>
    private sealed class RefreshWork : IParallelWork
    {
        public void Run(int start, int end)
        {
            for (int slot = start; slot < end; slot++)
            {
                if (renderers[slot] is not { } renderer) continue;
                if (transforms[slot].IsDestroyed) transforms[slot] = renderer.Transform;
                long version = ((long)transforms[slot].Version << 32) | (uint)renderer.ShapeVersion;
                if (version != versions[slot]) Place(slot, renderer, version);
                SetLayers(slot, renderer);
            }
        }
    }

    private static void Place(int slot, Renderer renderer, long version)
    {
        versions[slot] = version;
        changes[slot] = RefreshCount;
        records[slot] = new ObjectRecord(renderer.DrawnMatrix)
        {
            LightMapPlacement = renderer.LightMapPlacement,
            LightMap = (uint)(renderer.LightMapIndex + 1),
            ReceivesShadows = renderer.ReceivesShadows ? 1u : 0u,
        };
        SetBox(slot, renderer.Bounds);
    }

    private static void SetLayers(int slot, Renderer renderer)
    {
        uint layer = 1u << renderer.GameObject.Layer;
        bool on = renderer.IsActiveAndEnabled;
        presentLayers[slot] = layer;
        drawnLayers[slot] = on && renderer.ShadowCasting != ShadowCasting.ShadowsOnly ? layer : 0;
        shadowLayers[slot] = on && renderer.ShadowCasting != ShadowCasting.Off ? layer : 0;
    }

    private static void PlaceFrameDraw(int slot, int instance)
    {
        var draw = FrameDraws.At(instance, out int number);
        var matrix = FrameDraws.Matrices[draw.FirstMatrix + number];
        records[slot] = new ObjectRecord(matrix) { ReceivesShadows = draw.ReceivesShadows ? 1u : 0u };
        SetBox(slot, draw.Box.Transform(matrix));
        uint layer = 1u << draw.Layer;
        presentLayers[slot] = 0;
        drawnLayers[slot] = draw.ShadowCasting != ShadowCasting.ShadowsOnly ? layer : 0;
        shadowLayers[slot] = draw.ShadowCasting != ShadowCasting.Off ? layer : 0;
    }

    private static void SetBox(int slot, in Bounds box)
    {
        var (center, extents) = (box.Center, box.Extents);
        (centerX[slot], centerY[slot], centerZ[slot]) = (center.X, center.Y, center.Z);
        (extentX[slot], extentY[slot], extentZ[slot]) = (extents.X, extents.Y, extents.Z);
    }

    private static int TakeSlot()
    {
        int slot = free.TryPop(out int reused) ? reused : used++;
        MakeRoom(used);
        Debug.Assert(!renderers[slot] && stills[slot] is null, "A free slot belongs to nobody.");
        SetLayers(slot, 0, 0);
        return slot;
    }

    private static void MakeRoom(int count)
    {
        count += Vector<float>.Count;
        if (count <= renderers.Length) return;
        int room = Math.Max(1024, (int)BitOperations.RoundUpToPowerOf2((uint)count));
        Array.Resize(ref renderers, room);
        Array.Resize(ref transforms, room);
        Array.Resize(ref records, room);
        Array.Resize(ref versions, room);
        Array.Resize(ref stills, room);
        Array.Resize(ref places, room);
        Array.Resize(ref changes, room);
        Array.Resize(ref centerX, room);
        Array.Resize(ref centerY, room);
        Array.Resize(ref centerZ, room);
        Array.Resize(ref extentX, room);
        Array.Resize(ref extentY, room);
        Array.Resize(ref extentZ, room);
        Array.Resize(ref drawnLayers, room);
        Array.Resize(ref shadowLayers, room);
        Array.Resize(ref presentLayers, room);
    }
}
