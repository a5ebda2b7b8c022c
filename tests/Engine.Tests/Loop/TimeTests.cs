namespace Engine.Tests.Loop;

public sealed class TimeTests
{
    [Fact]
    public void After_long_frames_fixed_time_is_at_most_one_step_behind_game_time()
    {
        for (int i = 0; i < 10; i++) GameLoop.RunFrame(0.3);
        GameLoop.RunFrame(Time.FixedStep);
        Assert.InRange(Time.GameTime - Time.FixedTime, 0, Time.FixedStep);
    }
}
