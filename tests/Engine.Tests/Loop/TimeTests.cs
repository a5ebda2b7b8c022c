/*
 * Runs whole frames of the game loop and compares the clocks in Time with each other; these are
 * static, so each test starts from whatever time has already passed.
 */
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

    [Fact]
    public void Shader_time_still_advances_evenly_after_six_days()
    {
        const double Days = 6, Frame = 1 / 60.0;
        Time.TimeScale = 1000;
        // Time runs a thousandfold only to get through the 518,400 s quickly. A float of that size
        // has steps of 1/32 s, coarser than a frame of 1/60 s, so a plain float of the game time
        // would fail below.
        for (double end = Time.GameTime + (Days * 24 * 3600); Time.GameTime < end;) GameLoop.RunFrame(0.33);
        Time.TimeScale = 1;
        for (int i = 0; i < 20; i++)
        {
            float before = Time.ShaderTime;
            GameLoop.RunFrame(Frame);
            Assert.Equal(Frame, Time.ShaderTime - before, 0.005);
        }
    }
}
