using Engine.Graphics;
using Engine.Rendering;

namespace KX.Utility;

/// <summary>Replaces the current light maps by those that are stored here, when the scene is loaded.</summary>
public sealed class LightmapLoader : Behaviour
{
    public LightmapElement[] lightmapElements = [];

    /// <summary>Stores the current light maps of the scene in this component.</summary>
    public void Save() =>
        lightmapElements = Array.ConvertAll(LightMap.All, static map => new LightmapElement { near = map.Direction, far = map.Color });

    protected override void OnAdded() =>
        LightMap.All = Array.ConvertAll(lightmapElements, static element => new LightMap { Color = element.far, Direction = element.near });
}

/// <summary>A light map as a pair of textures.</summary>
[Record]
public sealed class LightmapElement
{
    /// <summary>A texture with the directions of the baked light.</summary>
    public Texture2D? near;

    /// <summary>The colour of the baked light.</summary>
    public Texture2D? far;
}
