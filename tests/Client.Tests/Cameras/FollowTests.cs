/*
 * Checks the camera steps Follow, DragRotation, Zoom and ViewTransition in isolation. Input
 * changes the goal in aim, and a Take call then moves the shot, passed by ref, one frame closer to
 * it. The curves in view set the pace; constant ones make the expected numbers simple to derive.
 * The stored cameraMode preference outlives a test, so the constructor sets it to 0 and Dispose to
 * 1.
 */
using KX.Game;
using KX.Utility;

namespace Client.Tests.Cameras;

/// <summary>Single steps of the camera, applied to one shot without a scene.</summary>
public sealed class FollowTests : IDisposable
{
    private const float Frame = 1 / 60f;

    private readonly CameraGoal aim = new() { targetDistance = 6, targetFOV = 46 };
    private readonly ViewValues view = new();
    private CameraShot shot = new() { Rotation = Quaternion.Identity, Distance = 6, FieldOfView = 46 };

    public FollowTests()
    {
        // Mode 0 lets drags turn the camera; the drag test switches to 1 to lock it.
        PrefsUtil.SetInt("cameraMode", 0);
        // Acts as 90 degrees per second here: one frame of 1/60 s turns the shot by 1.5 degrees.
        view.Curves.dragCameraAngle2Time = AnimationCurve.Constant(90);
        // Acts as 6 units per second here, or 0.1 per frame.
        view.Curves.scaleCameraDistance2Speed = AnimationCurve.Constant(6);
        view.Curves.scaleSpeed2DecTime = AnimationCurve.Constant(0.1f);
        view.Curves.threeDYCurve = AnimationCurve.Constant(1);
    }

    public void Dispose() => PrefsUtil.SetInt("cameraMode", 1);

    [Fact]
    public void The_camera_follows_the_hero_without_delay_but_turns_gradually_to_its_target_rotation()
    {
        var follow = new Follow(aim, view);
        for (int i = 0; i < 100; i++)
        {
            var hero = new Vector3(i * 0.1f, 1.5f, i * 0.05f);
            follow.Take(ref shot, new CameraFrame(Frame, hero));
            // The hero moves before each step, yet the offset stays exactly 6 behind, so position
            // has no lag.
            AssertNear(new Vector3(0, 0, -6), shot.Place - hero);
        }

        aim.targetRotation = Mathx.Euler(0, 45, 0);
        follow.Take(ref shot, new CameraFrame(Frame, default));
        Assert.Equal(1.5f, Mathx.ToEuler(shot.Rotation).Y, 0.05f);
        // A turn of 45 degrees at 1.5 per frame takes 30 steps; 41 in total leave a margin.
        for (int i = 0; i < 40; i++) follow.Take(ref shot, new CameraFrame(Frame, default));
        AssertNear(Vector3.Transform(new Vector3(0, 0, -6), aim.targetRotation), shot.Place);
    }

    /// <summary>Dragging up turns the camera up, starting from the given pitch.</summary>
    [Theory]
    [InlineData(350, 0, 0, -10, 0)]
    [InlineData(0, 0, -100, 18, 0)]
    [InlineData(0, 0, -1000, 60, 0)]
    [InlineData(350, 0, 1000, -30, 0)]
    [InlineData(0, 20, 0, 0, 10)]
    [InlineData(0, -20, 0, 0, 350)]
    public void A_drag_turns_the_camera_within_its_pitch_limits_unless_the_view_is_locked(float from, float dx, float dy, float pitch, float yaw)
    {
        aim.targetRotation = Mathx.Euler(from, 0, 0);
        new DragRotation(aim, view).Move(dx, dy);
        Assert.Equal(pitch, aim.Pitch, 0.01f);
        Assert.Equal(yaw, aim.Yaw, 0.01f);

        PrefsUtil.SetInt("cameraMode", 1);
        // Unlocked, this drag would lower the pitch by 18, for example from 18 to 0.
        new DragRotation(aim, view).Move(100, 100);
        Assert.Equal(pitch, aim.Pitch, 0.01f);
    }

    [Fact]
    public void Zooming_moves_the_camera_gradually_and_not_below_the_minimum_distance()
    {
        var zoom = new Zoom(aim, view);
        zoom.Request(1);
        zoom.Take(ref shot, new CameraFrame(Frame, default));
        Assert.Equal(7, aim.targetDistance, 0.001f);
        Assert.Equal(6.1f, shot.Distance, 0.001f);
        for (int i = 0; i < 200; i++)
        {
            // Twenty requests would take the goal from 7 far below zero without the limit. The
            // shot needs about 45 steps from 6.1 to 1.6, so 200 are ample.
            if (i < 20) zoom.Request(-1);
            zoom.Take(ref shot, new CameraFrame(Frame, default));
        }

        Assert.Equal(1.6f, shot.Distance);
    }

    [Fact]
    public void A_camera_transition_follows_its_curves_and_ends_at_the_goal()
    {
        var change = new ViewTransition(aim, view);
        // These three parts finish after 0.5 s and the field of view after 1 s, so a mix-up of the
        // curves would show in the halfway values.
        view.Curves.dis2TimeInCVM = view.Curves.pos2TimeInCVM = view.Curves.rotateAngle2TimeInCVM = AnimationCurve.Linear(0, 0, 0.5f, 1);
        view.Curves.fov2TimeInCVM = AnimationCurve.Linear(0, 0, 1, 1);
        aim.Set(new Vector3(30, 90, 0), 10);
        aim.targetFOV = 60;
        change.Start();
        for (int i = 0; i < 15; i++) Assert.True(change.Take(ref shot, new CameraFrame(Frame, new Vector3(4, 0, 0))));
        // After 15 frames, or 0.25 s, distance and position are halfway: 6 to 10 gives 8, and 0 to
        // 4 gives 2. The field of view is a quarter of the way: 46 + 14 / 4 = 49.5.
        AssertNear(new Vector3(8, 2, 49.5f), new Vector3(shot.Distance, shot.Target.X, shot.FieldOfView));
        for (int i = 0; i < 46; i++) change.Take(ref shot, new CameraFrame(Frame, new Vector3(4, 0, 0)));
        // By now 61 frames have passed, more than the longest curve. The hero jumps to the origin
        // in this call, but the finished transition must leave the target at 4.
        Assert.False(change.Take(ref shot, new CameraFrame(Frame, default)));
        AssertNear(new Vector3(10, 4, 60), new Vector3(shot.Distance, shot.Target.X, shot.FieldOfView));
        Assert.Equal(0, Mathx.Angle(aim.targetRotation, shot.Rotation), 0.2f);
    }

    /// <summary>
    /// Also used with three unrelated values packed into one vector, so that a single assertion
    /// covers them.
    /// </summary>
    private static void AssertNear(Vector3 expected, Vector3 actual) => Assert.Equal(0, Vector3.Distance(expected, actual), 0.01f);
}
