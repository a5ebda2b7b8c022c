using Engine.Input;
using Engine.Physics;
using Engine.Rendering;

namespace Addons.Walking;

/// <summary>Keeps a camera behind a figure. Dragging with the right button turns it, the wheel brings it nearer.</summary>
public class FollowCamera : Behaviour
{
    /// <summary>Nearer than this, the camera would look into the target's head.</summary>
    private const float TooNear = 0.9f;

    /// <summary>A target that is suddenly so far away did not walk there, and is followed at once.</summary>
    private const float Leap = 5;

    private readonly List<(Renderer Part, ShadowCasting Before)> hidden = [];
    private Vector3 focus = new(float.PositiveInfinity);
    private Vector3 speed;
    private float yaw;
    private float room;

    [Stored] public Transform? Target { get; set; }

    /// <summary>What it looks at, over the target's feet.</summary>
    [Stored] public float Height { get; set; } = 1.5f;
    [Stored] public float Distance { get; set; } = 5;

    /// <summary>How far it looks down, in degrees.</summary>
    [Stored] public float Pitch { get; set; } = 12;

    /// <summary>Seconds that it lags behind.</summary>
    [Stored] public float Lag { get; set; } = 0.12f;

    /// <summary>How fast it comes round behind a target that walks across the view, in degrees a second.</summary>
    [Stored] public float Swing { get; set; } = 30;

    [Stored] public LayerMask Obstacles { get; set; } = LayerMask.Of(0, 10);

    protected override void OnLateFrame()
    {
        if (!Target) return;
        var aim = Target.Position + new Vector3(0, Height, 0);
        if (Vector3.Distance(focus, aim) > Leap) (focus, speed, yaw, room) = (aim, default, Target.EulerAngles.Y, Distance);
        if (Mouse.IsHeld(MouseButton.Right)) (yaw, Pitch) = (yaw + (Mouse.Delta.X * 0.25f), Math.Clamp(Pitch - (Mouse.Delta.Y * 0.2f), -20, 70));
        else if (speed.LengthSquared() > 0.5f) yaw += Swing * MathF.Sin((Target.EulerAngles.Y - yaw) * Mathx.DegreesToRadians) * Time.DeltaTime;
        Distance = Math.Clamp(Distance * MathF.Pow(0.9f, Mouse.Wheel.Y), 1.5f, 14);
        focus = Mathx.SmoothDamp(focus, aim, ref speed, Lag, Time.DeltaTime);

        var view = Mathx.Euler(Pitch, yaw, 0);
        var back = Vector3.Transform(-Vector3.UnitZ, view);
        float free = PhysicsWorld.SphereCast(focus, 0.2f, back, Distance, Obstacles, out var hit) ? hit.Distance : Distance;
        // Walls push it in at once, and it comes out again softly.
        room = free < room ? free : Mathx.Lerp(room, free, 4 * Time.DeltaTime);
        Transform.SetPositionAndRotation(focus + (back * room), view);
        if (room < TooNear) Hide(Target);
        else Show();
    }

    protected override void OnDisable() => Show();

    /// <summary>Leaves of a target only its shadow.</summary>
    private void Hide(Transform target)
    {
        if (hidden.Count > 0) return;
        var parts = new List<Renderer>();
        target.GetComponentsInChildren(parts);
        foreach (var part in parts)
        {
            hidden.Add((part, part.ShadowCasting));
            part.ShadowCasting = ShadowCasting.ShadowsOnly;
        }
    }

    private void Show()
    {
        foreach (var (part, before) in hidden)
            if (part) part.ShadowCasting = before;
        hidden.Clear();
    }
}
