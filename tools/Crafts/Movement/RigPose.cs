namespace Crafts.Movement;

/// <summary>A pose of a rig. Children move with their parents, so set the body first, and limbs that reach for a position last.</summary>
public sealed class RigPose(Rig rig)
{
    private readonly Quaternion[] turns = [.. rig.Bones.Select(static _ => Quaternion.Identity)];
    private readonly Vector3[] moves = new Vector3[rig.Bones.Count];

    /// <summary>The scale of the whole figure.</summary>
    public Vector3 Scale { get; set; } = Vector3.One;

    /// <summary>The rotation of each bone relative to its parent.</summary>
    public ReadOnlySpan<Quaternion> Turns => turns;

    /// <summary>The offset of each joint from its rest position, relative to its parent.</summary>
    public ReadOnlySpan<Vector3> Moves => moves;

    /// <summary>Rotates a bone further about its own axes, in degrees: nodding forward, turning to the right, leaning to the left.</summary>
    public RigPose Turn(string bone, float nod, float yaw = 0, float lean = 0)
    {
        int index = rig.Find(bone);
        turns[index] *= Mathx.Euler(nod, yaw, lean);
        return this;
    }

    /// <summary>Rotates the bones of a chain further. The function returns the angles for each index: nod, yaw and lean in degrees.</summary>
    public RigPose TurnChain(string chain, int links, Func<int, Vector3> degrees)
    {
        for (int i = 0; i < links; i++) Turn(Rig.LinkOf(chain, i), degrees(i).X, degrees(i).Y, degrees(i).Z);
        return this;
    }

    public RigPose Move(string bone, float x, float y, float z)
    {
        moves[rig.Find(bone)] += new Vector3(x, y, z);
        return this;
    }

    /// <summary>Bends a limb of two bones so that the joint at its end reaches a position relative to the figure.</summary>
    /// <param name="towards">The direction in which the middle joint bends.</param>
    /// <param name="hold">The rotation of the last bone relative to the figure, in degrees.</param>
    public RigPose Reach(string upper, string lower, string end, Vector3 target, Vector3 towards, Vector3 hold = default)
    {
        int first = rig.Find(upper), second = rig.Find(lower), last = rig.Find(end);
        var (a, b, c) = (rig.Bones[first].Place, rig.Bones[second].Place, rig.Bones[last].Place);
        var (body, start) = Find(rig.Bones[first].Parent);
        start += Vector3.Transform(a - PlaceOf(rig.Bones[first].Parent) + moves[first], body);
        var joint = Limb.FindJoint(start, target, Vector3.Distance(a, b), Vector3.Distance(b, c), towards);
        var (high, low) = (Limb.Aim(b - a, joint - start, towards), Limb.Aim(c - b, target - joint, towards));
        turns[first] = Quaternion.Normalize(Quaternion.Conjugate(body) * high);
        turns[second] = Quaternion.Normalize(Quaternion.Conjugate(high) * low);
        turns[last] = Quaternion.Normalize(Quaternion.Conjugate(low) * Mathx.Euler(hold));
        return this;
    }

    /// <summary>Returns where a point of a bone is in this pose, relative to the figure. Includes the figure's scale.</summary>
    /// <param name="point">The position of the point in the rest pose.</param>
    public Vector3 Carry(int bone, Vector3 point)
    {
        var (turn, place) = Find(bone);
        return Scale * (place + Vector3.Transform(point - PlaceOf(bone), turn));
    }

    /// <summary>Returns the rotation of a bone and the position of its joint, relative to the figure and without its scale.</summary>
    private (Quaternion Turn, Vector3 Place) Find(int bone)
    {
        if (bone < 0) return (Quaternion.Identity, default);
        var (turn, place) = Find(rig.Bones[bone].Parent);
        return (turn * turns[bone], place + Vector3.Transform(rig.Bones[bone].Place - PlaceOf(rig.Bones[bone].Parent) + moves[bone], turn));
    }

    private Vector3 PlaceOf(int bone) => bone < 0 ? default : rig.Bones[bone].Place;
}
