using Engine.Graphics;

namespace DynamicScene;

/// <summary>The material, height map and light map for the terrain mesh that follows the hero.</summary>
public sealed class TerrainData : DataAsset
{
    public Material? mat;

    /// <summary>Scale and offset of each texture.</summary>
    public Vector4[] mainTex_STs = [];
    public HeightMapData? heightMapData;
    public Texture? lightMap;
}
