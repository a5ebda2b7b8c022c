using Engine.Graphics;

namespace KX;

/// <summary>A baked vertex animation: the positions of all vertices of a mesh in each frame.</summary>
public sealed class MAnimationData : DataAsset
{
    /// <summary>The number of source frames for each frame that is kept.</summary>
    private const int frameSkip = 3;

    /// <summary>Vertices in each frame.</summary>
    public ushort length;

    /// <summary>The positions of all vertices, frame by frame.</summary>
    public Vector3[] vs = [];

    public int frameCount;

    /// <summary>The transforms of the objects that move with the model, frame by frame.</summary>
    public Matrix4x4[] motion = [];

    /// <summary>The paths of the objects that move with the model.</summary>
    public string[] exposed = [];

    public ReadOnlySpan<Vector3> GetP(int frame) => vs.AsSpan(frame * length, length);

    /// <param name="frame">The index of a source frame.</param>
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
