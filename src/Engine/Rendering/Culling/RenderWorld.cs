using System.Diagnostics;
using System.Runtime.InteropServices;
using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>All objects that cameras can draw, by slot: bounding boxes in SIMD layout for culling, and the per-object data for shaders.</summary>
/// <remarks>
/// Renderers keep their slot while their game object is active, static instances until they are disposed. The last slots are for the
/// draws of a single frame. Changed transforms and bounds of renderers take effect at the next <see cref="Refresh"/>, so that all cameras
/// drawn after it see the same state.
/// </remarks>
internal static class RenderWorld
{
    private const int SlotsPerRange = 128;

    /// <summary>The maximum number of slots that <see cref="Refresh"/> handles on one thread, since waking others would take longer.</summary>
    private const int FewSlots = 2048;

    private static readonly Stack<int> free = new();
    private static readonly RefreshWork refresh = new();
    private static readonly List<Renderer> builders = [];
    private static readonly List<MeshRenderer> occluders = [];

    private static Renderer?[] renderers = [];
    private static Transform[] transforms = [];
    private static ObjectRecord[] records = [];
    private static long[] versions = [];

    /// <summary>For each slot the group of static instances that it belongs to, or null.</summary>
    private static StaticInstances?[] staticInstances = [];

    /// <summary>For each slot with a static instance, its index within its <see cref="StaticInstances"/>.</summary>
    private static int[] instanceIndices = [];

    /// <summary>For each slot the value of <see cref="RefreshCount"/> at its last change.</summary>
    private static int[] changes = [];

    /// <summary>The bounding box of each object, one array per component for SIMD.</summary>
    private static float[] centerX = [], centerY = [], centerZ = [], extentX = [], extentY = [], extentZ = [];

    /// <summary>The layer of each object that cameras can see, as a bit; 0 for disabled objects and those that only cast shadows.</summary>
    private static uint[] drawnLayers = [];

    /// <summary>The layer of each shadow caster, as a bit.</summary>
    private static uint[] shadowLayers = [];

    /// <summary>The layer of each renderer, as a bit, also of disabled ones; 0 for static instances and draws of a single frame.</summary>
    private static uint[] presentLayers = [];

    private static int used;

    /// <summary>The number of calls of <see cref="Refresh"/> so far.</summary>
    public static int RefreshCount { get; private set; }

    /// <summary>The number of slots at the last <see cref="Refresh"/>, including free ones and those of draws for a single frame.</summary>
    public static int Count { get; private set; }

    /// <summary>The required length of an array with an entry for the slot of each object.</summary>
    public static int Capacity => renderers.Length;

    /// <summary>The first slot of the draws that exist only in this frame.</summary>
    public static int FirstFrameDraw { get; private set; }

    public static Renderer? RendererAt(int slot) => slot < FirstFrameDraw ? renderers[slot] : null;

    public static StaticInstances? StaticInstancesAt(int slot) => slot < FirstFrameDraw ? staticInstances[slot] : null;

    /// <summary>Returns the index of a slot's object within its group of static instances.</summary>
    public static int InstanceAt(int slot) => instanceIndices[slot];

    /// <summary>Returns the draw of this frame that a slot belongs to, and the index of the slot's instance within that draw.</summary>
    public static FrameDraw FrameDrawAt(int slot, out int instance) => FrameDraws.At(slot - FirstFrameDraw, out instance);

    public static Vector3 CenterOf(int slot) => new(centerX[slot], centerY[slot], centerZ[slot]);

    public static Vector3 ExtentsOf(int slot) => new(extentX[slot], extentY[slot], extentZ[slot]);

    public static ref readonly ObjectRecord RecordOf(int slot) => ref records[slot];

    /// <summary>Returns the value of <see cref="RefreshCount"/> when an object was last moved, reshaped or marked as changed.</summary>
    public static int LastChangeOf(int slot) => changes[slot];

    /// <summary>Sets the lights that affect an object: up to four indices in the shaders' light arrays, one in each byte; 255 for none.</summary>
    public static void SetAdditionalLights(int slot, uint lights) => records[slot].AdditionalLights = lights;

    /// <summary>The occluders for occlusion culling.</summary>
    public static ReadOnlySpan<MeshRenderer> Occluders => CollectionsMarshal.AsSpan(occluders);

    public static uint[] DrawnLayers => drawnLayers;

    public static uint[] ShadowLayers => shadowLayers;

    public static uint[] PresentLayers => presentLayers;

    // ---- Adding and removing ---------------------------------------------------------------------------------

    public static void Add(Renderer renderer)
    {
        if (renderer.Slot >= 0) return;
        int slot = TakeSlot();
        renderers[slot] = renderer;
        transforms[slot] = renderer.Transform;
        versions[slot] = 0;
        renderer.Slot = slot;
        if (renderer.BuildsForCamera) builders.Add(renderer);
        if (renderer is MeshRenderer { HidesOthers: true } occluder) occluders.Add(occluder);
    }

    /// <summary>Adds a static instance and returns its slot.</summary>
    /// <param name="index">The instance's index in <paramref name="draws"/>.</param>
    public static int Add(StaticInstances draws, int index, in Matrix4x4 matrix)
    {
        int slot = TakeSlot();
        (staticInstances[slot], instanceIndices[slot], changes[slot]) = (draws, index, RefreshCount);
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
        if (renderer is MeshRenderer occluder) occluders.Remove(occluder);
    }

    public static void Remove(int slot)
    {
        (renderers[slot], staticInstances[slot]) = (null, null);
        SetLayers(slot, 0, 0);
        free.Push(slot);
    }

    /// <summary>Sets the layers, as bits, in which a static instance is drawn and casts shadows; 0 for none.</summary>
    public static void SetLayers(int slot, uint drawn, uint shadow) => (drawnLayers[slot], shadowLayers[slot], presentLayers[slot]) = (drawn, shadow, 0);

    /// <summary>Marks a renderer as changed, after its mesh, materials or bounds were replaced.</summary>
    public static void MarkChanged(Renderer renderer)
    {
        if (renderer.Slot >= 0) versions[renderer.Slot] = 0;
    }

    // ---- Each frame ------------------------------------------------------------------------------------------

    /// <summary>Copies the changed transforms and settings of all renderers, and assigns slots to the draws of this frame.</summary>
    public static void Refresh()
    {
        RefreshCount++;
        int frameDraws = FrameDraws.Matrices.Count;
        FirstFrameDraw = used;
        Count = used + frameDraws;
        EnsureCapacity(Count);
        // Culling tests whole SIMD vectors, so entries of earlier frames behind the last one have to be cleared.
        foreach (uint[] layers in (ReadOnlySpan<uint[]>)[drawnLayers, shadowLayers, presentLayers]) layers.AsSpan(Count, Vector<uint>.Count).Clear();
        Workers.Run(refresh, used, used > FewSlots ? SlotsPerRange : FewSlots);
        for (int i = 0; i < frameDraws; i++) PlaceFrameDraw(used + i, i);
    }

    /// <summary>Builds the meshes of visible renderers that need a new one for each camera, such as particles.</summary>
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

    /// <summary>Collects the slots whose bounding box touches a frustum and whose layer is requested, and returns their number.</summary>
    /// <param name="layersOfSlots">For each slot its layer as a bit, such as <see cref="DrawnLayers"/>.</param>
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

    /// <summary>Returns the lowest world height of all drawn objects in some layers, also those out of view; 0 without any.</summary>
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

    /// <summary>Updates the bounding boxes, layers and object records of a range of slots.</summary>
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
        EnsureCapacity(used);
        Debug.Assert(!renderers[slot] && staticInstances[slot] is null, "A free slot has no renderer and no static instances.");
        SetLayers(slot, 0, 0);
        return slot;
    }

    private static void EnsureCapacity(int count)
    {
        count += Vector<float>.Count;
        if (count <= renderers.Length) return;
        int room = Math.Max(1024, (int)BitOperations.RoundUpToPowerOf2((uint)count));
        Array.Resize(ref renderers, room);
        Array.Resize(ref transforms, room);
        Array.Resize(ref records, room);
        Array.Resize(ref versions, room);
        Array.Resize(ref staticInstances, room);
        Array.Resize(ref instanceIndices, room);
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
