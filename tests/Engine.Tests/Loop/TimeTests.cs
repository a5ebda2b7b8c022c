namespace Engine.Tests.Loop;

public sealed class TimeTests
{
    [Fact]
    public void Fixed_time_keeps_up_with_game_time_after_slow_frames()
    {
        for (int i = 0; i < 10; i++) GameLoop.RunFrame(0.3);
        GameLoop.RunFrame(Time.FixedStep);
        Assert.InRange(Time.GameTime - Time.FixedTime, 0, Time.FixedStep);
    }
}
