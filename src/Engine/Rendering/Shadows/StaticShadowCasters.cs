using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Finds the objects that cast the same shadow in every frame, so that it can be cached.</summary>
internal static class StaticShadowCasters
{
    /// <summary>A renderer counts as static after this number of frames without a change.</summary>
    private const int FramesToRest = 20;

    public static bool IsStatic(int slot)
    {
        if (RenderWorld.StaticInstancesAt(slot) is { } draws) return HoldsStill(draws.Materials[0]);
        if (RenderWorld.RefreshCount - RenderWorld.LastChangeOf(slot) < FramesToRest || RenderWorld.RendererAt(slot) is not { Pose: null, DrawnShape: null } renderer) return false;
        var materials = renderer.MaterialSlots;
        for (int i = 0; i < materials.Length; i++)
            if (renderer.BlockOf(i) is not null || !HoldsStill(materials[i])) return false;
        return true;
    }

    /// <summary>Returns a hash of a set of static objects and their appearance, independent of their order.</summary>
    public static ulong HashOf(ReadOnlySpan<int> slots)
    {
        ulong key = 1;
        foreach (int slot in slots)
        {
            int look = HashCode.Combine(slot, RenderWorld.LastChangeOf(slot));
            foreach (var material in MaterialsAt(slot))
                if (material) look = HashCode.Combine(look, material!.InstanceId, material.Version, material.Values.Version);
            key += (uint)look;
        }

        return key;
    }

    private static bool HoldsStill(Material? material)
    {
        if (!material) return true;
        foreach (int pass in RenderContext.ShadowTags.In(material!.Shader))
            if (!material.Shader.Passes[pass].IsCacheable) return false;
        return true;
    }

    private static ReadOnlySpan<Material?> MaterialsAt(int slot) =>
        RenderWorld.StaticInstancesAt(slot) is { } draws ? draws.Materials : RenderWorld.RendererAt(slot)!.MaterialSlots;
}
