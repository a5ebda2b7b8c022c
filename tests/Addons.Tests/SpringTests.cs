/*
 * Hangs a chain of three bones on a body, moves the body and checks how the chain trails, comes to
 * rest, avoids a collider or stands still. The constructor builds the chain, and Swing attaches
 * the spring component with the top bone as its root. The tests then move the body between frames
 * of the static game loop. In the rest pose, the tip is 1 unit above the body's origin.
 */
using Addons.Springs;

namespace Addons.Tests;

public sealed class SpringTests : IDisposable
{
    private readonly Transform body = new GameObject("Body").Transform;
    private readonly Transform top, middle, tip;

    public SpringTests()
    {
        top = Bone("Top", body, new Vector3(0, 2, 0));
        middle = Bone("Middle", top, new Vector3(0, 1.5f, 0));
        tip = Bone("Tip", middle, new Vector3(0, 1, 0));
    }

    public void Dispose()
    {
        // The time scale is static, so the zero set by the pause test would otherwise last into
        // the tests that follow.
        Time.TimeScale = 1;
        Scenes.DestroyAll();
    }

    [Fact]
    public void Spring_bones_trail_behind_a_moving_character_and_then_come_to_rest()
    {
        Swing();
        for (int i = 0; i < 30; i++)
        {
            body.Position += new Vector3(0.05f, 0, 0);
            GameLoop.RunFrame(1 / 60.0);
        }

        Assert.True(tip.Position.X < middle.Position.X - 0.02f && middle.Position.X < top.Position.X - 0.02f);
        Assert.Equal(0.5f, Vector3.Distance(middle.Position, tip.Position), 1e-3f);
        Run(240);
        Assert.True(Vector3.Distance(body.Position + new Vector3(0, 1, 0), tip.Position) < 0.01f);
    }

    [Theory]
    [InlineData(1 / 30.0, 1 / 30.0)]
    [InlineData(1 / 20.0, 1 / 20.0)]
    [InlineData(1 / 60.0, 1 / 12.0)]
    [InlineData(1 / 144.0, 1 / 40.0)]
    public void Spring_bones_hang_still_behind_steady_movement_at_any_frame_rate(double usual, double late)
    {
        const float Speed = 8;
        Swing(0.6f);
        var offsets = new List<float>();
        for (int i = 0; i < 300; i++)
        {
            // Each tenth frame is late, but the body moves by speed times duration, so its speed
            // stays at 8. A frame of 1/12 s shifts it by 0.67 at once, more than the 0.5 between
            // two bones.
            double duration = i % 10 == 9 ? late : usual;
            body.Position += new Vector3(Speed * (float)duration, 0, 0);
            GameLoop.RunFrame(duration);
            // The first 200 frames let the chain settle and are not measured.
            if (i >= 200) offsets.Add(tip.Position.X - body.Position.X);
        }

        Assert.InRange(offsets.Average(), -0.11f, -0.08f);
        Assert.True(offsets.Max() - offsets.Min() < 0.03f, $"from {offsets.Min()} to {offsets.Max()}");
    }

    [Fact]
    public void Spring_bones_avoid_colliders_and_regain_their_pose_when_disabled()
    {
        var limb = new GameObject("Limb").AddComponent<SpringBody>();
        limb.Transform.SetParent(body);
        limb.Transform.Position = new Vector3(0.05f, 1, 0);
        limb.Radius = 0.3f;
        var spring = Swing();
        Run(60);
        // In its pose the tip is 0.05 from the limb's centre, well inside the radius of 0.3, so
        // this distance shows that it was pushed out.
        Assert.True(Vector3.Distance(limb.Transform.Position, tip.Position) > 0.28f);
        spring.Enabled = false;
        // No frame runs in between: disabling alone must restore the pose.
        Assert.True(Vector3.Distance(new Vector3(0, 1, 0), tip.Position) < 1e-4f);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(0.5f)]
    public void Spring_bones_follow_a_teleport_without_swinging(float inertia)
    {
        Swing(inertia);
        Run(5);
        body.Position = new Vector3(100, 0, 0);
        Run(1);
        Assert.True(Vector3.Distance(new Vector3(100, 1, 0), tip.Position) < 0.01f);
    }

    [Fact]
    public void Swinging_spring_bones_stand_still_while_time_is_paused()
    {
        Swing();
        for (int i = 0; i < 10; i++)
        {
            body.Position += new Vector3(0.05f, 0, 0);
            Run(1);
        }

        var swung = tip.Position;
        // Without a clear swing here, the check during the pause would prove nothing.
        Assert.True(swung.X < body.Position.X - 0.02f);
        Time.TimeScale = 0;
        Run(2);
        Assert.True(Vector3.Distance(swung, tip.Position) < 1e-4f);
    }

    private SpringBone Swing(float inertia = 0)
    {
        // The body is inactive meanwhile, so that the spring first becomes active with Root and
        // Inertia set.
        body.GameObject.SetActive(false);
        var spring = body.GameObject.AddComponent<SpringBone>();
        (spring.Root, spring.Inertia) = (top, inertia);
        body.GameObject.SetActive(true);
        return spring;
    }

    private static Transform Bone(string name, Transform parent, Vector3 place)
    {
        var bone = new GameObject(name).Transform;
        // The place is in world space, and the tests rely on SetParent keeping it.
        bone.Position = place;
        bone.SetParent(parent);
        return bone;
    }

    private static void Run(int frames)
    {
        for (; frames > 0; frames--) GameLoop.RunFrame(1 / 60.0);
    }
}
