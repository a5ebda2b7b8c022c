using BenchmarkDotNet.Attributes;
using BenchmarkDotNet.Engines;
using Engine.Graphics;
using Engine.Rendering;

namespace Bench;

/// <summary>
/// The CPU cost that a feature adds to a frame of the game. Switches it on and off in turns, since the load of the machine changes from
/// second to second.
/// </summary>
/// <remarks>
/// At the end, prints the main thread time that the feature adds, the time and the allocated bytes of a frame with it, and the extra time
/// of the first one.
/// </remarks>
[SimpleJob(RunStrategy.Monitoring, launchCount: 1, warmupCount: 1, iterationCount: 40, invocationCount: 2 * Turn)]
public abstract class TurnBenchmark
{
    private const double Step = 1 / 60.0;

    /// <summary>The frames between two switches of the feature (Turn), and those after each switch that are not counted (Beginning).</summary>
    private const int Turn = 50, Beginning = 5;

    private readonly List<double>[] frames = [[], []];
    private readonly List<double> beginnings = [];
    private readonly List<long> garbage = [];
    private PackedGame game = null!;
    private int frame;

    /// <summary>A script that defines the function "show", whose argument tells whether to switch the feature on or off.</summary>
    protected abstract string Script { get; }

    [GlobalSetup]
    public void Begin()
    {
        Environment.SetEnvironmentVariable("SDL_VIDEODRIVER", "offscreen");
        SilentDriver.Start(new Window("Bench", 1334, 750));
        game = new PackedGame();
        PackedGame.Boot();
        PackedGame.Ask("""
            require("ui.panels").closeAll()
            require("game.actor").clear()
            require("game.hero").create(Vector3(150, 2, 100))
            require("ui.hud").open()
            """);
        PackedGame.Ask(Script);
        for (int i = 0; i < 400; i++) Show();
    }

    [GlobalCleanup]
    public void End()
    {
        double more = Median(frames[1]) - Median(frames[0]);
        Console.WriteLine($"// {more:0.000} ms of {Median(frames[1]):0.000}, {garbage.Order().ElementAt(garbage.Count / 2)} bytes; its first frame {Median(beginnings) - Median(frames[1]):0.00} ms more, the very first {beginnings[0]:0.00}");
        game.Dispose();
    }

    [Benchmark]
    public void Frame()
    {
        var (turn, place) = Math.DivRem(frame++, Turn);
        int isOn = turn % 2;
        Move(frame);
        long bytes = GC.GetAllocatedBytesForCurrentThread();
        double begin = ThreadClock.Milliseconds;
        if (place == 0) PackedGame.Ask($"show({isOn} == 1)");
        Show();
        double time = ThreadClock.Milliseconds - begin;
        if (place == 0 && isOn == 1) beginnings.Add(time);
        if (place < Beginning) return;
        frames[isOn].Add(time);
        if (isOn == 1) garbage.Add(GC.GetAllocatedBytesForCurrentThread() - bytes);
    }

    /// <summary>Updates the scene before each frame, as the running game would. Does nothing by default.</summary>
    protected virtual void Move(int frame)
    {
    }

    private static void Show()
    {
        GameLoop.RunFrame(Step);
        RenderLoop.Render();
        Drawing.EndFrame();
    }

    private static double Median(List<double> times) => times.Order().ElementAt(times.Count / 2);
}
