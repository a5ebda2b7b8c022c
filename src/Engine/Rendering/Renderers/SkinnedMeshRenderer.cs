using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Draws a mesh that is deformed by bones and blend shapes.</summary>
/// <remarks>Bones may be replaced at any time. Vertices of a missing bone follow the renderer's own object.</remarks>
[Exposed]
public sealed class SkinnedMeshRenderer : Renderer
{
    private Mesh? mesh;
    private Transform?[] bones = [];
    private float[] shapeWeights = [];
    private Bounds? ownBounds;
    private PosedMesh? pose;

    [Exposed, Stored]
    public Mesh? Mesh
    {
        get => mesh;
        set => Change(ref mesh, value);
    }

    /// <summary>The bones in the order of the mesh's bind poses. The array is a copy.</summary>
    [Stored]
    public Transform?[] Bones
    {
        get => (Transform?[])bones.Clone();
        set => bones = (Transform?[])value.Clone();
    }

    /// <summary>The bone that the bounding box follows; null for the renderer's own object.</summary>
    [Exposed, Stored] public Transform? RootBone { get; set; }

    /// <summary>The weights of the blend shapes in percent.</summary>
    [Stored]
    public float[] BlendShapeWeights
    {
        get => shapeWeights;
        set => shapeWeights = value;
    }

    /// <summary>The bounding box relative to the root bone; null for that of the mesh, which fits only a root bone at the mesh's origin.</summary>
    [Stored]
    public Bounds? OwnBounds
    {
        get => ownBounds;
        set => Change(ref ownBounds, value);
    }

    protected internal override Mesh? DrawnMesh => mesh;

    protected internal override Bounds LocalBounds => ownBounds ?? base.LocalBounds;

    protected internal override Matrix4x4 BoundsMatrix => (RootBone ? RootBone! : Transform).WorldMatrix;

    internal override PosedMesh? Pose => mesh && (mesh.BoneWeights.Length > 0 || mesh.BlendShapes.Count > 0) ? pose ??= new PosedMesh() : null;

    internal override int ShapeVersion => base.ShapeVersion + (RootBone ? RootBone!.Version * 31 : 0);

    internal ReadOnlySpan<Transform?> BoneSlots => bones;

    /// <summary>Returns the weight of a blend shape in percent; 0 if none is set.</summary>
    [Exposed]
    public float GetBlendShapeWeight(int index) => index >= 0 && index < shapeWeights.Length ? shapeWeights[index] : 0;

    [Exposed]
    public void SetBlendShapeWeight(int index, float percent)
    {
        if (index < 0) return;
        if (index >= shapeWeights.Length) Array.Resize(ref shapeWeights, index + 1);
        shapeWeights[index] = percent;
    }

    /// <summary>Writes the mesh in its current pose, in the renderer's local space, into another mesh.</summary>
    public void BakeMesh(Mesh into) => Skinning.Bake(this, into);

    /// <summary>Allocates the bone matrices in advance, and not in the frame in which a character comes into view.</summary>
    internal override void Activate()
    {
        base.Activate();
        Pose?.MakeRoom(mesh!.BoneCount);
    }
}
