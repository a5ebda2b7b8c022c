/*
 * Plays path animations on a scene object and compares its position and heading with values worked
 * out from the way points. Tests set up the component, call Play and advance the static game loop,
 * so each result depends on all frames run so far. Dispose clears the scenes after each test.
 */
using Addons.Tweens;
using Engine.UI.Tweens;

namespace Addons.Tests;

public sealed class PathAnimationTests : IDisposable
{
    private readonly PathAnimation way = new GameObject("Bird").AddComponent<PathAnimation>();

    public void Dispose() => Scenes.DestroyAll();

    [Fact]
    public void An_object_on_a_closed_path_moves_in_a_loop_and_faces_forward()
    {
        (way.wayPoints, way.pathType, way.closePath) = ([new(0, 5, 0), new(0, 5, 4), new(4, 5, 4), new(4, 5, 0)], PathKind.Linear, true);
        (way.speedBased, way.duration, way.loopType) = (true, 4, TweenStyle.Loop);
        // At speed 4 round a square of 16 units, 0.5 s covers 2 units, 1.5 s covers 6, and 4.5 s
        // covers 18: one lap and 2 units.
        way.Play();
        Run(0.5f);
        AssertNear(new(0, 5, 2), way.Transform.Position);
        AssertNear(Vector3.UnitZ, way.Transform.Forward);
        Run(1);
        AssertNear(new(2, 5, 4), way.Transform.Position);
        Run(3);
        AssertNear(new(0, 5, 2), way.Transform.Position);
    }

    [Fact]
    public void Path_animation_can_wait_keep_its_height_and_heading_and_remove_itself_at_the_end()
    {
        way.Transform.Position = new Vector3(0, 1, 0);
        (way.wayPoints, way.pathMode, way.duration, way.delay, way.autoKill) = ([Vector3.Zero, new(8, 9, 0)], PathMode.Ground, 1, 1, true);
        way.lockRotation = PathLock.Y;
        way.Play();
        Run(1);
        AssertNear(new(0, 1, 0), way.Transform.Position);
        // The transform is kept because the component destroys itself before the last checks.
        var bird = way.Transform;
        Run(1.5f);
        AssertNear(new(8, 1, 0), bird.Position);
        AssertNear(Vector3.UnitZ, bird.Forward);
        Assert.True(way.IsDestroyed);
    }

    private static void Run(float seconds)
    {
        // The margin keeps rounding in the summed time from adding a frame: 0.5 s is 10 frames.
        for (float time = 0; time < seconds - 0.001f; time += 0.05f) GameLoop.RunFrame(0.05);
    }

    private static void AssertNear(Vector3 expected, Vector3 actual) => Assert.True(Vector3.Distance(expected, actual) < 0.01f, $"expected {expected}, got {actual}");
}
