namespace Engine.Rendering;

/// <summary>
/// Removes objects that a camera doesn't show: other levels of detail (LOD), objects beyond the view distance of their layer, and
/// single-frame draws for other cameras.
/// </summary>
internal sealed class LodFilter
{
    private int[] hidden = [];
    private int mark;

    /// <summary>Culls objects by level of detail and view distance, and also single-frame draws for other cameras. Returns the new count.</summary>
    public int Apply(in CullingParameters parameters, int[] slots, int count)
    {
        if (hidden.Length < RenderWorld.Capacity) hidden = new int[RenderWorld.Capacity];
        mark++;
        DetailGroup.Hide(parameters, hidden, mark);
        CullByDistance(parameters, slots, count);
        for (int slot = RenderWorld.FirstFrameDraw; slot < RenderWorld.Count; slot++)
            if (RenderWorld.FrameDrawAt(slot, out _).Camera is { } only && !ReferenceEquals(only, parameters.Camera)) hidden[slot] = mark;
        return RemoveHidden(slots, count);
    }

    /// <summary>Removes all but the lowest level of detail of each object from a list of slots and returns the new count.</summary>
    public int KeepLowestDetail(int[] slots, int count)
    {
        if (hidden.Length < RenderWorld.Capacity) hidden = new int[RenderWorld.Capacity];
        mark++;
        DetailGroup.HideFiner(hidden, mark);
        return RemoveHidden(slots, count);
    }

    /// <summary>Removes shadow casters by the same criteria as the last <see cref="Apply"/>; those out of view stay. Returns the new count.</summary>
    public int ApplyToCasters(in CullingParameters parameters, int[] casters, int count)
    {
        // Apply has checked the distance only of objects in view.
        CullByDistance(parameters, casters, count);
        return RemoveHidden(casters, count);
    }

    private int RemoveHidden(int[] slots, int count)
    {
        int kept = 0;
        for (int i = 0; i < count; i++)
            if (hidden[slots[i]] != mark) slots[kept++] = slots[i];
        return kept;
    }

    private void CullByDistance(in CullingParameters parameters, int[] slots, int count)
    {
        float[] distances = parameters.Camera.CullDistances;
        if (Array.TrueForAll(distances, static distance => distance <= 0)) return;
        Matrix4x4.Invert(parameters.View, out var eye);
        for (int i = 0; i < count; i++)
        {
            int layer = BitOperations.TrailingZeroCount(RenderWorld.DrawnLayers[slots[i]]);
            float most = layer < distances.Length ? distances[layer] : 0;
            if (most > 0 && Vector3.Distance(RenderWorld.CenterOf(slots[i]), eye.Translation) - RenderWorld.ExtentsOf(slots[i]).Length() > most) hidden[slots[i]] = mark;
        }
    }
}
