/*
 * Builds a clip that plays once from two main poses, raised and sent, both changed copies of
 * Ready.Stance. Build puts them on a KeyPoses timeline, which BodyClip.Record samples through
 * moves.At. Hold shifts the throw and what follows it, the hit event included, while the gathering
 * keeps its 0.3 s.
 */
using Engine.Animation;

namespace Recipes.People.Movement;

/// <summary>The spell animation: gathers light with a raised staff or bare hands, and releases it.</summary>
public sealed class Cast : Recipe<AnimationClip>
{
    /// <summary>Seconds for which the spell's light is held up.</summary>
    public float Hold = 0.35f;

    protected override AnimationClip Build(RecipeContext context)
    {
        var stand = Ready.Stance;
        var raised = stand with
        {
            Hips = new(0, -0.02f, -0.05f),
            Pelvis = new(-4, 18, 0),
            Waist = new(-6, 4, 0),
            Chest = new(-10, 8, 2),
            Neck = new(0, -14, 0),
            Head = new(-8, -14, 0),
            RightArm = new(126, 18, 34, -10, new(-34, 0, 0)),
            LeftArm = new(58, 20, 62, -30, new(-36, 0, 0)),
        };
        // Trunk and head turn against each other, so that the face stays forward: pelvis, waist
        // and chest add up to about 30° to the right in raised and 30° to the left here, and neck
        // and head take back 28°.
        var sent = stand with
        {
            Hips = new(-0.01f, -0.14f, 0.12f),
            Pelvis = new(8, -10, 0),
            Waist = new(6, -6, 0),
            Chest = new(10, -14, -2),
            Neck = new(-8, 14, 0),
            Head = new(-10, 14, 0),
            RightArm = new(86, 4, 6, 0, new(20, 0, 0)),
            LeftArm = new(-24, 34, 44, 10, new(-20, 0, 0)),
            LeftFoot = new(new(-0.13f, 0, 0.34f), Yaw: 2, Knee: 6),
            RightFoot = new(new(0.15f, 0, -0.2f), Heel: 30, Yaw: 22, Knee: 14),
        };
        float throwing = 0.3f + Hold;
        var moves = new KeyPoses { Looseness = 0.8f };
        moves.Add(0, stand);
        moves.Add(0.3f, raised);
        moves.Add(throwing, raised with { Hips = new(0, 0, -0.07f), Chest = new(-13, 10, 2) });
        moves.Add(throwing + 0.14f, sent);
        moves.Add(throwing + 0.4f, sent with { Hips = new(-0.01f, -0.12f, 0.1f) });
        moves.Add(throwing + 0.85f, stand);
        // With the default Hold, throwing is 0.65: the hit falls at 0.75, just before the sent
        // pose at 0.79.
        return BodyClip.Record(throwing + 0.9f, WrapMode.Once, moves.At).Call(ClipEvents.Sound(0.12f, "Fight/Cast")).Call(ClipEvents.Hit(throwing + 0.1f)).ToClip();
    }
}
