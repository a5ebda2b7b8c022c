/*
 * Checks two views that move scene objects over time: a lottery wheel that must stop at a given
 * prize, and creatures that fly along a closed path. The wheel tests call the view directly and
 * turn it by frames, while the flight test also lets real time pass.
 */
using System.Diagnostics;
using KX.Core;
using KX.Game;

namespace Client.Tests.Entities;

public sealed class SceneObjectTests : IDisposable
{
    public SceneObjectTests() => Facade.instance = new Facade();

    /// <summary>
    /// Destroys the objects while the facade still exists.
    /// </summary>
    public void Dispose()
    {
        Scenes.DestroyAll();
        Facade.End();
    }

    /// <summary>The frame times must not change where the wheel stops.</summary>
    [Theory]
    [InlineData(5, 135)]
    [InlineData(0, 0)]
    [InlineData(7, 45)]
    public void The_lottery_wheel_stops_at_the_requested_prize(int prize, float angle)
    {
        // Eight prizes are 45 degrees apart, and the wheel turns to 360 - 45 * prize: prize 5
        // gives 135, prize 7 gives 45.
        var wheel = new GameObject("wheel").AddComponent<BossLotteryView>();
        wheel.rotateRoot = new GameObject("rim").Transform;
        GameLoop.RunFrame(0.02);
        // In this case the message arrives while the wheel still turns to another prize.
        if (prize == 5) wheel.StartLottery(2);
        wheel.OnMessage(new Message("BOSS_LOTTERY_ROTATE", (double)prize));
        // Frames alternate between 0.01 and 0.29 s.
        for (float frame = 0.01f; wheel.inRotate; frame = 0.3f - frame) GameLoop.RunFrame(frame);
        Assert.Equal(angle, Mathx.ToEuler(wheel.rotateRoot.LocalRotation).Z, 0.05f);
    }

    [Fact]
    public void A_lottery_wheel_with_seven_prizes_does_not_drift_over_many_turns()
    {
        var wheel = new GameObject("wheel").AddComponent<BossLotteryView>();
        (wheel.rotateRoot, wheel.totalPos) = (new GameObject("rim").Transform, 7);
        // A seventh of a turn has no exact float value, so rounding errors could add up.
        for (int i = 1; i <= 70; i++) wheel.StartLottery(i % 7);
        // Another turn completes the previous one.
        wheel.StartLottery(0);
        // The cosine treats 359.9 and 0.1 degrees alike.
        Assert.Equal(1, MathF.Cos(Mathx.ToEuler(wheel.rotateRoot.LocalRotation).Z * Mathx.DegreesToRadians), 1e-4f);
    }

    [Fact]
    public void Creatures_with_the_same_closed_flight_path_are_at_the_same_point_of_it()
    {
        var (one, other) = (Fly(), Fly());
        long begin = Stopwatch.GetTimestamp();
        GameLoop.RunFrame(0.02);
        // Each reads the clock itself: the other may have moved on by as much as the frame took.
        Assert.InRange(Vector3.Distance(one.Position, other.Position), 0, 0.05f + (16 * (float)Stopwatch.GetElapsedTime(begin).TotalSeconds));
        Assert.InRange(one.Position.X, -20, 120);
        var start = one.Position;
        // At speed 8, 60 ms move the creature by about half a metre, enough to compare its heading
        // with its way.
        Thread.Sleep(60);
        GameLoop.RunFrame(0.02);
        Assert.True(Vector3.Dot(one.Forward, one.Position - start) > 0);

        static Transform Fly()
        {
            var creature = new GameObject("creature").AddComponent<TweenPathView>();
            (creature.pathNodes, creature.speed, creature.lerpSpeed) = ([default, new(100, 0, 0), new(100, 0, 100), new(0, 0, 100)], 8, 1);
            return creature.Transform;
        }
    }
}
