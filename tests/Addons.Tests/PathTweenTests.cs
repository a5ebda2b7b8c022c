/*
 * Drives a path tween by hand with Advance, without the game loop, and checks position, reached
 * points and completion. Fly starts it on a path of 3 units along X and 7 along Y that takes 1 s.
 * Run advances it in steps of 0.1 s, so a step covers 1 unit.
 */
using Addons.Tweens;

namespace Addons.Tests;

public sealed class PathTweenTests : IDisposable
{
    private readonly Transform soul = new GameObject("Soul").Transform;
    private readonly List<int> reached = [];
    private bool isOver;

    public void Dispose() => Scenes.DestroyAll();

    [Fact]
    public void Path_tween_passes_all_points_at_constant_speed()
    {
        var tween = Fly(reached.Add);
        Assert.Equal([0], reached);
        Run(tween, 4);
        Assert.Equal(new Vector3(3, 1, 0), soul.Position, (a, b) => Vector3.Distance(a, b) < 1e-4f);
        Assert.Equal([0, 1], reached);
        // With the 4 steps before, this makes 1.1 s, so rounding can't leave the tween short of
        // its end.
        Run(tween, 7);
        Assert.Equal((new Vector3(3, 7, 0), true, false), (soul.Position, isOver, tween.IsRunning));
        Assert.Equal([0, 1, 2], reached);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Stopping_a_path_tween_moves_its_object_to_the_end_only_on_request(bool complete)
    {
        var tween = Fly();
        Run(tween, 1);
        // One step leaves the object on the first leg, where Y is 0, so only a jump to the end
        // gives 7.
        tween.Stop(complete);
        Run(tween, 1);
        Assert.Equal((complete ? 7 : 0, complete), (soul.Position.Y, isOver));
    }

    [Fact]
    public void Restarted_path_tween_allocates_no_memory()
    {
        var tween = Fly();
        // Creating the tween and its callback allocates, so the count begins after Fly.
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 10; i++)
        {
            tween.Start([default, new(3, 0, 0), new(3, 7, 0)], 1);
            Run(tween, 11);
        }

        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());
    }

    private PathTween Fly(Action<int>? told = null)
    {
        var tween = new PathTween(soul) { Reached = told, Completed = () => isOver = true };
        tween.Start([default, new(3, 0, 0), new(3, 7, 0)], 1);
        return tween;
    }

    private static void Run(PathTween tween, int frames)
    {
        for (; frames > 0; frames--) tween.Advance(0.1f);
    }
}
