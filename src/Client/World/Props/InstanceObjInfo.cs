using Engine.Graphics;

namespace KX;

/// <summary>The static props of a scene, which are rendered by instancing.</summary>
public sealed class InstanceObjInfo : DataAsset
{
    public List<InstanceObjData> objDatas = [];
}

/// <summary>The instances of one mesh and material. All lists have the same order; those for light maps and wind may be empty.</summary>
[Record]
public sealed class InstanceObjData
{
    public int objCount;
    public Mesh? objMesh;
    public Material? objMaterial;
    public Matrix4x4[] objMatrix = [];

    /// <summary>The scale (x, y) and offset (z, w) of each instance in the light map.</summary>
    public Vector4[] objLightmapUV = [];

    /// <summary>A value for each instance that makes it move differently in the wind.</summary>
    public float[] objWind = [];

    /// <summary>The bounding sphere of each instance: centre and radius.</summary>
    public Vector4[] objWorldBounds = [];
}
