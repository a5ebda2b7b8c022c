namespace Engine.Physics;

/// <summary>Moves an upright figure by steps: it slides along walls, climbs stairs and slopes, and never ends up inside anything.</summary>
public sealed class CharacterController : Collider
{
    /// <summary>The gap kept to everything, so that the next step starts free.</summary>
    private const float Skin = 0.01f;

    /// <summary>How far a step leads onto a stair at least: nearer to its edge, the round end would slip off.</summary>
    private const float Foothold = 0.16f;

    /// <summary>Enough for the corner of two walls and the floor.</summary>
    private const int MostSlides = 4;

    [Stored] public Vector3 Center { get; set => Reshape(ref field, value); } = new(0, 1, 0);

    [Stored] public float Radius { get; set => Reshape(ref field, value); } = 0.5f;

    /// <summary>From end to end, the round parts included.</summary>
    [Stored] public float Height { get; set => Reshape(ref field, value); } = 2;

    /// <summary>Ground steeper than this, in degrees, is a wall.</summary>
    [Stored] public float SlopeLimit { get; set; } = 60;

    /// <summary>The highest step that is climbed in passing.</summary>
    [Stored] public float StepHeight { get; set; } = 0.3f;

    /// <summary>The last move ended on something to stand on.</summary>
    public bool IsGrounded { get; private set; }

    /// <summary>Moves the object as far along a way as there is room, and gives how far it came.</summary>
    public Vector3 Move(Vector3 displacement)
    {
        PhysicsWorld.TakeOverMoves();
        var start = Transform.Position;
        var offset = Solid.Center - start;
        var at = Solid.Center;

        // With nothing in the way, the figure goes exactly where it is sent.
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

    private protected override Bounds TakePlace()
    {
        Solid = Capsules.Place(Transform, Center, Radius, Height, CapsuleAxis.Y);
        return Solid.Bounds;
    }

    /// <summary>Goes level; where that is blocked, tries the same from a step higher and comes down again.</summary>
    private Vector3 Walk(Vector3 from, Vector3 way)
    {
        var low = Slide(from, way, out bool blocked);
        if (!blocked || StepHeight <= 0) return low;

        float stretch = MathF.Max(1, Foothold / way.Length());
        var lifted = Advance(from, new Vector3(0, StepHeight, 0), out _, out _);
        var over = Slide(lifted, way * stretch, out _);
        var high = Advance(over, new Vector3(0, from.Y - lifted.Y, 0), out var ground, out bool landed);
        bool stands = landed && IsWalkable(ground);
        // Along a wall, the longer way leads farther below as well. That is no step, and must make nobody faster.
        return stands && Progress(high - from, way) > (Progress(low - from, way) * stretch) + Skin ? high : low;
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

    /// <summary>Goes along a way and along whatever stands in it.</summary>
    private Vector3 Slide(Vector3 from, Vector3 way, out bool blocked)
    {
        blocked = false;
        var at = from;
        var left = way;
        var firstWall = Vector3.Zero;
        for (int slide = 0; slide < MostSlides && left.LengthSquared() > 1e-8f; slide++)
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
            if (Vector3.Dot(left, way) <= 0) return at;
            firstWall = normal;
        }

        return at;
    }

    /// <summary>Moves the capsule until it nearly touches something.</summary>
    private Vector3 Advance(Vector3 from, Vector3 way, out Vector3 normal, out bool hit)
    {
        normal = default;
        float length = way.Length();
        hit = false;
        if (length < 1e-6f) return from;

        var direction = way / length;
        var half = Solid.Y;
        var layers = PhysicsWorld.Layers.Of(GameObject.Layer);
        hit = PhysicsWorld.Cast(from - half, half * 2, Solid.Radius, direction, length + Skin, layers, false, out var met, except: this);
        if (!hit) return from + way;

        // The gap is measured straight away from the surface, so that a grazing move isn't cut short.
        normal = met.Normal;
        float nearing = MathF.Max(-Vector3.Dot(direction, normal), 0.05f);
        float room = met.Distance - (Skin / nearing);
        if (room >= length)
        {
            hit = false;
            return from + way;
        }

        return from + (direction * MathF.Max(0, room));
    }

    private bool IsWalkable(Vector3 normal) => normal.Y >= MathF.Cos(SlopeLimit * Mathx.DegreesToRadians);

    private static float Progress(Vector3 moved, Vector3 way) => Vector3.Dot(moved, way) / way.Length();
}
