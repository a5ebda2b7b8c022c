using Engine.Graphics;

namespace KX;

/// <summary>A baked vertex animation: the positions of all vertices of a mesh in each frame.</summary>
public sealed class MAnimationData : DataAsset
{
    /// <summary>The number of frames in the source animation for each baked frame.</summary>
    private const int frameSkip = 3;

    /// <summary>The number of vertices in each frame.</summary>
    public ushort length;

    /// <summary>The positions of all vertices, frame by frame.</summary>
    public Vector3[] vs = [];

    public int frameCount;

    /// <summary>The local transforms of the objects in <see cref="exposed"/>, frame by frame.</summary>
    public Matrix4x4[] motion = [];

    /// <summary>The paths of the child objects that the animation also moves.</summary>
    public string[] exposed = [];

    public ReadOnlySpan<Vector3> GetP(int frame) => vs.AsSpan(frame * length, length);

    /// <summary>Returns the vertices of the baked frame nearest to a frame of the source animation. Beyond the end, it is the first frame.</summary>
    public ReadOnlySpan<Vector3> GetNearestFrame(int frame)
    {
        int kept = (int)MathF.Round((float)frame / frameSkip);
        return GetP((uint)kept < (uint)frameCount ? kept : 0);
    }

    public ReadOnlySpan<Matrix4x4> GetM(int frame) => motion.AsSpan(frame * exposed.Length, exposed.Length);
}

/// <summary>The vertex animations of a model without bones.</summary>
public sealed class MAnimatorData : Behaviour
{
    public MAnimationData? default_animation;
    public MAnimationData?[] animations = [];
    public Mesh? baseMesh;
}
