/*
 * Checks how launch options are parsed, how frames are paced, and how a headless run proceeds and
 * ends. The run tests call Application.Start, then hook into the loop or the game objects, and let
 * Application.Run return by itself after the given number of frames. Time, GameLoop, Profiler and
 * Application hold static state, so the tests undo what they change there.
 */
using System.Diagnostics;

namespace Engine.Tests.Platform;

public sealed class ApplicationTests : IDisposable
{
    /// <summary>
    /// Read before each test, since xUnit creates a new instance per test, and put back by Dispose.
    /// </summary>
    private readonly int frameCap = Time.FrameCap;

    public void Dispose() => Time.FrameCap = frameCap;

    [Fact]
    public void Launch_options_are_parsed_and_other_arguments_are_left_for_the_game()
    {
        // "--server local" is not an engine option, so both words must reach ForGame in their
        // order.
        var options = LaunchOptions.Parse("--headless", "--server", "local", "--frames", "90", "--size", "800x600", "--shot", "/tmp/a.png");
        Assert.Equal((true, 90, 800, 600, "/tmp/a.png"), (options.Headless, options.Frames, options.Width, options.Height, options.Shot));
        Assert.Equal(["--server", "local"], options.ForGame);
    }

    [Theory]
    [InlineData("--frames")]
    [InlineData("--frames", "-1")]
    [InlineData("--size", "800")]
    [InlineData("--size", "800x0")]
    public void A_launch_option_with_a_missing_or_invalid_value_is_refused(params string[] arguments) =>
        Assert.Throws<ArgumentException>(() => LaunchOptions.Parse(arguments));

    [Fact]
    public void A_run_keeps_the_frame_rate_cap()
    {
        var frames = new List<double>();
        void Measure() => frames.Add(Time.UnscaledDeltaTime);
        Application.Start(new LaunchOptions { Headless = true, Frames = 50, Width = 64, Height = 64 });
        Time.FrameCap = 200;
        long start = Stopwatch.GetTimestamp();
        GameLoop.Add(FramePhase.BeforeRender, Measure);
        Application.Run();
        GameLoop.Remove(FramePhase.BeforeRender, Measure);
        // 50 frames at a cap of 200 per second take 50 x 5 ms = 0.25 s; the lower bound leaves a
        // little slack for the timer.
        Assert.InRange(Stopwatch.GetElapsedTime(start).TotalSeconds, 0.24, double.MaxValue);
        // The median, since a busy machine delays single frames.
        Assert.InRange(frames.Order().ElementAt(25), 0.004, 0.016);
    }

    [Theory]
    [InlineData(60, 60, 60, 1)]
    [InlineData(60, 75, 75, 1)]
    [InlineData(60, 119.88, 60, 2)]
    [InlineData(60, 144, 72, 2)]
    [InlineData(60, 165, 82.5, 2)]
    [InlineData(30, 60, 30, 2)]
    [InlineData(60, 0, 60, 1)]
    [InlineData(0, 144, 0, 1)]
    public void Frame_rate_limit_is_raised_until_each_frame_is_visible_for_the_same_number_of_refreshes(int cap, double refreshRate, double limit, int refreshes)
    {
        // The limit is the refresh rate divided by the largest whole number that does not go
        // noticeably below the cap: 165 / 2 = 82.5 is kept, as 165 / 3 = 55 is under 60. The
        // tolerance of 0.6 % lets 119.88 / 2 = 59.94 pass for 60. A cap or a refresh rate of 0
        // leaves the cap as it is.
        var adapted = FramePacer.AdaptToDisplay(cap, refreshRate);
        Assert.Equal(refreshes, adapted.RefreshesPerFrame);
        Assert.Equal(limit, adapted.Limit, limit * 0.006);
    }

    [Fact]
    public void A_run_with_a_frame_limit_ends_with_a_screenshot_before_the_game_objects_are_destroyed()
    {
        var steps = new List<string>();
        Application.Start(new LaunchOptions { Headless = true, Frames = 5, Shot = "last.png", Width = 64, Height = 64 });
        Application.FramePicture = path => steps.Add($"{path} {Time.FrameCount}");
        new GameObject("Game").AddComponent<Player>().Steps = steps;
        // The picture must be taken in the fifth and last frame, before the quit and destroy
        // callbacks add their steps to the same list.
        int last = Time.FrameCount + 5;
        Application.Run();
        Application.FramePicture = null;
        Assert.Equal([$"last.png {last}", "quit", "destroyed"], steps);
        Assert.Null(Window.Main);
    }

    [Fact]
    public void A_frame_without_game_objects_allocates_no_managed_memory()
    {
        using var window = new Window("Test", 64, 64);
        Profiler.Enabled = true;

        // Enough frames for everything that runs only now and then to have run once.
        for (int i = 0; i < 130; i++) GameLoop.RunFrame(0.02);
        // Only this thread is counted, and only after the warm-up, so that one-time allocations do
        // not matter. The profiler is on, so its recording must not allocate either.
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 50; i++) GameLoop.RunFrame(0.02);
        Profiler.Enabled = false;
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    private sealed class Player : Behaviour
    {
        public List<string> Steps = [];

        protected internal override void OnAppQuit() => Steps.Add("quit");

        protected internal override void OnDestroy() => Steps.Add("destroyed");
    }
}
