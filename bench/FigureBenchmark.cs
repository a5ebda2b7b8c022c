using BenchmarkDotNet.Attributes;
using BenchmarkDotNet.Engines;
using Engine.Graphics;
using Engine.Rendering;
using Scripting;

namespace Bench;

/// <summary>
/// The CPU cost of a frame of the valley, without characters and with 300 visible ones. One in eight is a player with separate items of
/// equipment.
/// </summary>
/// <remarks>At the end, prints the processor time of a frame, on the main thread and on all cores, and the time of starting ten effects.</remarks>
[SimpleJob(RunStrategy.Monitoring, launchCount: 1, warmupCount: 1, iterationCount: 10, invocationCount: 20)]
public class FigureBenchmark
{
    private const double Step = 0.02;

    private readonly List<(double Main, double All)> frames = [];
    private readonly List<double> effects = [];
    private PackedGame game = null!;
    private LuaFunction glow = null!;

    [Params(0, 300)]
    public int People { get; set; }

    [GlobalSetup]
    public void Populate()
    {
        Environment.SetEnvironmentVariable("SDL_VIDEODRIVER", "offscreen");
        SilentDriver.Start(new Window("Bench", 1334, 750));
        game = new PackedGame();
        PackedGame.Boot();
        PackedGame.Ask($"people = {People}");
        glow = (LuaFunction)PackedGame.Ask(Crowd)!;
        // Runs this long because the JIT compiler optimizes the code while it runs.
        for (int i = 0; i < 1200; i++)
        {
            Show();
            Thread.Sleep(2);
        }
    }

    [GlobalCleanup]
    public void Leave()
    {
        static double Median(IEnumerable<double> times) => times.Order().ElementAt(times.Count() / 2);
        Console.WriteLine($"// {People}: {Median(frames.Select(static frame => frame.Main)):0.00} ms, {Median(frames.Select(static frame => frame.All)):0.00} ms of all cores; effects {Median(effects):0.00} ms");
        game.Dispose();
    }

    [Benchmark]
    public void Frame()
    {
        double main = ThreadClock.Milliseconds, all = ThreadClock.OfAllThreads;
        Show();
        frames.Add((ThreadClock.Milliseconds - main, ThreadClock.OfAllThreads - all));

        // Seldom enough that the effects that are still visible don't matter.
        if (frames.Count % 10 != 0) return;
        main = ThreadClock.Milliseconds;
        glow.Call();
        effects.Add(ThreadClock.Milliseconds - main);
    }

    private static void Show()
    {
        GameLoop.RunFrame(Step);
        RenderLoop.Render();
        Drawing.EndFrame();
    }

    /// <summary>
    /// A script that creates the characters, which walk on the spot in the view of the title screen. Returns a function that starts an
    /// effect on ten of them.
    /// </summary>
    private const string Crowd = """
        local actor, wardrobe, effects, looks = require "game.actor", require "game.wardrobe", require "game.effects", require "cfg.looks"
        actor.clear()
        for i = 1, people do
          local body = { id = i, position = { 146 + i % 20, 0, 100 + i // 20 * 1.5, 180 }, modelId = 201 + i % 5 }
          if i % 8 == 0 and i <= 320 then
            body.modelId = nil
            wardrobe.dress(body, {})
          end
          actor.create(body.modelId and "Monster" or "Player", body)
          body:setSpeed(1.5)
          body.entity:StartMoveAnim()
        end
        return function()
          for i = 1, math.min(people, 10) do effects.show(looks.blow.friend, actor.all[i]) end
        end
        """;
}
