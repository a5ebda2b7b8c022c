using Engine.Graphics;

namespace KX;

/// <summary>What a map knows of its ground, and of the small things that are shown near the camera only.</summary>
public sealed class MapCfgData : DataAsset
{
    public Texture2D? heightMap;
    public List<Material?> materials = [];

    /// <summary>The lowest and the highest ground, at black and white in the height map.</summary>
    public Vector4 heightParams = new(0, 4.1f, 0, 0);

    public List<MapConfig> mapConfig = [];
    public List<MapConfig> terrainMesh = [];

    /// <summary>257 × 257 heights, a metre apart from the origin of the world on, row by row along x.</summary>
    public MapHeightInfo[] terrainHeight = [];
}
