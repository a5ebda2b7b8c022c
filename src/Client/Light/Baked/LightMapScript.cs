using Engine.Graphics;
using Engine.Rendering;
using KX;

namespace HolvenScene;

/// <summary>Lets a piece of scene keep its baked light in whatever scene it is loaded into.</summary>
public sealed class LightMapScript : Behaviour
{
    /// <summary>The renderers are taken from the <see cref="LightMapInformation"/>s below, not from the list here.</summary>
    public bool FillData;

    public RendererInfo[] J_renderer = [];

    /// <summary>The piece's own light maps, in the order that its renderers know.</summary>
    public LightmapInfo[] J_Lightmap = [];

    /// <summary>Where a renderer lies in the light maps of its piece.</summary>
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
        /// <summary>What colour the light has.</summary>
        public Texture2D? lightmapFar;

        /// <summary>Where it comes from.</summary>
        public Texture2D? lightmapNear;
    }

    /// <summary>Points renderers to light maps that begin at an index.</summary>
    public static void ApplyLights(RendererInfo[] infos, int lightmapOffsetIndex)
    {
        foreach (var info in infos) BakedLight.Put(info.renderer, lightmapOffsetIndex + info.lightmapIndex, info.lightmapOffsetScale);
    }

    protected override void OnEnable()
    {
        if (FillData) Gather();
        if (J_renderer.Length > 0) ApplyLights(J_renderer, PlaceLightMaps());
    }

    private void Gather()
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

    /// <summary>Puts the piece's light maps behind those of the scene, unless a copy of it has done so, and tells where they begin.</summary>
    private int PlaceLightMaps()
    {
        int index = J_Lightmap.Length == 0 ? -1 : Array.FindIndex(LightMap.All, map => ReferenceEquals(map.Color, J_Lightmap[0].lightmapFar));
        if (index >= 0) return index;
        index = LightMap.All.Length;
        LightMap.All = [.. LightMap.All, .. J_Lightmap.Select(static info => new LightMap { Color = info.lightmapFar, Direction = info.lightmapNear })];
        return index;
    }
}
