using Engine.Graphics;

namespace KX;

/// <summary>The terrain of a map, and its props, which are shown only near the camera.</summary>
public sealed class MapCfgData : DataAsset
{
    public Texture2D? heightMap;
    public List<Material?> materials = [];

    /// <summary>The ground heights that black (x) and white (y) stand for in the height map, in metres.</summary>
    public Vector4 heightParams = new(0, 4.1f, 0, 0);

    public List<MapConfig> mapConfig = [];
    public List<MapConfig> terrainMesh = [];

    /// <summary>257 × 257 heights, 1 metre apart, starting at the origin of the world: the one at (x, z) has the index z * 257 + x.</summary>
    public MapHeightInfo[] terrainHeight = [];
}
