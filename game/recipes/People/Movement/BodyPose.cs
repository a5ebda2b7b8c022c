namespace Recipes.People.Movement;

/// <summary>How an arm is held, in degrees. All zero, it hangs straight down with the thumb forward.</summary>
/// <param name="Swing">Forward.</param>
/// <param name="Spread">Away from the body.</param>
/// <param name="Twist">Turns the inside of the elbow towards the body.</param>
/// <param name="Hand">The hand against the forearm: up and down, in and out, round.</param>
public record struct ArmPose(float Swing, float Spread = 8, float Elbow = 12, float Twist = 0, Vector3 Hand = default);

/// <summary>How a foot stands: what the sole does decides where the ankle is, so a planted foot stays planted.</summary>
/// <param name="Place">Where the middle of the sole would be on the ground, with the height that it is held at.</param>
/// <param name="Heel">How far the heel is raised over the ball, in degrees; negative for toes up on the heel.</param>
/// <param name="Yaw">How far the toes point outwards.</param>
/// <param name="Knee">How far the knee points outwards.</param>
public record struct FootPose(Vector3 Place, float Heel = 0, float Yaw = 6, float Knee = 4, float Toes = 0);

/// <summary>A whole body at one moment, as an animator thinks of it: hips and feet first, the rest follows.</summary>
public sealed record BodyPose
{
    /// <summary>How far the hips are from where they are at rest.</summary>
    public Vector3 Hips;

    // Turns in degrees: nodding forward, turning to the right, leaning to the left.
    public Vector3 Pelvis, Waist, Chest, Neck, Head;

    public ArmPose LeftArm = new(0), RightArm = new(0);
    public FootPose LeftFoot = new(new(-0.1f, 0, 0)), RightFoot = new(new(0.1f, 0, 0));

    private Quaternion[] turns = [];
    private Vector3[] places = [];

    /// <summary>Each bone's turn against its parent.</summary>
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
        int bone = Hang(name);
        turns[bone] = turns[Skeleton.Bones[bone].Parent] * Mathx.Euler(degrees);
    }

    /// <summary>Puts a bone's joint where its parent carries it.</summary>
    private int Hang(string name)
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
        int upper = Hang(Skeleton.Of(left, Skeleton.UpperArm));
        turns[upper] = hold * FromHanging(upper, left, Skeleton.Forearm);
        int lower = Hang(Skeleton.Of(left, Skeleton.Forearm));
        var bent = hold * Mathx.AngleAxis(-pose.Elbow, Vector3.UnitX);
        turns[lower] = bent * FromHanging(lower, left, Skeleton.Hand);
        int hand = Hang(Skeleton.Of(left, Skeleton.Hand));
        turns[hand] = bent * Mathx.Euler(pose.Hand * new Vector3(1, side, side)) * FromHanging(lower, left, Skeleton.Hand);
    }

    /// <summary>Takes a bone of the arm from where it is at rest to hanging straight down.</summary>
    private static Quaternion FromHanging(int bone, bool left, string next) =>
        Mathx.FromToRotation(Skeleton.PlaceOf(Skeleton.Of(left, next)) - Skeleton.Bones[bone].Place, -Vector3.UnitY);

    private void SolveLeg(bool left, FootPose pose)
    {
        float side = left ? -1 : 1;
        int thigh = Hang(Skeleton.Of(left, Skeleton.Thigh)), calf = Skeleton.Find(Skeleton.Of(left, Skeleton.Calf));
        int foot = Skeleton.Find(Skeleton.Of(left, Skeleton.Foot)), toe = Skeleton.Find(Skeleton.Of(left, Skeleton.Toe));

        // The sole rolls over the ball when the heel goes up, and over the heel when the toes do.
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
