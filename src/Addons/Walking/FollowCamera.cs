using Engine.Input;
using Engine.Physics;

namespace Addons.Walking;

/// <summary>Keeps a camera behind a figure. Dragging with the right button turns it, the wheel brings it nearer.</summary>
public class FollowCamera : Behaviour
{
    private Vector3 focus;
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

    protected override void OnFirstFrame()
    {
        if (!Target) return;
        focus = Target.Position + new Vector3(0, Height, 0);
        yaw = Target.EulerAngles.Y;
        room = Distance;
    }

    protected override void OnLateFrame()
    {
        if (!Target) return;
        if (Mouse.IsHeld(MouseButton.Right)) (yaw, Pitch) = (yaw + (Mouse.Delta.X * 0.25f), Math.Clamp(Pitch - (Mouse.Delta.Y * 0.2f), -20, 70));
        else if (speed.LengthSquared() > 0.5f) yaw += Swing * MathF.Sin((Target.EulerAngles.Y - yaw) * Mathx.DegreesToRadians) * Time.DeltaTime;
        Distance = Math.Clamp(Distance * MathF.Pow(0.9f, Mouse.Wheel.Y), 1.5f, 14);
        focus = Mathx.SmoothDamp(focus, Target.Position + new Vector3(0, Height, 0), ref speed, Lag);

        var view = Mathx.Euler(Pitch, yaw, 0);
        var back = Vector3.Transform(-Vector3.UnitZ, view);
        float free = PhysicsWorld.SphereCast(focus, 0.2f, back, Distance, Obstacles, out var hit) ? hit.Distance : Distance;
        // Walls push it in at once, and it comes out again softly.
        room = free < room ? free : Mathx.Lerp(room, free, 4 * Time.DeltaTime);
        Transform.SetPositionAndRotation(focus + (back * room), view);
    }
}
