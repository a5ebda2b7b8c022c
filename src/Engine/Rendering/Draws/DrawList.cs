using System.Diagnostics;
using System.Runtime.InteropServices;
using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Draws items with as few draw calls as their order allows: equal meshes with equal materials are batched as instances.</summary>
internal sealed class DrawList
{
    /// <summary>A batch: items with the same mesh and material, or dynamic quads with the same material.</summary>
    private struct Group
    {
        public Material Material;
        public Mesh Mesh;
        public PosedMesh? Pose;
        public DynamicQuads? Shape;
        public MaterialBlock? Block;

        /// <summary>The slot of the group's first item in the <see cref="RenderWorld"/>.</summary>
        public int Slot;
        /// <summary>Whether the group's first item has a material block. If so, the quads of other items are never merged with it.</summary>
        public bool HasOwnValues;
        public int Order;
        public ushort SubMesh;
        public ushort Queue;
        public bool IsMirrored;
        public MeshDetail Detail;
        public ShaderFeatures Needed;
        public byte LightMap;

        /// <summary>The smallest distance to the far side of an item in the group, for sorting.</summary>
        public float Distance;

        /// <summary>The largest radius of an item, as a fraction of its distance.</summary>
        public float Size;
        /// <summary>The index of the next object record to be written; when all are written, the end of the group's range.</summary>
        public int NextRecord;
        public int Count;

        /// <summary>The write position among the indices of dynamic quads; when all are written, the end of the group's range.</summary>
        public int NextIndex;
        /// <summary>The number of indices of the group's dynamic quads.</summary>
        public int IndexCount;

        /// <summary>The index of the next group in the same hash bucket, plus 1; 0 for none.</summary>
        public int Next;
    }

    /// <summary>Items with a radius below this fraction of their distance are small. Groups of only small items hide little: they are drawn last,
    /// sorted by material to save state changes.</summary>
    private const float SmallSize = 0.03f;

    private Group[] groups = new Group[64];
    private int groupCount;

    /// <summary>The hash table of groups: the index of the last group in each bucket, plus 1; 0 for none.</summary>
    private int[] table = new int[1024];
    private int[] chosen = [];
    private int[] groupOf = [];
    private int chosenCount;
    private bool withLights;
    private ulong[] keys = [];
    private int[] order = [];

    public void Draw(ReadOnlySpan<DrawItem> items, in DrawSettings settings)
    {
        withLights = settings.WithLights;
        Choose(items, settings);
        if (chosenCount == 0) return;
        if (settings.Order == DrawOrder.BackToFront) GroupNeighbours(items);
        else GroupAll(items, settings.Order == DrawOrder.FrontToBack);
        var objects = CollectObjects(items);
        var corners = CollectIndices(items);
        Submit(objects, corners, settings.Tags);
    }

    // ---- Selection -------------------------------------------------------------------------------------------

    private void Choose(ReadOnlySpan<DrawItem> items, in DrawSettings settings)
    {
        if (chosen.Length < items.Length)
        {
            int room = (int)BitOperations.RoundUpToPowerOf2((uint)items.Length);
            chosen = new int[room];
            groupOf = new int[room];
            keys = new ulong[room];
            order = new int[room];
        }

        chosenCount = 0;
        uint layers = settings.Layers.Bits;
        for (int i = 0; i < items.Length; i++)
        {
            ref readonly var item = ref items[i];
            if (!item.Material || item.Queue < settings.FirstQueue || item.Queue > settings.LastQueue || (layers & (1u << item.Layer)) == 0) continue;
            if (settings.Tags.In(item.Material.Shader).Length == 0) continue;
            chosen[chosenCount++] = i;
        }
    }

    // ---- Grouping --------------------------------------------------------------------------------------------

    /// <summary>Groups all equal items, wherever they are in the list, and sorts the groups.</summary>
    /// <param name="nearestFirst">Whether groups with large items come first, from near to far by their far side: the ground is drawn after the
    /// buildings that hide it, though its centre may be nearer. All others are sorted by material.</param>
    private void GroupAll(ReadOnlySpan<DrawItem> items, bool nearestFirst)
    {
        Array.Clear(table);
        groupCount = 0;
        for (int i = 0; i < chosenCount; i++)
        {
            ref readonly var item = ref items[chosen[i]];
            int group = FindGroup(item);
            groupOf[i] = group;
            groups[group].Count += item.Count;
            if (!nearestFirst) continue;
            float reach = RenderWorld.ExtentsOf(item.Slot).Length();
            groups[group].Distance = MathF.Min(groups[group].Distance, item.Distance + reach);
            groups[group].Size = MathF.Max(groups[group].Size, reach / MathF.Max(reach, item.Distance));
        }

        for (int i = 0; i < groupCount; i++)
        {
            ref readonly var group = ref groups[i];
            keys[i] = KeyOf(group.Order, group.Queue, nearestFirst && group.Size >= SmallSize ? CoarseSortKeyOf(group.Distance, group) : SortKeyOf(group));
            order[i] = i;
        }

        keys.AsSpan(0, groupCount).Sort(order.AsSpan(0, groupCount));
        int first = 0;
        for (int i = 0; i < groupCount; i++)
        {
            groups[order[i]].NextRecord = first;
            first += groups[order[i]].Count;
        }
    }

    /// <summary>Sorts the items by sorting order and render queue, then from far to near, and groups equal ones that are adjacent.</summary>
    private void GroupNeighbours(ReadOnlySpan<DrawItem> items)
    {
        for (int i = 0; i < chosenCount; i++)
        {
            ref readonly var item = ref items[chosen[i]];
            keys[i] = KeyOf(item.Order, item.Queue, SortKeyOf(-item.Distance));
        }

        keys.AsSpan(0, chosenCount).Sort(chosen.AsSpan(0, chosenCount));
        OrderEquals(items);
        groupCount = 0;
        int first = 0;
        for (int i = 0; i < chosenCount; i++)
        {
            ref readonly var item = ref items[chosen[i]];
            if (groupCount == 0 || !Fits(item, groups[groupCount - 1])) AddGroup(item, 0, first);
            groupOf[i] = groupCount - 1;
            groups[groupCount - 1].Count += item.Count;
            first += item.Count;
        }

        for (int i = 0; i < groupCount; i++) order[i] = i;
    }

    /// <summary>Sorts items with equal keys by slot and material slot. If their order changed from frame to frame, they would flicker.</summary>
    private void OrderEquals(ReadOnlySpan<DrawItem> items)
    {
        for (int start = 0, end; start < chosenCount; start = end)
        {
            for (end = start + 1; end < chosenCount && keys[end] == keys[start];) end++;
            if (end == start + 1) continue;
            for (int i = start; i < end; i++) keys[i] = RankOf(items[chosen[i]]);
            keys.AsSpan(start, end - start).Sort(chosen.AsSpan(start, end - start));
        }
    }

    private static ulong RankOf(in DrawItem item) => ((ulong)item.Slot << 16) | item.MaterialSlot;

    private int FindGroup(in DrawItem item)
    {
        // Each object with a pose of its own is a separate group.
        uint own = item.Pose is null ? 0 : (uint)item.Slot;
        int place = (int)(((uint)item.Material!.InstanceId * 2654435761u) ^ ((uint)item.Mesh.InstanceId * 40503u) ^ item.SubMesh ^ own) & (table.Length - 1);
        for (int next = table[place]; next > 0; next = groups[next - 1].Next)
            if (Fits(item, groups[next - 1])) return next - 1;
        AddGroup(item, table[place], 0);
        return (table[place] = groupCount) - 1;
    }

    private void AddGroup(in DrawItem item, int next, int first)
    {
        if (groupCount == groups.Length) Array.Resize(ref groups, groupCount * 2);
        groups[groupCount++] = new Group
        {
            Material = item.Material!,
            Mesh = item.Mesh,
            Pose = item.Pose,
            Shape = item.Shape,
            Block = SharedBlock(item),
            Slot = item.Slot,
            HasOwnValues = item.Block is not null,
            Order = item.Order,
            SubMesh = item.SubMesh,
            Queue = item.Queue,
            IsMirrored = item.IsMirrored,
            Detail = item.Detail,
            Needed = NeedsOf(item),
            LightMap = item.LightMap,
            Distance = float.MaxValue,
            NextRecord = first,
            Next = next,
        };
    }

    private bool Fits(in DrawItem item, in Group group) =>
        ReferenceEquals(item.Material, group.Material) && ReferenceEquals(item.Mesh, group.Mesh) && item.SubMesh == group.SubMesh
        && item.IsMirrored == group.IsMirrored && item.Detail == group.Detail && NeedsOf(item) == group.Needed && item.LightMap == group.LightMap && item.Order == group.Order && ReferenceEquals(item.Pose, group.Pose)
        && ReferenceEquals(SharedBlock(item), group.Block) && (item.Shape is null || FitsShape(item, group));

    /// <summary>
    /// Whether an item's dynamic quads can be merged with a group. All are drawn with the object record of the group's first item, so the
    /// records must look the same. Items with a material block are never merged.
    /// </summary>
    private static bool FitsShape(in DrawItem item, in Group group)
    {
        ref readonly var record = ref RenderWorld.RecordOf(item.Slot);
        ref readonly var first = ref RenderWorld.RecordOf(group.Slot);
        return item.Shape!.Buffer == group.Shape!.Buffer && item.Block is null && !group.HasOwnValues
            && record.LooksLike(first) && (record.AdditionalLights == first.AdditionalLights || !item.Material!.Shader.SupportsAdditionalLights);
    }

    /// <summary>
    /// Returns the optional shader features that an item needs: additional lights, and an opening through which the camera sees its target.
    /// Items that ignore lights get the lights feature, too, since that allows larger batches.
    /// </summary>
    private ShaderFeatures NeedsOf(in DrawItem item)
    {
        var shader = item.Material!.Shader;
        var needed = !withLights || !shader.SupportsAdditionalLights || RenderWorld.RecordOf(item.Slot).AdditionalLights != ObjectRecord.NoAdditionalLights ? ShaderFeatures.AdditionalLights : ShaderFeatures.None;
        return item.HidesTarget && shader.HasOpenings ? needed | ShaderFeatures.Opening : needed;
    }

    /// <summary>Returns the material block that a whole batch has to share; null if there is none, or if all its values are per instance.</summary>
    private static MaterialBlock? SharedBlock(in DrawItem item) =>
        item.Block is null || item.Material!.Shader.Layout.AreAllInstanced(item.Block) ? null : item.Block;

    /// <summary>Returns the sort key: sorting layer and order, then the render queue, then the position among equal ones.</summary>
    /// <remarks>Orders are small numbers around 0 within each of the few layers, so 24 bits suffice.</remarks>
    private static ulong KeyOf(int order, int queue, uint place)
    {
        ulong rank = (ulong)(Math.Clamp(order, -(1 << 23), (1 << 23) - 1) + (1 << 23));
        return (rank << 40) | ((ulong)(uint)Math.Clamp(queue, 0, 8191) << 27) | place;
    }

    /// <summary>Returns a sortable integer, lower for smaller distances. Floats are ordered like integers once their sign is corrected.</summary>
    private static uint SortKeyOf(float distance)
    {
        int bits = BitConverter.SingleToInt32Bits(distance);
        return ((uint)(bits ^ ((bits >> 31) & int.MaxValue)) ^ 0x8000_0000) >> 5;
    }

    /// <summary>Returns a sort key by roughly equal distance, then by material: fewer state changes save more time than an exact order.</summary>
    private static uint CoarseSortKeyOf(float distance, in Group group)
    {
        // The exponent and one more bit: two steps for each doubling of the distance.
        const uint step = 0x1_FFFF;
        return (SortKeyOf(distance) & ~step) | (StateKeyOf(group) & step);
    }

    /// <summary>Returns a key that sorts by material, after everything that is sorted by distance.</summary>
    private static uint SortKeyOf(in Group group) => SortKeyOf(float.PositiveInfinity) | (StateKeyOf(group) & 0x3_FFFF);

    /// <summary>Returns a key that is equal for groups with the same GPU state.</summary>
    private static uint StateKeyOf(in Group group) => ((uint)group.Material.InstanceId << 2) | (uint)group.Needed;

    // ---- Drawing ---------------------------------------------------------------------------------------------

    /// <summary>
    /// Copies the per-instance values and the object records to GPU memory. The records of each group are consecutive. Returns the range of
    /// all records.
    /// </summary>
    private BufferSlice CollectObjects(ReadOnlySpan<DrawItem> items)
    {
        int instances = 0, valueBytes = 0;
        for (int i = 0; i < groupCount; i++)
        {
            instances += groups[i].Count;
            valueBytes += groups[i].Material.Shader.Layout.InstanceSize * groups[i].Count;
        }

        Span<byte> values = default;
        if (valueBytes > 0) Drawing.SetInstanceValues(StreamBuffer.Take(valueBytes, out values));

        var slice = StreamBuffer.TakeObjects(instances, out var objects);
        int value = 0;
        for (int i = 0; i < chosenCount; i++)
        {
            ref readonly var item = ref items[chosen[i]];
            ref var group = ref groups[groupOf[i]];
            var layout = group.Material.Shader.Layout;
            Debug.Assert(item.Slot < RenderWorld.Count, "The slot of a draw item is in use.");
            ref readonly var record = ref RenderWorld.RecordOf(item.Slot);
            for (int copy = 0; copy < item.Count; copy++)
                objects[group.NextRecord++] = record with { FirstValue = (uint)(value + (copy * layout.InstanceSize)) / 16 };
            if (layout.InstanceSize == 0) continue;
            int length = layout.InstanceSize * item.Count;
            layout.WriteInstances(group.Material.Values, item.Block, item.Instance, item.Count, values.Slice(value, length));
            value += length;
        }

        return slice;
    }

    /// <summary>Writes the indices of all dynamic quads to the GPU, consecutively for each group. Returns their range, empty without any.</summary>
    private BufferSlice CollectIndices(ReadOnlySpan<DrawItem> items)
    {
        int total = 0;
        for (int i = 0; i < chosenCount; i++)
        {
            if (items[chosen[i]].Shape is not { } shape) continue;
            groups[groupOf[i]].IndexCount += shape.IndexCount;
            total += shape.IndexCount;
        }

        if (total == 0) return default;
        var slice = StreamBuffer.Take(total * sizeof(uint), out Span<byte> memory);
        var corners = MemoryMarshal.Cast<byte, uint>(memory);
        int first = 0;
        for (int i = 0; i < groupCount; i++)
        {
            groups[i].NextIndex = first;
            first += groups[i].IndexCount;
        }

        for (int i = 0; i < chosenCount; i++)
        {
            if (items[chosen[i]].Shape is not { } shape) continue;
            ref var group = ref groups[groupOf[i]];
            shape.WriteIndices(corners[group.NextIndex..]);
            group.NextIndex += shape.IndexCount;
        }

        return slice;
    }

    private void Submit(in BufferSlice objects, in BufferSlice corners, PassTags tags)
    {
        // The group whose GPU state was set last.
        int ready = -1;
        for (int i = 0; i < groupCount; i++)
        {
            ref readonly var group = ref groups[order[i]];
            if (group.Shape is not null && group.IndexCount == 0) continue;
            int[] passes = tags.In(group.Material.Shader);
            bool isReady = ready >= 0 && passes.Length == 1 && HasSameState(group, groups[ready]);
            if (group.LightMap > 0 && !isReady) LightMap.Use(group.LightMap - 1);
            foreach (int pass in passes)
            {
                ready = isReady || Drawing.BindPass(group.Material, pass, group.Block, group.IsMirrored, group.Needed) ? order[i] : -1;
                if (ready >= 0) Draw(group, objects, corners);
                if (ShaderWarmUp.IsRunning && ShaderWarmUp.IsThorough) WarmUpVariants(group, pass, objects, corners);
            }
        }
    }

    private static void Draw(in Group group, in BufferSlice objects, in BufferSlice corners)
    {
        int first = group.NextRecord - group.Count;
        if (group.Shape is { } shape) DynamicQuads.Draw(shape.Buffer, TrianglesOf(group, corners), objects, first);
        else Drawing.Draw(group.Mesh, group.SubMesh, objects, first, group.Count, group.Pose?.Array, group.Detail);
    }

    /// <summary>
    /// Draws a group with all combinations of the optional shader features, since drivers may complete a shader variant only when it is first drawn.
    /// </summary>
    /// <param name="corners">The indices of all dynamic quads.</param>
    private static void WarmUpVariants(in Group group, int pass, in BufferSlice objects, in BufferSlice corners)
    {
        for (var parts = ShaderFeatures.None; parts <= (ShaderFeatures.AdditionalLights | ShaderFeatures.Opening); parts++)
            if (Drawing.BindPass(group.Material, pass, group.Block, group.IsMirrored, parts)) Draw(group, objects, corners);
    }

    /// <summary>Whether two groups differ only in their mesh, as characters do, so that the GPU state can be kept.</summary>
    private static bool HasSameState(in Group group, in Group other) =>
        ReferenceEquals(group.Material, other.Material) && group.Block is null && other.Block is null && group.IsMirrored == other.IsMirrored
        && group.Needed == other.Needed && group.LightMap == other.LightMap && !ShaderWarmUp.IsRunning;

    private static BufferSlice TrianglesOf(in Group group, in BufferSlice corners) =>
        new(corners.Buffer, corners.Offset + ((group.NextIndex - group.IndexCount) * sizeof(uint)), group.IndexCount * sizeof(uint));
}
