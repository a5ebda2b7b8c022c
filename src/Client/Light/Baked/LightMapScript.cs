using Engine.Graphics;
using Engine.Rendering;
using KX;

namespace HolvenScene;

/// <summary>Adds the light maps of a part of a scene when the part is loaded, so that it keeps its baked light in every scene.</summary>
public sealed class LightMapScript : Behaviour
{
    /// <summary>Whether to fill <see cref="J_renderer"/> once, from every <see cref="LightMapInformation"/> on this object or below it.</summary>
    public bool FillData;

    public RendererInfo[] J_renderer = [];

    /// <summary>The light maps of this part of the scene. <see cref="J_renderer"/> refers to them by index.</summary>
    public LightmapInfo[] J_Lightmap = [];

    /// <summary>A renderer with the index of its light map, and its region there.</summary>
    [Record]
    public struct RendererInfo
    {
        public Renderer? renderer;
        public int lightmapIndex;
        public Vector4 lightmapOffsetScale;
    }

    /// <summary>A light map as a pair of textures.</summary>
    [Record]
    public struct LightmapInfo
    {
        /// <summary>The colour of the baked light.</summary>
        public Texture2D? lightmapFar;

        /// <summary>The directional light map: where the baked light comes from.</summary>
        public Texture2D? lightmapNear;
    }

    /// <summary>Assigns the renderers of a part to its light maps.</summary>
    /// <param name="lightmapOffsetIndex">The scene's index of the part's first light map.</param>
    public static void ApplyLights(RendererInfo[] infos, int lightmapOffsetIndex)
    {
        foreach (var info in infos) BakedLight.Assign(info.renderer, lightmapOffsetIndex + info.lightmapIndex, info.lightmapOffsetScale);
    }

    protected override void OnEnable()
    {
        if (FillData) CollectRenderers();
        if (J_renderer.Length > 0) ApplyLights(J_renderer, AddLightMaps());
    }

    private void CollectRenderers()
    {
        List<LightMapInformation> found = [];
        GetComponentsInChildren(found, includeInactive: true);
        J_renderer = [.. found.Select(static information => new RendererInfo
        {
            renderer = information.GetComponent<Renderer>(),
            lightmapIndex = information.LightMapIndexNumber,
            lightmapOffsetScale = information.LightMapOffset,
        })];
        FillData = false;
    }

    /// <summary>
    /// Returns the index of the part's first light map in <see cref="LightMap.All"/>. Adds the light maps, unless a copy of the part already did.
    /// </summary>
    private int AddLightMaps()
    {
        int index = J_Lightmap.Length == 0 ? -1 : Array.FindIndex(LightMap.All, map => ReferenceEquals(map.Color, J_Lightmap[0].lightmapFar));
        if (index >= 0) return index;
        index = LightMap.All.Length;
        LightMap.All = [.. LightMap.All, .. J_Lightmap.Select(static info => new LightMap { Color = info.lightmapFar, Direction = info.lightmapNear })];
        return index;
    }
}
