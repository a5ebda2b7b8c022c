using Engine.Rendering;

namespace KX.Utility;

/// <summary>Sets the positions of renderers in the light maps of the scene when they are loaded.</summary>
public sealed class LightmapRenderLoader : Behaviour
{
    public int LightMapIndexNumber;
    public Vector4 LightMapOffset;

    /// <summary>The renderers. The following lists hold their values at the same indexes.</summary>
    public Renderer?[] renders = [];
    public int[] indexes = [];
    public Vector4[] offsets = [];

    /// <summary>Stores the current light map positions of the renderers below. Without any, the component is useless and destroys itself.</summary>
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
        for (int i = 0; i < renders.Length; i++) BakedLight.Assign(renders[i], indexes[i], offsets[i]);
    }
}
