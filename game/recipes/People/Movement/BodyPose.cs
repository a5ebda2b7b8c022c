namespace Recipes.People.Movement;

/// <summary>The pose of an arm, in degrees. With all values 0 it hangs straight down, with the thumb forward.</summary>
/// <param name="Swing">Forward rotation at the shoulder.</param>
/// <param name="Spread">Rotation away from the body.</param>
/// <param name="Twist">Rotation of the inside of the elbow towards the body.</param>
/// <param name="Hand">
/// Rotation of the hand relative to the forearm: x towards the little finger, y turns the thumb outwards, z away from the body.
/// </param>
public record struct ArmPose(float Swing, float Spread = 8, float Elbow = 12, float Twist = 0, Vector3 Hand = default);

/// <summary>The pose of a foot. The ankle is computed from the sole, so that a planted foot stays planted.</summary>
/// <param name="Place">Position of the centre of the sole; y is the height above the ground.</param>
/// <param name="Heel">How far the heel is raised, in degrees. If negative, the toes are raised instead.</param>
/// <param name="Yaw">Outward rotation of the toes, in degrees.</param>
/// <param name="Knee">Rotation of the knee outwards, in degrees.</param>
/// <param name="Toes">Additional downward rotation of the toes, in degrees.</param>
public record struct FootPose(Vector3 Place, float Heel = 0, float Yaw = 6, float Knee = 4, float Toes = 0);

/// <summary>A pose of a human body: rotations of trunk and arms, positions of hips and feet. Inverse kinematics (IK) compute the legs.</summary>
public sealed record BodyPose
{
    /// <summary>Offset of the hips from their rest position, in metres.</summary>
    public Vector3 Hips;

    // Rotations in degrees: nodding forward, turning to the right, leaning to the left.
    public Vector3 Pelvis, Waist, Chest, Neck, Head;

    public ArmPose LeftArm = new(0), RightArm = new(0);
    public FootPose LeftFoot = new(new(-0.1f, 0, 0)), RightFoot = new(new(0.1f, 0, 0));

    private Quaternion[] turns = [];
    private Vector3[] places = [];

    /// <summary>Returns the rotation of each bone relative to its parent.</summary>
    public Quaternion[] Solve()
    {
        (turns, places) = (new Quaternion[Skeleton.Bones.Count], new Vector3[Skeleton.Bones.Count]);
        Array.Fill(turns, Quaternion.Identity);
        places[0] = Skeleton.Bones[0].Place + Hips;
        Turn(Skeleton.Pelvis, Pelvis);
        Turn(Skeleton.Waist, Waist);
        Turn(Skeleton.Chest, Chest);
        Turn(Skeleton.Neck, Neck);
        Turn(Skeleton.Head, Head);
        foreach (bool left in (ReadOnlySpan<bool>)[true, false])
        {
            SolveArm(left, left ? LeftArm : RightArm);
            SolveLeg(left, left ? LeftFoot : RightFoot);
        }

        var local = new Quaternion[turns.Length];
        for (int i = 0; i < local.Length; i++)
            local[i] = Skeleton.Bones[i].Parent is >= 0 and var parent ? Quaternion.Normalize(Quaternion.Conjugate(turns[parent]) * turns[i]) : turns[i];
        return local;
    }

    private void Turn(string name, Vector3 degrees)
    {
        int bone = PlaceJoint(name);
        turns[bone] = turns[Skeleton.Bones[bone].Parent] * Mathx.Euler(degrees);
    }

    /// <summary>Computes the position of a bone's joint from the pose of its parent, and returns the index of the bone.</summary>
    private int PlaceJoint(string name)
    {
        int bone = Skeleton.Find(name);
        int parent = Skeleton.Bones[bone].Parent;
        places[bone] = places[parent] + Vector3.Transform(Skeleton.Bones[bone].Place - Skeleton.Bones[parent].Place, turns[parent]);
        return bone;
    }

    private void SolveArm(bool left, ArmPose pose)
    {
        float side = left ? -1 : 1;
        var body = turns[Skeleton.Find(Skeleton.Chest)];
        var hold = body * Mathx.AngleAxis(pose.Spread * side, Vector3.UnitZ) * Mathx.AngleAxis(-pose.Swing, Vector3.UnitX) * Mathx.AngleAxis(-pose.Twist * side, Vector3.UnitY);
        int upper = PlaceJoint(Skeleton.Of(left, Skeleton.UpperArm));
        turns[upper] = hold * ToHanging(upper, left, Skeleton.Forearm);
        int lower = PlaceJoint(Skeleton.Of(left, Skeleton.Forearm));
        var bent = hold * Mathx.AngleAxis(-pose.Elbow, Vector3.UnitX);
        turns[lower] = bent * ToHanging(lower, left, Skeleton.Hand);
        int hand = PlaceJoint(Skeleton.Of(left, Skeleton.Hand));
        turns[hand] = bent * Mathx.Euler(pose.Hand * new Vector3(1, side, side)) * ToHanging(lower, left, Skeleton.Hand);
    }

    /// <summary>Returns the rotation that makes an arm bone hang straight down, starting from its rest pose.</summary>
    /// <param name="next">The name of the next bone towards the hand, without its side.</param>
    private static Quaternion ToHanging(int bone, bool left, string next) =>
        Mathx.FromToRotation(Skeleton.PlaceOf(Skeleton.Of(left, next)) - Skeleton.Bones[bone].Place, -Vector3.UnitY);

    private void SolveLeg(bool left, FootPose pose)
    {
        float side = left ? -1 : 1;
        int thigh = PlaceJoint(Skeleton.Of(left, Skeleton.Thigh)), calf = Skeleton.Find(Skeleton.Of(left, Skeleton.Calf));
        int foot = Skeleton.Find(Skeleton.Of(left, Skeleton.Foot)), toe = Skeleton.Find(Skeleton.Of(left, Skeleton.Toe));

        // The sole rotates about the ball when the heel rises, and about the heel when the toes rise.
        var ankle = Skeleton.Bones[foot].Place;
        var ball = new Vector3(Skeleton.Bones[toe].Place.X, 0, Skeleton.Bones[toe].Place.Z);
        var heel = new Vector3(ankle.X, 0, ankle.Z - 0.05f);
        var pivot = pose.Heel >= 0 ? ball : heel;
        var yaw = Mathx.AngleAxis(pose.Yaw * side, Vector3.UnitY);
        turns[foot] = yaw * Mathx.AngleAxis(pose.Heel, Vector3.UnitX);
        var middle = new Vector3(ankle.X, 0, 0);
        var target = pose.Place + Vector3.Transform(pivot - middle, yaw) + Vector3.Transform(ankle - pivot, turns[foot]);

        var forward = Vector3.Transform(Vector3.UnitZ, turns[Skeleton.Find(Skeleton.Pelvis)] * Mathx.AngleAxis(pose.Knee * side, Vector3.UnitY));
        var knee = Limb.FindJoint(places[thigh], target, Length(thigh, calf), Length(calf, foot), forward);
        turns[thigh] = Limb.Aim(Skeleton.Bones[calf].Place - Skeleton.Bones[thigh].Place, knee - places[thigh], forward);
        turns[calf] = Limb.Aim(ankle - Skeleton.Bones[calf].Place, target - knee, forward);
        turns[toe] = yaw * Mathx.AngleAxis((pose.Heel > 0 ? 0 : pose.Heel) + pose.Toes, Vector3.UnitX);
    }

    private static float Length(int from, int to) => Vector3.Distance(Skeleton.Bones[from].Place, Skeleton.Bones[to].Place);
}
