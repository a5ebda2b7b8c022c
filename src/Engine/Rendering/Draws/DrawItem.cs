using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>A submesh to be drawn, with its material.</summary>
internal struct DrawItem
{
    public Material? Material;
    public Mesh Mesh;

    /// <summary>The skinned or otherwise changed vertices that replace those of the mesh; null for none.</summary>
    public PosedMesh? Pose;
    public DynamicQuads? Shape;
    public MaterialBlock? Block;
    public int Slot;

    /// <summary>The index of the first instance's values in the arrays of <see cref="Block"/>.</summary>
    public int Instance;

    /// <summary>The number of instances that share the item's matrix. Each has its own values in the arrays of <see cref="Block"/>.</summary>
    public int Count;

    /// <summary>The sorting layer in the upper 16 bits, the sorting order in the lower ones.</summary>
    public int Order;
    public float Distance;
    public ushort SubMesh;

    public ushort MaterialSlot;
    public ushort Queue;
    public byte Layer;

    /// <summary>The index of the object's light map plus 1; 0 for none.</summary>
    public byte LightMap;
    public bool IsMirrored;

    /// <summary>Whether the drawn object hides the one that the camera follows, so that its shader may cut an opening.</summary>
    public bool HidesTarget;

    /// <summary>The level of detail, by the object's size on the screen.</summary>
    public MeshDetail Detail;
}
