using Engine.Graphics;

namespace KX;

/// <summary>A movement of a figure without bones: where each corner of its mesh is at each moment.</summary>
public sealed class MAnimationData : DataAsset
{
    /// <summary>So many frames of the movement that it was baked from stand behind each that is kept.</summary>
    private const int frameSkip = 3;

    /// <summary>Corners in each frame.</summary>
    public ushort length;

    /// <summary>The places of all corners, frame by frame.</summary>
    public Vector3[] vs = [];

    public int frameCount;

    /// <summary>Where the objects are that go with the figure, frame by frame.</summary>
    public Matrix4x4[] motion = [];

    /// <summary>The paths of those objects.</summary>
    public string[] exposed = [];

    public ReadOnlySpan<Vector3> GetP(int frame) => vs.AsSpan(frame * length, length);

    /// <param name="frame">One of the frames that it was baked from.</param>
    public ReadOnlySpan<Vector3> GetNearestFrame(int frame)
    {
        int kept = (int)MathF.Round((float)frame / frameSkip);
        return GetP((uint)kept < (uint)frameCount ? kept : 0);
    }

    public ReadOnlySpan<Matrix4x4> GetM(int frame) => motion.AsSpan(frame * exposed.Length, exposed.Length);
}

/// <summary>What a figure without bones can do.</summary>
public sealed class MAnimatorData : Behaviour
{
    public MAnimationData? default_animation;
    public MAnimationData?[] animations = [];
    public Mesh? baseMesh;
}
