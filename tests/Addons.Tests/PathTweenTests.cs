using Addons.Tweens;

namespace Addons.Tests;

public sealed class PathTweenTests : IDisposable
{
    private readonly Transform soul = new GameObject("Soul").Transform;
    private readonly List<int> reached = [];
    private bool isOver;

    public void Dispose() => Scenes.DestroyAll();

    [Fact]
    public void It_goes_through_all_points_at_an_even_pace()
    {
        var tween = Fly(reached.Add);
        Assert.Equal([0], reached);
        Run(4);
        Assert.Equal(new Vector3(3, 1, 0), soul.Position, (a, b) => Vector3.Distance(a, b) < 1e-4f);
        Assert.Equal([0, 1], reached);
        Run(7);
        Assert.Equal((new Vector3(3, 7, 0), true, false), (soul.Position, isOver, tween.IsRunning));
        Assert.Equal([0, 1, 2], reached);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Stopped_it_stays_or_jumps_to_its_end(bool complete)
    {
        var tween = Fly();
        Run(1);
        tween.Stop(complete);
        Run(1);
        Assert.Equal((complete ? 7 : 0, complete), (soul.Position.Y, isOver));
    }

    private PathTween Fly(Action<int>? told = null) =>
        PathTween.Start(soul, [default, new(3, 0, 0), new(3, 7, 0)], 1, reached: told, completed: () => isOver = true);

    private static void Run(int frames)
    {
        for (; frames > 0; frames--) GameLoop.RunFrame(0.1);
    }
}
