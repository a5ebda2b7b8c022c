using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Shows a mesh that bones bend and blend shapes change.</summary>
/// <remarks>Bones may be given anew at any time, and some may be missing: their vertices follow the renderer's own object.</remarks>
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

    /// <summary>The bones in the order of the mesh's bind poses. The list itself is a copy.</summary>
    [Stored]
    public Transform?[] Bones
    {
        get => (Transform?[])bones.Clone();
        set => bones = (Transform?[])value.Clone();
    }

    /// <summary>The bone whose place the box around the mesh follows; without one, the renderer's own object.</summary>
    [Exposed, Stored] public Transform? RootBone { get; set; }

    /// <summary>The strengths of the blend shapes in percent, as they are stored.</summary>
    [Stored]
    public float[] BlendShapeWeights
    {
        get => shapeWeights;
        set => shapeWeights = value;
    }

    /// <summary>The box around the mesh, seen from the root bone. Follows the mesh at rest until it is set.</summary>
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

    /// <summary>How far a blend shape is on, in percent.</summary>
    [Exposed]
    public float GetBlendShapeWeight(int index) => index >= 0 && index < shapeWeights.Length ? shapeWeights[index] : 0;

    [Exposed]
    public void SetBlendShapeWeight(int index, float percent)
    {
        if (index < 0) return;
        if (index >= shapeWeights.Length) Array.Resize(ref shapeWeights, index + 1);
        shapeWeights[index] = percent;
    }

    /// <summary>Writes the mesh in its present pose, seen from the renderer's object, into another one.</summary>
    public void BakeMesh(Mesh into) => Skinning.Bake(this, into);

    /// <summary>Takes room for the pose now, and not in the frame in which somebody walks into view.</summary>
    internal override void Activate()
    {
        base.Activate();
        Pose?.MakeRoom(mesh!.BoneCount);
    }
}
