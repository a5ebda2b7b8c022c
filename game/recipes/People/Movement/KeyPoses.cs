namespace Recipes.People.Movement;

/// <summary>An interpolation between key poses, in which the hips lead and the upper body follows with a delay.</summary>
public sealed class KeyPoses(bool repeats = false) : System.Collections.IEnumerable
{
    /// <summary>The delay of each part of the body in seconds: hips, pelvis, waist, chest, neck, head, arms with their hands, feet.</summary>
    private static readonly float[] lags = [0, 0, 0.03f, 0.05f, 0.07f, 0.08f, 0.05f, 0.1f, 0.05f, 0.1f, 0, 0, 0, 0];

    private readonly List<(float Time, Vector4[] Numbers)> keys = [];
    private KeyframeCurve[] curves = [];

    /// <summary>Factor of the delays with which the parts of the body follow the hips: 0 moves all at once.</summary>
    public float Looseness { get; init; } = 1;

    public void Add(float time, BodyPose pose)
    {
        keys.Add((time, ToNumbers(pose)));
        curves = [.. lags.Select((_, part) => new KeyframeCurve([.. keys.Select(key => (key.Time, key.Numbers[part]))], repeats))];
    }

    public BodyPose At(float time)
    {
        float length = keys[^1].Time;
        return FromNumbers([.. curves.Select((curve, part) => curve.At(Late(time - (lags[part] * Looseness), length)))]);
    }

    public System.Collections.IEnumerator GetEnumerator() => keys.GetEnumerator();

    private float Late(float time, float length) => repeats ? Mathx.Repeat(time, length) : Math.Clamp(time, 0, length);

    private static Vector4[] ToNumbers(BodyPose pose) =>
    [
        pose.Hips.AsVector4(), pose.Pelvis.AsVector4(), pose.Waist.AsVector4(), pose.Chest.AsVector4(), pose.Neck.AsVector4(), pose.Head.AsVector4(),
        ToNumbers(pose.LeftArm), pose.LeftArm.Hand.AsVector4(), ToNumbers(pose.RightArm), pose.RightArm.Hand.AsVector4(),
        new(pose.LeftFoot.Place, pose.LeftFoot.Heel), ToNumbers(pose.LeftFoot), new(pose.RightFoot.Place, pose.RightFoot.Heel), ToNumbers(pose.RightFoot),
    ];

    private static Vector4 ToNumbers(ArmPose arm) => new(arm.Swing, arm.Spread, arm.Elbow, arm.Twist);

    private static Vector4 ToNumbers(FootPose foot) => new(foot.Yaw, foot.Knee, foot.Toes, 0);

    private static BodyPose FromNumbers(Vector4[] numbers) => new()
    {
        Hips = numbers[0].AsVector3(),
        Pelvis = numbers[1].AsVector3(),
        Waist = numbers[2].AsVector3(),
        Chest = numbers[3].AsVector3(),
        Neck = numbers[4].AsVector3(),
        Head = numbers[5].AsVector3(),
        LeftArm = ToArm(numbers[6], numbers[7]),
        RightArm = ToArm(numbers[8], numbers[9]),
        LeftFoot = ToFoot(numbers[10], numbers[11]),
        RightFoot = ToFoot(numbers[12], numbers[13]),
    };

    private static ArmPose ToArm(Vector4 arm, Vector4 hand) => new(arm.X, arm.Y, arm.Z, arm.W, hand.AsVector3());

    private static FootPose ToFoot(Vector4 place, Vector4 turns) => new(place.AsVector3(), place.W, turns.X, turns.Y, turns.Z);
}
