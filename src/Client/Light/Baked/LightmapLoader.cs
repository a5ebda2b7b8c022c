using Engine.Graphics;
using Engine.Rendering;

namespace KX.Utility;

/// <summary>Brings a scene its light maps.</summary>
public sealed class LightmapLoader : Behaviour
{
    public LightmapElement[] lightmapElements = [];

    /// <summary>Takes down the light maps that the scene has now.</summary>
    public void Save() =>
        lightmapElements = Array.ConvertAll(LightMap.All, static map => new LightmapElement { near = map.Direction, far = map.Color });

    protected override void OnAdded() =>
        LightMap.All = Array.ConvertAll(lightmapElements, static element => new LightMap { Color = element.far, Direction = element.near });
}

/// <summary>A light map as a pair of textures.</summary>
[Record]
public sealed class LightmapElement
{
    /// <summary>Where the light comes from.</summary>
    public Texture2D? near;

    /// <summary>What colour it has.</summary>
    public Texture2D? far;
}
