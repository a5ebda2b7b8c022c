using Engine.Graphics;

namespace DynamicScene;

/// <summary>What the piece of ground that goes with the hero looks like on a map.</summary>
public sealed class TerrainData : DataAsset
{
    public Material? mat;

    /// <summary>How its pictures are scaled and moved.</summary>
    public Vector4[] mainTex_STs = [];
    public HeightMapData? heightMapData;
    public Texture? lightMap;
}
