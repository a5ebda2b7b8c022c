namespace Recipes.People.Movement;

/// <summary>The relaxed standing pose, on which other animations are based. One leg carries a little more of the weight.</summary>
internal static class Stand
{
    public static BodyPose AtEase { get; } = new()
    {
        Hips = new(0.025f, -0.018f, -0.01f),
        Pelvis = new(1, -4, 3),
        Waist = new(1, 2, -2),
        Chest = new(-1, 2, -2),
        Neck = new(2, 0, 0),
        Head = new(-3, 0, 0.5f),
        LeftArm = new(2, 9, 16, 12, new(4, 0, 0)),
        RightArm = new(-1, 8, 13, 10, new(3, 0, 0)),
        LeftFoot = new(new(-0.125f, 0, 0.045f), Yaw: 16, Knee: 12),
        RightFoot = new(new(0.095f, 0, -0.03f), Yaw: 9, Knee: 6),
    };

    /// <summary>Returns a pose with breathing added: the chest rises and opens, shoulders and head move with it.</summary>
    /// <param name="breath">0 with empty lungs, 1 with full ones.</param>
    public static BodyPose Breathe(BodyPose pose, float breath) => pose with
    {
        Hips = pose.Hips + new Vector3(0, 0.002f * breath, 0),
        Waist = pose.Waist + new Vector3(0.8f * breath, 0, 0),
        Chest = pose.Chest + new Vector3(-2.4f * breath, 0, 0),
        Neck = pose.Neck + new Vector3(0.9f * breath, 0, 0),
        Head = pose.Head + new Vector3(0.5f * breath, 0, 0),
        LeftArm = pose.LeftArm with { Spread = pose.LeftArm.Spread + (1.6f * breath), Swing = pose.LeftArm.Swing + (1.2f * breath) },
        RightArm = pose.RightArm with { Spread = pose.RightArm.Spread + (1.6f * breath), Swing = pose.RightArm.Swing + (1.2f * breath) },
    };
}
