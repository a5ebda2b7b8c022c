using Engine.Physics;
using KX.Const;

namespace KX.Game;

/// <summary>
/// Camera collision: keeps the camera in front of walls. It moves in at once but out slowly, so that thin obstacles don't make it jump.
/// </summary>
internal sealed class CameraCollision(ViewValues view)
{
    private const float cameraRadius = 0.2f;

    /// <summary>
    /// The distance in metres that the camera keeps from the water's collider. The visible surface is above the collider, and the camera must
    /// stay above both.
    /// </summary>
    private const float OverWater = 0.7f;

    /// <summary>How fast the camera moves out again: the fraction of the missing distance per second.</summary>
    private const float ReturnSpeed = 5;

    private static readonly LayerMask walls = LayerMask.Of(LayerDefine.LAYER_GROUND), water = LayerMask.Of(LayerDefine.LAYER_WATER);

    /// <summary>The current distance from the followed position, as a fraction of the distance without walls.</summary>
    private float fraction = 1;

    /// <summary>The distance of the near clipping plane, in metres. Smaller next to a wall, through which the camera would otherwise see.</summary>
    public float Near => fraction < 1 ? 0.15f : CameraEffectView.Near;

    /// <summary>Moves the camera in front of walls and water, unless the player's setting locks the view.</summary>
    /// <param name="shot">A copy for this frame only: the original keeps the position without walls.</param>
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
        float free = FreeDistance(frame.LookAt, way, length);
        if (free < length && free < view.minDistanceMoveCamera)
        {
            // Without space behind the hero, the camera moves in front of the hero, as far as there is space. It doesn't turn to the hero, or
            // movement input, which is relative to the camera, would be reversed.
            fraction = free / length;
            shot.Stand(frame.LookAt - (way * FreeDistance(frame.LookAt, -way, view.minDistanceMoveCamera)));
            return;
        }

        fraction = MathF.Min(free / length, fraction + ((1 - fraction) * MathF.Min(ReturnSpeed * frame.Seconds, 1)));
        if (fraction > 0.999f) fraction = 1;
        else shot.Stand(frame.LookAt + (way * length * fraction));
    }

    private static float FreeDistance(Vector3 from, Vector3 way, float length)
    {
        float free = MathF.Min(FreeDistance(from, way, length, cameraRadius, walls), FreeDistance(from, way, length, OverWater, water));
        // A sphere cast ignores walls that the sphere overlaps at its start, when the hero is closer to them than its radius. A raycast finds them.
        return PhysicsWorld.Raycast(from, way, free + cameraRadius, walls, out var hit) ? MathF.Min(free, MathF.Max(0, hit.Distance - cameraRadius)) : free;
    }

    private static float FreeDistance(Vector3 from, Vector3 way, float length, float radius, LayerMask layers) =>
        PhysicsWorld.SphereCast(from, radius, way, length, layers, out var hit) ? hit.Distance : length;
}
