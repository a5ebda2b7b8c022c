using Engine.Rendering;

namespace KX.Utility;

/// <summary>Assigns renderers to the light maps of the scene when their object is loaded.</summary>
public sealed class LightmapRenderLoader : Behaviour
{
    // LightMapIndexNumber and LightMapOffset are only stored, without an effect.
    public int LightMapIndexNumber;
    public Vector4 LightMapOffset;

    /// <summary>The renderers. <see cref="indexes"/> holds the light map of each, <see cref="offsets"/> its part of that map.</summary>
    public Renderer?[] renders = [];
    public int[] indexes = [];
    public Vector4[] offsets = [];

    /// <summary>
    /// Stores the current light map positions of the renderers on this object and its active descendants. Without any, the component destroys itself.
    /// </summary>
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
