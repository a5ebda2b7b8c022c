using Engine.Physics;
using KX.Const;

namespace KX.Game;

/// <summary>Moves the camera sideways, so that a wall next to the hero doesn't fill half of the screen.</summary>
internal sealed class WallAvoidance
{
    /// <summary>The wanted distance from a wall, the greatest shift, and the range in which walls are searched, in metres.</summary>
    private const float WantedDistance = 2.6f, MaxShift = 1.6f, ProbeRange = 5;

    /// <summary>The greatest shift of the hero from the middle of the image: a fraction of half its width. Matters in narrow windows.</summary>
    private const float MaxShiftInImage = 0.4f;

    /// <summary>
    /// Distances between the camera and the hero, in metres. The sideways shift begins beyond the first, and is complete at the second.
    /// </summary>
    private const float Near = 2.5f, Far = 5;

    /// <summary>How fast the camera moves sideways: the fraction of the remaining distance per second.</summary>
    private const float Speed = 2.5f;

    private static readonly LayerMask walls = LayerMask.Of(LayerDefine.LYAER_STATIC_NOT_PASS_WALL);

    /// <summary>The current shift in metres: positive to the right of the camera.</summary>
    private float aside;

    /// <summary>Shifts the camera and its target sideways, away from the nearer wall.</summary>
    /// <param name="shot">A copy for this frame only.</param>
    /// <param name="aspect">The width of the image, divided by its height.</param>
    public void Take(ref CameraShot shot, in CameraFrame frame, float aspect)
    {
        var right = Vector3.Transform(Vector3.UnitX, shot.Rotation);
        float wanted = 0;
        if (!ViewValues.isLockedView && shot.Distance > Near)
        {
            // The wall may also begin behind the hero. Between two walls, the camera moves at most to the middle.
            var back = (shot.Place - frame.LookAt) / 2;
            float atRight = FreeDistance(right, frame.LookAt, back), atLeft = FreeDistance(-right, frame.LookAt, back);
            float away = MathF.Min(WantedDistance - MathF.Min(atRight, atLeft), MathF.Abs(atRight - atLeft) / 2);
            float halfWidth = shot.Distance * MathF.Tan(shot.FieldOfView / 2 * Mathx.DegreesToRadians) * aspect;
            wanted = Math.Clamp(away, 0, MathF.Min(MaxShift, halfWidth * MaxShiftInImage)) * MathF.Sign(atRight - atLeft) * Math.Clamp((shot.Distance - Near) / (Far - Near), 0, 1);
        }

        aside = Mathx.Lerp(aside, wanted, MathF.Min(Speed * frame.Seconds, 1));
        shot.Target += right * aside;
    }

    private static float FreeDistance(Vector3 way, Vector3 hero, Vector3 back) => MathF.Min(FreeDistance(way, hero), FreeDistance(way, hero + back));

    private static float FreeDistance(Vector3 way, Vector3 from) =>
        PhysicsWorld.Raycast(from, way, ProbeRange, walls, out var hit) ? hit.Distance : ProbeRange;
}
