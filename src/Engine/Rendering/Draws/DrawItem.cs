using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>One part of something visible, with the material it is drawn with.</summary>
internal struct DrawItem
{
    public Material? Material;
    public Mesh Mesh;

    /// <summary>What it shows in the place of the mesh as it is.</summary>
    public PosedMesh? Pose;
    public FrameShape? Shape;
    public MaterialBlock? Block;
    public int Slot;

    /// <summary>Which entry of the lists in the block is its own.</summary>
    public int Instance;

    /// <summary>How many there are of it at the same place; the entries after the first belong to the others.</summary>
    public int Count;

    /// <summary>Sorting layer above, order below.</summary>
    public int Order;
    public float Distance;
    public ushort SubMesh;

    /// <summary>The number of its material slot.</summary>
    public ushort Part;
    public ushort Queue;
    public byte Layer;

    /// <summary>The number of its light map counted from 1; 0 for none.</summary>
    public byte LightMap;
    public bool IsMirrored;

    /// <summary>Whether it stands before what the camera follows.</summary>
    public bool IsInSight;

    /// <summary>What is small in the picture gets by with fewer triangles.</summary>
    public MeshDetail Detail;
}
