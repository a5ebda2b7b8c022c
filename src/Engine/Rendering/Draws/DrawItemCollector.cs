using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Splits visible objects into draw items: one per material.</summary>
/// <param name="forShadows">Whether the items are for a shadow map: then they include small static instances, in lower detail.</param>
internal sealed class DrawItemCollector(bool forShadows = false) : IParallelWork
{
    private const int SlotsPerRange = 64;

    /// <summary>Up to this number of visible slots, collecting is faster on one thread than with others, which have to be woken.</summary>
    private const int FewSlots = 512;

    /// <summary>
    /// Objects whose bounding box is smaller than this fraction of the image height, divided by the quality's detail bias, use the far level of
    /// detail. For shadows, larger ones use it too.
    /// </summary>
    private const float FarSize = 0.42f;

    /// <summary>Like <see cref="FarSize"/>, but for the level of detail for tiny objects, if the mesh has one. Shadows have the same limit.</summary>
    private const float TinySize = 0.2f;

    private readonly List<DrawItem> furtherParts = [];

    /// <summary>The skinned meshes to be posed, in no particular order.</summary>
    private (SkinnedMeshRenderer Renderer, MeshDetail Detail)[] skinnedMeshes = [];
    private int skinnedCount;
    private DrawItem[] items = [];
    private int[] slots = [];
    private Vector3 eye;
    private Vector3 forward;
    private bool byDepth;
    private float spread;
    private float leastSize;

    /// <summary>The world position of the object that the camera follows; null for none, and for shadow maps.</summary>
    private Vector3? followed;
    private LayerMask followedLayers;
    private int count;

    public ReadOnlySpan<DrawItem> Items => items.AsSpan(0, count);

    /// <summary>Creates the draw items of visible objects, and computes the poses of skinned meshes.</summary>
    /// <param name="visible">The slots of the objects.</param>
    /// <param name="seen">The parameters of the camera from which distances are measured.</param>
    public void Collect(ReadOnlySpan<int> visible, in CullingParameters seen)
    {
        if (slots.Length < visible.Length) (slots, skinnedMeshes) = (new int[RenderWorld.Capacity], new (SkinnedMeshRenderer, MeshDetail)[RenderWorld.Capacity]);
        visible.CopyTo(slots);
        Matrix4x4.Invert(seen.View, out var world);
        eye = world.Translation;
        forward = -Vector3.Normalize(new Vector3(world.M31, world.M32, world.M33));
        byDepth = seen.IsOrthographic;
        spread = seen.Projection.M22 * Quality.Current.DetailBias;
        leastSize = forShadows || byDepth ? 0 : Quality.Current.MinInstanceSize / seen.Projection.M22;
        (followed, followedLayers) = (forShadows ? null : seen.Followed, seen.FollowedLayers);
        count = visible.Length;
        MakeRoom(count);
        Workers.Run(this, count, count > FewSlots ? SlotsPerRange : FewSlots);

        count += furtherParts.Count;
        MakeRoom(count);
        furtherParts.CopyTo(items, visible.Length);
        furtherParts.Clear();
        if (skinnedCount > 0) Skinning.Pose(skinnedMeshes.AsSpan(0, skinnedCount));
        Array.Clear(skinnedMeshes, 0, skinnedCount);
        skinnedCount = 0;
    }

    public void Run(int start, int end)
    {
        for (int i = start; i < end; i++)
        {
            int slot = slots[i];
            if (RenderWorld.RendererAt(slot) is { } renderer) Collect(renderer, slot, i);
            else if (RenderWorld.StaticInstancesAt(slot) is { } draws) CollectStaticInstance(draws, slot, i);
            else if (slot >= RenderWorld.FirstFrameDraw) CollectFrameDraw(slot, i);
            else items[i].Material = null;
        }
    }

    private void Collect(Renderer renderer, int slot, int place)
    {
        items[place].Material = null;
        var mesh = renderer.DrawnMesh;
        if (!mesh || mesh!.SubMeshes.Count == 0 || RenderWorld.RecordOf(slot).IsPoint) return;
        var materials = renderer.MaterialSlots;
        int parts = mesh.SubMeshes.Count;
        bool first = true;
        var most = MeshDetail.Tiny;
        for (int i = 0; i < materials.Length; i++)
        {
            if ((materials[i].OrNull() ?? renderer.DefaultMaterial) is not { } material) continue;
            var item = new DrawItem
            {
                Material = material,
                Mesh = mesh,
                Pose = renderer.Pose,
                Shape = renderer.DrawnShape,
                Block = renderer.BlockOf(i),
                Slot = slot,
                Count = 1,
                Order = (renderer.SortingLayer << 16) + renderer.SortingOrder,
                Distance = DistanceTo(slot),
                SubMesh = (ushort)Math.Min(i, parts - 1),
                MaterialSlot = (ushort)i,
                Queue = (ushort)material.RenderQueue,
                Layer = (byte)renderer.GameObject.Layer,
                LightMap = (byte)(renderer.LightMapIndex + 1),
                IsMirrored = RenderWorld.RecordOf(slot).IsMirrored,
                HidesTarget = HidesTarget(slot, renderer.GameObject.Layer),
                Detail = DetailOf(mesh.SubMeshes[Math.Min(i, parts - 1)], slot),
            };
            // Most objects have only one item, which needs no lock.
            if (first) items[place] = item;
            else
                lock (furtherParts) furtherParts.Add(item);
            first = false;
            if (item.Detail < most) most = item.Detail;
        }

        if (!first && renderer is SkinnedMeshRenderer { Pose: not null } skinned) skinnedMeshes[Interlocked.Increment(ref skinnedCount) - 1] = (skinned, most);
    }

    private void CollectStaticInstance(StaticInstances draws, int slot, int place)
    {
        items[place].Material = null;
        if (RenderWorld.ExtentsOf(slot).Length() < leastSize * DistanceTo(slot)) return;
        if (!draws.Mesh || draws.Mesh.SubMeshes.Count == 0 || draws.Materials[0].OrNull() is not { } material) return;
        items[place] = new DrawItem
        {
            Material = material,
            Mesh = draws.Mesh,
            Block = draws.Block,
            Slot = slot,
            Instance = RenderWorld.InstanceAt(slot),
            Count = 1,
            Distance = DistanceTo(slot),
            Queue = (ushort)material.RenderQueue,
            Layer = (byte)draws.Layer,
            IsMirrored = RenderWorld.RecordOf(slot).IsMirrored,
            HidesTarget = HidesTarget(slot, draws.Layer),
            Detail = DetailOf(draws.Mesh.SubMeshes[0], slot),
        };
    }

    private void CollectFrameDraw(int slot, int place)
    {
        var draw = RenderWorld.FrameDrawAt(slot, out int instance);
        items[place] = new DrawItem
        {
            Material = draw.Material.OrNull(),
            Mesh = draw.Mesh,
            Block = draw.Block,
            Slot = slot,
            Instance = instance,
            Count = draw.Count,
            Distance = DistanceTo(slot),
            SubMesh = (ushort)Math.Min(draw.SubMesh, draw.Mesh.SubMeshes.Count - 1),
            Queue = (ushort)draw.Material.RenderQueue,
            Layer = (byte)draw.Layer,
            IsMirrored = RenderWorld.RecordOf(slot).IsMirrored,
        };
    }

    private float DistanceTo(int slot)
    {
        var offset = RenderWorld.CenterOf(slot) - eye;
        return byDepth ? Vector3.Dot(offset, forward) : offset.Length();
    }

    /// <summary>Whether an object hides the one that the camera follows: whether the line of sight passes through or near its bounding box.</summary>
    private bool HidesTarget(int slot, int layer)
    {
        const float Around = 1.4f;
        if (followed is not { } goal || followedLayers.Contains(layer)) return false;
        var (center, reach) = (RenderWorld.CenterOf(slot), RenderWorld.ExtentsOf(slot) + new Vector3(Around));
        return new Bounds(center - reach, center + reach).Intersects(new Ray(eye, goal - eye), out float fraction) && fraction <= 1;
    }

    private MeshDetail DetailOf(in SubMesh part, int slot)
    {
        if (part.FarCount == 0) return MeshDetail.All;
        float size = RenderWorld.ExtentsOf(slot).Length() * spread, distance = byDepth ? 1 : DistanceTo(slot);
        return size >= FarSize * distance && !forShadows ? MeshDetail.All : size >= TinySize * distance || part.TinyCount == 0 ? MeshDetail.Far : MeshDetail.Tiny;
    }

    private void MakeRoom(int wanted)
    {
        if (items.Length < wanted) Array.Resize(ref items, Math.Max(256, (int)BitOperations.RoundUpToPowerOf2((uint)wanted)));
    }
}
