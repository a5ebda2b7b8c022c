using Engine.Graphics;

namespace KX;

/// <summary>The grass of a map: 256 × 256 cells of one metre, each at the index x * 256 + z.</summary>
[Exposed]
public sealed class MGrassData : DataAsset
{
    public Material? GrassMat;
    public Mesh? GrassMesh;
    public List<GrassConfig> grassList = [];
}
