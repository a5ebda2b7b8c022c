using Engine.Graphics;

namespace DynamicScene;

/// <summary>The material, height map and light map for the terrain mesh that follows the hero.</summary>
public sealed class TerrainData : DataAsset
{
    public Material? mat;

    /// <summary>The scale (x, y) and offset (z, w) of each texture of the material.</summary>
    public Vector4[] mainTex_STs = [];
    public HeightMapData? heightMapData;
    public Texture? lightMap;
}
