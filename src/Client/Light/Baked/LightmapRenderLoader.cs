using Engine.Rendering;

namespace KX.Utility;

/// <summary>Brings renderers their places in the light maps of the scene.</summary>
public sealed class LightmapRenderLoader : Behaviour
{
    public int LightMapIndexNumber;
    public Vector4 LightMapOffset;

    /// <summary>The renderers, and at the same indexes what belongs to them.</summary>
    public Renderer?[] renders = [];
    public int[] indexes = [];
    public Vector4[] offsets = [];

    /// <summary>Takes down where the renderers below are now. Without any, the component has no purpose and goes.</summary>
    public void Save()
    {
        List<Renderer> found = [];
        GetComponentsInChildren(found);
        renders = [.. found];
        indexes = [.. found.Select(static renderer => renderer.LightMapIndex)];
        offsets = [.. found.Select(static renderer => renderer.LightMapPlacement)];
        if (found.Count == 0) DestroyNow(this);
    }

    protected override void OnAdded()
    {
        for (int i = 0; i < renders.Length; i++) BakedLight.Put(renders[i], indexes[i], offsets[i]);
    }
}
