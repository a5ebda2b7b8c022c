using Engine.Physics;
using KX.Const;

namespace KX.Game;

/// <summary>
/// Raises the camera above ground that rises behind the hero. Otherwise, <see cref="CameraCollision"/> would move it close to the hero's back.
/// </summary>
internal sealed class SlopePitch
{
    /// <summary>In degrees: the greatest additional pitch, and the steps in which the pitch is raised until the view is free.</summary>
    private const float MaxPitch = 30, Step = 5;

    /// <summary>The rate at which the additional pitch approaches its target, per second.</summary>
    private const float Speed = 3;

    /// <summary>Seconds between two probes of the ground, since they take some time.</summary>
    private const float ProbeInterval = 0.15f;

    /// <summary>The smallest Y of a surface's normal that counts as ground. Steeper surfaces are walls, which the camera doesn't look over.</summary>
    private const float MinGroundNormalY = 0.6f;

    private const float Radius = 0.3f;

    private static readonly LayerMask ground = LayerMask.Of(LayerDefine.LAYER_GROUND);

    private float tilt, wanted, wait;

    /// <summary>Raises the camera above rising ground behind the hero.</summary>
    /// <param name="shot">A copy for this frame only.</param>
    public void Take(ref CameraShot shot, in CameraFrame frame)
    {
        wait -= frame.Seconds;
        if (wait <= 0)
        {
            // In some flight modes, the hero flies where the camera looks.
            wanted = ViewValues.isLockedView || frame.Hero is { isFly: true } ? 0 : FindPitch(shot, frame.LookAt);
            wait = ProbeInterval;
        }

        tilt = Mathx.Lerp(tilt, wanted, MathF.Min(Speed * frame.Seconds, 1));
        if (tilt > 0.05f) shot.Rotation = Tilted(shot, tilt);
    }

    private static float FindPitch(in CameraShot shot, Vector3 hero)
    {
        if (!Meets(shot, hero, 0, out var hit) || hit.Normal.Y < MinGroundNormalY) return 0;
        for (float more = Step; more <= MaxPitch; more += Step)
            if (!Meets(shot, hero, more, out _)) return more;
        return 0;
    }

    private static bool Meets(in CameraShot shot, Vector3 hero, float more, out CastHit hit) =>
        PhysicsWorld.SphereCast(hero, Radius, -Vector3.Transform(Vector3.UnitZ, Tilted(shot, more)), shot.Distance, ground, out hit);

    private static Quaternion Tilted(in CameraShot shot, float more)
    {
        var angles = Mathx.ToEuler(shot.Rotation);
        return Mathx.Euler(MathF.Min(Mathx.DeltaAngle(0, angles.X) + more, 85), angles.Y, 0);
    }
}
