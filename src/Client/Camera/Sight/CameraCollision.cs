using Engine.Physics;
using KX.Const;

namespace KX.Game;

/// <summary>Brings the camera before walls. It comes in at once and goes out softly, so that no post makes it jump.</summary>
internal sealed class CameraCollision(ViewValues view)
{
    private const float cameraRadius = 0.2f;

    /// <summary>What carries swimmers lies below the surface, from where one would see the world upside down.</summary>
    private const float OverWater = 0.7f;

    /// <summary>How fast it goes out again, a second.</summary>
    private const float ReturnSpeed = 5;

    private static readonly LayerMask walls = LayerMask.Of(LayerDefine.LAYER_GROUND), water = LayerMask.Of(LayerDefine.LAYER_WATER);

    /// <summary>How much of its distance it has.</summary>
    private float fraction = 1;

    /// <summary>How near things are seen: right before a wall one would look past its edge.</summary>
    public float Near => fraction < 1 ? 0.15f : CameraEffectView.Near;

    /// <param name="shot">What is shown in this frame only: the camera remembers where it wants to be.</param>
    public void Take(ref CameraShot shot, in CameraFrame frame)
    {
        if (ViewValues.isLockedView)
        {
            fraction = 1;
            return;
        }

        var way = shot.Place - frame.LookAt;
        float length = way.Length();
        if (length < 0.001f) return;
        way /= length;
        float free = Reach(frame.LookAt, way, length);
        if (free < length && free < view.minDistanceMoveCamera)
        {
            // No room behind his back: it looks from before him, as far as there is some there.
            fraction = free / length;
            shot.Stand(frame.LookAt - (way * Reach(frame.LookAt, -way, view.minDistanceMoveCamera)));
            return;
        }

        fraction = MathF.Min(free / length, fraction + ((1 - fraction) * MathF.Min(ReturnSpeed * frame.Seconds, 1)));
        if (fraction > 0.999f) fraction = 1;
        else shot.Stand(frame.LookAt + (way * length * fraction));
    }

    private static float Reach(Vector3 from, Vector3 way, float length) =>
        MathF.Min(Reach(from, way, length, cameraRadius, walls), Reach(from, way, length, OverWater, water));

    private static float Reach(Vector3 from, Vector3 way, float length, float radius, LayerMask layers) =>
        PhysicsWorld.SphereCast(from, radius, way, length, layers, out var hit) ? hit.Distance : length;
}
