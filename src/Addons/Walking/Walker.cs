using Engine.Animation;
using Engine.Input;
using Engine.Navigation;
using Engine.Physics;

namespace Addons.Walking;

/// <summary>Walks a figure from stop to stop over the navigation mesh, or wherever the player's keys say.</summary>
/// <remarks>The agent only plans. The body goes by its controller: over kerbs and along walls, and never over an edge that it would not step down from.</remarks>
[Exposed]
public class Walker : Behaviour
{
    private const float Gravity = 15;

    /// <summary>An edge deeper than this is not for walking.</summary>
    private const float Edge = 0.9f;

    private static readonly int moving = Animator.HashOf("moving"), speed = Animator.HashOf("speed"), turning = Animator.HashOf("turning");

    private CharacterController body = null!;
    private NavigationAgent? agent;
    private Animator? animator;
    private Vector3 velocity;
    private float fall;
    private float restUntil;
    private int next;
    private bool hasGround;

    /// <summary>Where it goes, one after the other and round again.</summary>
    [Stored] public List<Transform> Stops { get; set; } = [];

    /// <summary>Seconds that it stays at each, from the least to the most.</summary>
    [Stored] public Vector2 Rest { get; set; } = new(3, 8);

    /// <summary>How fast it goes from stop to stop.</summary>
    [Stored] public float Pace { get; set; } = 1.5f;

    /// <summary>How fast the keys make it run; with Shift it walks.</summary>
    [Stored] public float RunPace { get; set; } = 5;

    [Exposed, Stored] public bool HearsKeys { get; set; }

    /// <summary>How fast it changes its speed, in units a second per second.</summary>
    [Stored] public float Vigour { get; set; } = 9;

    /// <summary>How fast it really goes, without climbing and falling.</summary>
    public Vector3 Velocity => velocity;

    protected override void OnFirstFrame()
    {
        body = GameObject.GetOrAddComponent<CharacterController>();
        agent = GetComponent<NavigationAgent>();
        animator = GetComponentInChildren<Animator>();
        if (agent) (agent.MovesObject, agent.TurnsObject, agent.Speed) = (false, false, Pace);
    }

    protected override void OnFrame()
    {
        if (Time.DeltaTime <= 0 || !HasGround()) return;
        var wish = HearsKeys ? ReadKeys() : Vector3.Zero;
        if (wish != Vector3.Zero) agent.OrNull()?.ClearPath();
        else wish = FollowStops();
        // It slows down early enough, and in no case takes the last step.
        float braking = velocity.LengthSquared() / (2 * Vigour);
        if (IsEdgeAhead(wish, braking) || IsEdgeAhead(velocity, braking)) wish = Vector3.Zero;
        Go(IsEdgeAhead(velocity, 0) ? Vector3.Zero : Mathx.MoveTowards(velocity, wish, Vigour * Time.DeltaTime));
        float turn = Face(wish);
        if (animator) Show(turn);
    }

    /// <summary>The land may come later than who stands on it: until then he waits where he is.</summary>
    private bool HasGround() =>
        hasGround |= PhysicsWorld.Raycast(Transform.Position + Vector3.UnitY, -Vector3.UnitY, 20, PhysicsWorld.Layers.Of(GameObject.Layer), out _);

    private Vector3 ReadKeys()
    {
        var way = new Vector3(Keyboard.Horizontal, 0, Keyboard.Vertical);
        if (way == Vector3.Zero) return way;
        if (Engine.Rendering.Camera.Main.OrNull() is { } camera) way = Vector3.Transform(way, Mathx.Euler(0, camera.Transform.EulerAngles.Y, 0));
        return Vector3.Normalize(way) * ((Keyboard.Modifiers & KeyModifiers.Shift) != 0 ? Pace : RunPace);
    }

    private Vector3 FollowStops()
    {
        if (Stops.Count == 0 || !agent || Time.GameTime < restUntil) return Vector3.Zero;
        if (!agent.HasPath)
        {
            if (Stops[next]) agent.SetDestination(Stops[next].Position);
        }
        else if (agent.RemainingDistance < 0.3f)
        {
            agent.ClearPath();
            next = (next + 1) % Stops.Count;
            restUntil = (float)Time.GameTime + SharedRandom.Range(Rest.X, Rest.Y);
        }

        return agent.Velocity with { Y = 0 };
    }

    private bool IsEdgeAhead(Vector3 way, float distance)
    {
        if (way == Vector3.Zero || !body.IsGrounded) return false;
        // Farther ahead, stairs and slopes may have led that much up or down.
        float above = body.StepHeight + 0.1f + distance;
        var ahead = Transform.Position + (Vector3.Normalize(way) * (body.Radius + 0.15f + distance)) + new Vector3(0, above, 0);
        return !PhysicsWorld.Raycast(ahead, -Vector3.UnitY, above + Edge + distance, PhysicsWorld.Layers.Of(GameObject.Layer), out _);
    }

    private void Go(Vector3 wanted)
    {
        fall = body.IsGrounded ? 1 : fall + (Gravity * Time.DeltaTime);
        var moved = body.Move((wanted - new Vector3(0, fall, 0)) * Time.DeltaTime) / Time.DeltaTime;
        // What a wall has taken away is gone.
        velocity = (moved with { Y = 0 }).Length() < wanted.Length() * 0.7f ? moved with { Y = 0 } : wanted;
    }

    /// <summary>Turns towards the way, and answers how fast in degrees a second.</summary>
    private float Face(Vector3 wish)
    {
        if (wish.LengthSquared() < 0.01f) return 0;
        var before = Transform.Rotation;
        float left = Mathx.Angle(before, Mathx.LookRotation(wish));
        Transform.Rotation = Mathx.RotateTowards(before, Mathx.LookRotation(wish), MathF.Min(left * 9, 540) * Time.DeltaTime);
        return Mathx.Angle(before, Transform.Rotation) / Time.DeltaTime;
    }

    private void Show(float turn)
    {
        float pace = velocity.Length();
        animator!.SetBool(moving, pace > 0.25f);
        animator.SetBool(turning, pace <= 0.25f && turn > 40);
        animator.SetFloat(speed, pace);
    }
}
