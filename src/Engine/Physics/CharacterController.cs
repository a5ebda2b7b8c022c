namespace Engine.Physics;

/// <summary>A capsule that code moves with collisions: it slides along walls, and climbs stairs and slopes.</summary>
public sealed class CharacterController : Collider
{
    /// <summary>The gap kept to obstacles, so that the next move starts without an overlap.</summary>
    private const float Skin = 0.01f;

    /// <summary>The minimum horizontal distance of a step up. Shorter ones are lengthened, or the round end would slip off the edge.</summary>
    private const float MinStepDistance = 0.16f;

    /// <summary>Maximum number of slides per move: enough for a corner of two walls and the floor.</summary>
    private const int MaxSlides = 4;

    [Stored] public Vector3 Center { get; set => Reshape(ref field, value); } = new(0, 1, 0);

    [Stored] public float Radius { get; set => Reshape(ref field, value); } = 0.5f;

    /// <summary>The total height, round ends included.</summary>
    [Stored] public float Height { get; set => Reshape(ref field, value); } = 2;

    /// <summary>The steepest ground to stand on, in degrees. Steeper ground acts as a wall.</summary>
    [Stored] public float SlopeLimit { get; set; } = 60;

    /// <summary>The maximum height of a step that is climbed without a jump.</summary>
    [Stored] public float StepHeight { get; set; } = 0.3f;

    /// <summary>Whether the last move pressed the capsule onto walkable ground. Include some gravity in each move, or this is false.</summary>
    public bool IsGrounded { get; private set; }

    /// <summary>Moves the object by a displacement as far as collisions allow, and returns the actual displacement.</summary>
    public Vector3 Move(Vector3 displacement)
    {
        PhysicsWorld.UpdateMovedColliders();
        var start = Transform.Position;
        var offset = Solid.Center - start;
        var at = Solid.Center;

        // Without an obstacle, the object moves by exactly the given displacement.
        IsGrounded = false;
        var free = Advance(at, displacement, out _, out bool blocked);
        if (blocked)
        {
            float height = at.Y + displacement.Y;
            var level = new Vector3(displacement.X, 0, displacement.Z);
            if (level != Vector3.Zero) at = Walk(at, level);
            free = Rise(at, height - at.Y);
        }

        at = free;
        Transform.Position = at - offset;
        return Transform.Position - start;
    }

    private protected override Bounds UpdateShape()
    {
        Solid = Capsules.Place(Transform, Center, Radius, Height, CapsuleAxis.Y);
        return Solid.Bounds;
    }

    /// <summary>Returns the position after a horizontal move. If an obstacle blocks it, tries to step onto that.</summary>
    private Vector3 Walk(Vector3 from, Vector3 displacement)
    {
        var low = Slide(from, displacement, out bool blocked);
        if (!blocked || StepHeight <= 0) return low;

        float stretch = MathF.Max(1, MinStepDistance / displacement.Length());
        var lifted = Advance(from, new Vector3(0, StepHeight, 0), out _, out _);
        var over = Slide(lifted, displacement * stretch, out _);
        var high = Advance(over, new Vector3(0, from.Y - lifted.Y, 0), out var ground, out bool landed);
        bool stands = landed && IsWalkable(ground);
        // Along a wall, the longer displacement leads farther without a step, too. That must not count as a step, or it would add speed.
        return stands && Progress(high - from, displacement) > (Progress(low - from, displacement) * stretch) + Skin ? high : low;
    }

    private Vector3 Rise(Vector3 from, float height)
    {
        var to = Advance(from, new Vector3(0, height, 0), out var normal, out bool hit);
        IsGrounded = hit && height < 0 && IsWalkable(normal);
        if (!hit || height >= 0 || IsGrounded) return to;

        // On a slope too steep to stand on, what is left of the fall goes on down the slope.
        var rest = new Vector3(0, height - (to.Y - from.Y), 0);
        return Advance(to, Mathx.ProjectOnPlane(rest, normal), out _, out _);
    }

    /// <summary>Returns the position after a move that slides along obstacles.</summary>
    /// <param name="blocked">Whether one of the obstacles is too steep to walk on.</param>
    private Vector3 Slide(Vector3 from, Vector3 displacement, out bool blocked)
    {
        blocked = false;
        var at = from;
        var left = displacement;
        var firstWall = Vector3.Zero;
        for (int slide = 0; slide < MaxSlides && left.LengthSquared() > 1e-8f; slide++)
        {
            var to = Advance(at, left, out var normal, out bool hit);
            if (!hit) return to;

            left -= to - at;
            at = to;
            if (IsWalkable(normal))
            {
                left = Mathx.ProjectOnPlane(left, normal);
                continue;
            }

            blocked = true;
            normal = Mathx.NormalizeOrZero(normal with { Y = 0 });
            left = Mathx.ProjectOnPlane(left with { Y = 0 }, normal);
            if (firstWall != Vector3.Zero && Vector3.Dot(left, firstWall) < 0) return at;
            if (Vector3.Dot(left, displacement) <= 0) return at;
            firstWall = normal;
        }

        return at;
    }

    /// <summary>Returns the position after a straight move, which ends just before the first collider.</summary>
    private Vector3 Advance(Vector3 from, Vector3 displacement, out Vector3 normal, out bool hit)
    {
        normal = default;
        float length = displacement.Length();
        hit = false;
        if (length < 1e-6f) return from;

        var direction = displacement / length;
        var half = Solid.Y;
        var layers = PhysicsWorld.Layers.Of(GameObject.Layer);
        hit = PhysicsWorld.Cast(from - half, half * 2, Solid.Radius, direction, length + Skin, layers, false, out var met, except: this);
        if (!hit) return from + displacement;

        // The gap is measured perpendicular to the surface, so that a grazing move isn't cut short.
        normal = met.Normal;
        float nearing = MathF.Max(-Vector3.Dot(direction, normal), 0.05f);
        float room = met.Distance - (Skin / nearing);
        if (room >= length)
        {
            hit = false;
            return from + displacement;
        }

        return from + (direction * MathF.Max(0, room));
    }

    private bool IsWalkable(Vector3 normal) => normal.Y >= MathF.Cos(SlopeLimit * Mathx.DegreesToRadians);

    private static float Progress(Vector3 moved, Vector3 displacement) => Vector3.Dot(moved, displacement) / displacement.Length();
}
