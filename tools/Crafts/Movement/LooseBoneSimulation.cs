namespace Crafts.Movement;

/// <summary>Simulates loose bones, which lag behind the movement of a figure, overshoot and come to rest.</summary>
/// <param name="speed">The forward speed of the figure, in metres per second. The air resistance lifts hanging parts.</param>
internal sealed class LooseBoneSimulation(Rig rig, float speed)
{
    private readonly Vector3[] tips = new Vector3[rig.Bones.Count];
    private readonly Vector3[] before = new Vector3[rig.Bones.Count];
    private bool isMoving;

    /// <summary>Advances to the next pose and returns the rotation of each bone relative to its parent.</summary>
    /// <param name="seconds">The time since the previous pose.</param>
    public Quaternion[] Step(RigPose pose, float seconds)
    {
        var (local, turns, places) = (new Quaternion[rig.Bones.Count], new Quaternion[rig.Bones.Count], new Vector3[rig.Bones.Count]);
        for (int i = 0; i < local.Length; i++)
        {
            var bone = rig.Bones[i];
            var (turn, place, joint) = bone.Parent < 0 ? (Quaternion.Identity, Vector3.Zero, Vector3.Zero) : (turns[bone.Parent], places[bone.Parent], rig.Bones[bone.Parent].Place);
            places[i] = place + Vector3.Transform(bone.Place - joint + pose.Moves[i], turn);
            turns[i] = turn * pose.Turns[i];
            if (bone.Looseness > 0) turns[i] = Swing(i, places[i], turns[i], seconds);
            local[i] = Quaternion.Normalize(Quaternion.Conjugate(turn) * turns[i]);
        }

        isMoving = true;
        return local;
    }

    private Quaternion Swing(int index, Vector3 joint, Quaternion turn, float seconds)
    {
        var bone = rig.Bones[index];
        var rest = TipOf(index) - bone.Place;
        var wanted = joint + Vector3.Transform(rest, turn);
        if (!isMoving) (tips[index], before[index]) = (wanted, wanted);

        // Damping and air resistance slow the bone down, and its stiffness pulls it back to the pose.
        var way = (tips[index] - before[index]) * (0.55f + (0.4f * bone.Looseness));
        var air = new Vector3(0, 0.6f, -2.2f) * (speed * bone.Looseness * seconds * seconds * 1.6f);
        before[index] = tips[index];
        var next = Vector3.Lerp(tips[index] + way + air, wanted, 1 - MathF.Pow(bone.Looseness, 0.4f));
        tips[index] = joint + (Mathx.NormalizeOrZero(next - joint) * rest.Length());
        return Mathx.FromToRotation(wanted - joint, tips[index] - joint) * turn;
    }

    /// <summary>
    /// Returns the tip of a bone in the rest pose: the joint of its first child. A bone without children continues in the direction of its
    /// parent, and is as long.
    /// </summary>
    private Vector3 TipOf(int index)
    {
        for (int i = index + 1; i < rig.Bones.Count; i++)
            if (rig.Bones[i].Parent == index) return rig.Bones[i].Place;
        return (rig.Bones[index].Place * 2) - rig.Bones[rig.Bones[index].Parent].Place;
    }
}
