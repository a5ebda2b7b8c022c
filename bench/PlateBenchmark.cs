using BenchmarkDotNet.Attributes;
using BenchmarkDotNet.Engines;
using Engine.Graphics;
using Engine.Rendering;
using KX.Manager;

namespace Bench;

/// <summary>What 200 names and 100 numbers add to a frame while all of them move, without the graphics card's share.</summary>
/// <remarks>They come and go in turns, since other work on the machine changes from second to second. The last line tells the difference on the main thread.</remarks>
[SimpleJob(RunStrategy.Monitoring, launchCount: 1, warmupCount: 1, iterationCount: 20, invocationCount: 2 * Turn)]
public class PlateBenchmark
{
    private const double Step = 1 / 60.0;

    /// <summary>Frames that a turn has, which is less than a number lives, and those at its start in which all is put together.</summary>
    private const int Turn = 50, Beginning = 5;

    private readonly List<double> with = [], without = [], numbers = [];
    private readonly List<long> garbage = [];
    private PackedGame game = null!;
    private int frame;

    [GlobalSetup]
    public void Populate()
    {
        Environment.SetEnvironmentVariable("SDL_VIDEODRIVER", "offscreen");
        SilentDriver.Start(new Window("Bench", 1334, 750));
        game = new PackedGame();
        PackedGame.Boot();
        PackedGame.Ask(Crowd);
        for (int i = 0; i < 400; i++) Show();
    }

    [GlobalCleanup]
    public void Leave()
    {
        static double Middle(List<double> times) => times.Order().ElementAt(times.Count / 2);
        Console.WriteLine($"// {Middle(with) - Middle(without):0.000} ms of {Middle(with):0.000}; a number that begins {Middle(numbers) * 10:0.0} µs; {garbage.Order().ElementAt(garbage.Count / 2)} bytes");
        game.Dispose();
    }

    [Benchmark]
    public void Frame()
    {
        int place = frame % Turn;
        bool isOn = frame / Turn % 2 == 1;
        frame++;
        if (place == 0)
        {
            double begin = ThreadClock.Milliseconds;
            PackedGame.Ask($"show({(isOn ? "true" : "false")})");
            if (isOn) numbers.Add(ThreadClock.Milliseconds - begin);
        }

        foreach (var plate in TopLogoDepthSort.instance.topLogoList) plate.entityTransform!.Position += new Vector3(MathF.Sin(frame * 0.1f) * 0.02f, 0, 0);
        long bytes = GC.GetAllocatedBytesForCurrentThread();
        double now = ThreadClock.Milliseconds;
        Show();
        double time = ThreadClock.Milliseconds - now;
        if (place < Beginning) return;
        (isOn ? with : without).Add(time);
        if (isOn) garbage.Add(GC.GetAllocatedBytesForCurrentThread() - bytes);
    }

    private static void Show()
    {
        GameLoop.RunFrame(Step);
        RenderLoop.Render();
        Drawing.EndFrame();
    }

    /// <summary>They stand on the road before the hero, whose view turns.</summary>
    private const string Crowd = """
        local actor, fight, hero, hud = require "game.actor", require "game.fight", require "game.hero", require "ui.hud"
        actor.clear()
        hero.create(Vector3(150, 2, 100))
        hud.open()
        local bodies, names = {}, { "Farmer", "Messenger", "Weaver", "Elder", "Miller", "Smith" }
        for i = 1, 200 do
          bodies[i] = actor.create("Player", { id = i, position = { 141 + i % 20, 0, 102 + i // 20 * 1.5, 180 }, name = names[i % #names + 1] })
        end
        function show(isOn)
          if isOn then
            KX.AppFacade.uiManager:RestoreTopLogo()
            for i = 1, 100 do fight.hurt:Run(bodies[i], i) end
          else
            KX.AppFacade.uiManager:HideTopLogo()
          end
        end
        """;
}
