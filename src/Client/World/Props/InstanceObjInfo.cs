using Engine.Graphics;

namespace KX;

/// <summary>The many small things of a scene that only lie there.</summary>
public sealed class InstanceObjInfo : DataAsset
{
    public List<InstanceObjData> objDatas = [];
}

/// <summary>Those of one mesh and one material. All lists have the same order; those of light maps and wind may be empty.</summary>
[Record]
public sealed class InstanceObjData
{
    public int objCount;
    public Mesh? objMesh;
    public Material? objMaterial;
    public Matrix4x4[] objMatrix = [];

    /// <summary>Scale and offset in the light map.</summary>
    public Vector4[] objLightmapUV = [];

    /// <summary>What sets each apart in the wind.</summary>
    public float[] objWind = [];

    /// <summary>The middle of each, and how far it reaches around that.</summary>
    public Vector4[] objWorldBounds = [];
}
