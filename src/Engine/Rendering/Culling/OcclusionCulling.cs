using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Culls objects that are hidden behind buildings and hills (occlusion culling).</summary>
internal sealed class OcclusionCulling
{
    /// <summary>The minimum radius of an occluder as a fraction of its distance. Smaller ones hide too little to be worth drawing.</summary>
    private const float MinSize = 0.07f;

    private readonly OcclusionMap map = new();
    private bool isDrawn;

    /// <summary>The height in the image, from 0 (bottom) to 1, above which the sky may be visible.</summary>
    public float Skyline { get; private set; }

    /// <summary>Removes the occluded objects from the first <paramref name="count"/> slots of an array and returns the new count.</summary>
    public int Apply(in CullingParameters parameters, in Frustum view, int[] slots, int count)
    {
        Skyline = 0;
        isDrawn = !parameters.IsOrthographic && !RenderWorld.Occluders.IsEmpty;
        if (!isDrawn) return count;
        map.Begin(parameters.View * parameters.Projection, parameters.HidingBegin, parameters.Camera.Far);
        DrawOccluders(parameters, view, areSeen: true);
        Skyline = map.FindSkyline();
        DrawOccluders(parameters, view, areSeen: false);
        int kept = 0;
        for (int i = 0; i < count; i++)
            if (!IsHidden(slots[i], view) || IsNeverCulled(slots[i])) slots[kept++] = slots[i];
        return kept;
    }

    /// <summary>Returns the part of the image (0 to 1) in which a horizontal surface may be visible: all of it without occlusion culling.</summary>
    public Rect FindLevel(int slot) => isDrawn ? map.FindLevel(RenderWorld.CenterOf(slot), RenderWorld.ExtentsOf(slot)) : new Rect(0, 0, 1, 1);

    /// <summary>Whether an object is occluded. A large one is tested by its clusters, since its bounding box often sticks out.</summary>
    private bool IsHidden(int slot, in Frustum view)
    {
        if (map.Hides(RenderWorld.CenterOf(slot), RenderWorld.ExtentsOf(slot))) return true;
        if (RenderWorld.RendererAt(slot) is not MeshRenderer { HidesOthers: false, Mesh: { } mesh } renderer || mesh.Clusters.IsEmpty) return false;
        foreach (var cluster in mesh.Clusters)
        {
            var box = cluster.Transform(renderer.DrawnMatrix);
            if (view.Touches(box.Center, box.Extents.Length()) && !map.Hides(box.Center, box.Extents)) return false;
        }

        return true;
    }

    /// <summary>Draws the occluders within the view into the occlusion map, except for those that look small.</summary>
    /// <param name="areSeen">True for visible occluders, such as the terrain; false for the invisible boxes that represent buildings.</param>
    private void DrawOccluders(in CullingParameters parameters, in Frustum view, bool areSeen)
    {
        Matrix4x4.Invert(parameters.View, out var eye);
        foreach (var occluder in RenderWorld.Occluders)
        {
            int slot = occluder.Slot;
            if (RenderWorld.DrawnLayers[slot] != 0 != areSeen || ((RenderWorld.DrawnLayers[slot] | RenderWorld.ShadowLayers[slot]) & parameters.Layers.Bits) == 0 || occluder.Mesh.OrNull() is not { } mesh) continue;
            var center = RenderWorld.CenterOf(slot);
            float reach = RenderWorld.ExtentsOf(slot).Length();
            if (reach > MinSize * Vector3.Distance(center, eye.Translation) && view.Touches(center, reach)) map.Draw(mesh.Vertices, mesh.Indices, occluder.DrawnMatrix, isOpen: areSeen);
        }
    }

    /// <summary>Whether an object is exempt from occlusion culling: if it is an occluder, or its material ignores depth.</summary>
    private static bool IsNeverCulled(int slot)
    {
        if (RenderWorld.StaticInstancesAt(slot) is { } still) return IsNeverCulled(still.Materials[0]);
        if (slot >= RenderWorld.FirstFrameDraw) return IsNeverCulled(RenderWorld.FrameDrawAt(slot, out _).Material);
        // Occluders may be visible through gaps that are too narrow for the occlusion map.
        if (RenderWorld.RendererAt(slot) is not { } renderer || renderer is MeshRenderer { HidesOthers: true }) return true;
        foreach (var material in renderer.MaterialSlots)
            if (IsNeverCulled(material)) return true;
        return false;
    }

    private static bool IsNeverCulled(Material? material) => material && material!.Shader.IgnoresDepth;
}
