namespace Engine.Tests.Loop;

public sealed class TimeTests
{
    [Fact]
    public void Fixed_time_is_at_most_one_step_behind_game_time_even_if_long_frames_skip_fixed_steps()
    {
        for (int i = 0; i < 10; i++) GameLoop.RunFrame(0.3);
        GameLoop.RunFrame(Time.FixedStep);
        Assert.InRange(Time.GameTime - Time.FixedTime, 0, Time.FixedStep);
    }
}
