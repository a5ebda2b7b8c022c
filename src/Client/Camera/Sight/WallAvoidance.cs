using Engine.Physics;
using KX.Const;

namespace KX.Game;

/// <summary>Leads the camera away from a wall that the hero walks along, or that would fill half of the picture.</summary>
internal sealed class WallAvoidance
{
    /// <summary>Metres that it wants between itself and a wall, how many of them it makes up for, and how far it looks for walls.</summary>
    private const float Room = 2.6f, Most = 1.6f, Reach = 5;

    /// <summary>So near to the hero it stays behind him, and from so far it goes all the way.</summary>
    private const float Near = 2.5f, Far = 5;

    /// <summary>How fast it goes there, a second.</summary>
    private const float Speed = 2.5f;

    private static readonly LayerMask walls = LayerMask.Of(LayerDefine.LYAER_STATIC_NOT_PASS_WALL);

    /// <summary>How far it stands to the right.</summary>
    private float aside;

    /// <param name="shot">What is shown in this frame only.</param>
    public void Take(ref CameraShot shot, in CameraFrame frame)
    {
        var right = Vector3.Transform(Vector3.UnitX, shot.Rotation);
        float wanted = 0;
        if (!ViewValues.isLockedView && shot.Distance > Near)
        {
            // The wall may also begin behind him. Between two it goes no farther than to the middle.
            var back = (shot.Place - frame.LookAt) / 2;
            float atRight = RoomTo(right, frame.LookAt, back), atLeft = RoomTo(-right, frame.LookAt, back);
            float away = MathF.Min(Room - MathF.Min(atRight, atLeft), MathF.Abs(atRight - atLeft) / 2);
            wanted = Math.Clamp(away, 0, Most) * MathF.Sign(atRight - atLeft) * Math.Clamp((shot.Distance - Near) / (Far - Near), 0, 1);
        }

        aside = Mathx.Lerp(aside, wanted, MathF.Min(Speed * frame.Seconds, 1));
        shot.Target += right * aside;
    }

    private static float RoomTo(Vector3 way, Vector3 hero, Vector3 back) => MathF.Min(RoomTo(way, hero), RoomTo(way, hero + back));

    private static float RoomTo(Vector3 way, Vector3 from) =>
        PhysicsWorld.Raycast(from, way, Reach, walls, out var hit) ? hit.Distance : Reach;
}
