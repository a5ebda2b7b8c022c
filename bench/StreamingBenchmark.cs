using BenchmarkDotNet.Attributes;
using BenchmarkDotNet.Engines;
using Engine.Graphics;
using KX;
using KX.Core;
using KX.Game;
using KX.Manager;

namespace Bench;

/// <summary>Level streaming: opens the sample game's valley and runs through it from end to end, while its districts are loaded and unloaded.</summary>
/// <remarks>
/// Nothing is rendered, so the frame time is spent on loading and on the behaviours of loaded objects. Prints the longest frames with their
/// causes, separately for the opening of the level and for the run. Run it with SDL_VIDEODRIVER=offscreen.
/// </remarks>
[SimpleJob(RunStrategy.Monitoring, launchCount: 1, warmupCount: 0, iterationCount: 3)]
public class StreamingBenchmark
{
    private static readonly Vector3[] way = [new(158, 16, 4), new(150, 2, 122), new(94, 27, 208), new(150, 2, 122), new(158, 16, -80)];

    private PackedGame game = null!;
    private readonly List<(double Time, string Causes)> arrival = [];
    private readonly List<(double Time, string Causes)> onTheWay = [];

    [GlobalSetup]
    public void Open()
    {
        game = new PackedGame();
        var window = new Window("Bench", 1334, 750);
        GraphicsDevice.Start(window);
        Scenes.Create("Bench");
        GameObject.KeepAcrossScenes(new GameObject(StartUp.gameMgrName));
        foreach (var type in (Type[])[typeof(AsyncRequestManager), typeof(ResourcesManager), typeof(LuaManager)]) AppFacade.instance.AddManager(type);
        AppFacade.resManager.handler = new ResourcesManagerHandler();
        AppFacade.resManager.streamedLevel = StreamLevelTask.Create;
        AppFacade.resManager.InitResourcesManager();
        foreach (var list in AppFacade.resManager.LoadSVC("shader/lib.bundle")) list.WarmUp();

        Profiler.Enabled = true;

        // A first run, because the code is compiled just in time.
        RunThroughTheValley();
        Tell("The first time");
    }

    [GlobalCleanup]
    public void Close()
    {
        Tell("Later");
        game.Dispose();
    }

    [Benchmark]
    public void RunThroughTheValley()
    {
        var hero = HeroTransforms.Agent = new GameObject("hero").Transform;
        GameObject.KeepAcrossScenes(hero.GameObject);
        hero.Position = way[0];

        var level = AppFacade.resManager.StreamLoadLevel("valley")!;
        while (!level.isDone) RunFrame(arrival);
        for (int i = 0; i + 1 < way.Length; i++)
        {
            for (float at = 0; at < 1; at += 0.01f)
            {
                hero.Position = Vector3.Lerp(way[i], way[i + 1], at);
                RunFrame(onTheWay);
            }
        }

        EngineObject.DestroyNow(hero.GameObject);
        Leave();
    }

    /// <summary>Unloads the valley, so that the next run loads all of it again.</summary>
    private static void Leave()
    {
        while (Scenes.Loaded.Count > 0) Scenes.Destroy(Scenes.Loaded[0]);
        Scenes.Create("Bench");
        for (int i = 0; i < 100; i++)
        {
            GameLoop.RunFrame(0.1);
            Drawing.EndFrame();
        }
    }

    private void Tell(string when)
    {
        arrival.Sort();
        onTheWay.Sort();
        Console.WriteLine($"// {when}, of the arrival: {Describe(arrival)}");
        Console.WriteLine($"// {when}, on the way: {Describe(onTheWay)}");
        arrival.Clear();
        onTheWay.Clear();
    }

    private static string Describe(List<(double Time, string Causes)> frames) =>
        $"of {frames.Count} frames, 99 of 100 took at most {frames[frames.Count * 99 / 100].Time:0.0} ms, the longest {frames[^1].Time:0.0} ms (by the clock {frames[^1].Causes})";

    private static void RunFrame(List<(double Time, string Causes)> frames)
    {
        double start = ThreadClock.Milliseconds;
        var collected = GC.GetTotalPauseDuration();
        GameLoop.RunFrame(1 / 60.0);
        frames.Add((ThreadClock.Milliseconds - start, $"{FindCauses()}; garbage {(GC.GetTotalPauseDuration() - collected).TotalMilliseconds:0.0}"));
        Drawing.EndFrame();
        Thread.Sleep(10);
    }

    /// <summary>Returns the three profiler regions that took longest in the last frame, in milliseconds without their nested regions.</summary>
    private static string FindCauses()
    {
        var regions = Profiler.LastFrame.ToArray();
        var own = regions.Select((region, index) => (region.Name, Time: region.Milliseconds - regions.Skip(index + 1)
            .TakeWhile(inner => inner.Depth > region.Depth).Where(inner => inner.Depth == region.Depth + 1).Sum(inner => inner.Milliseconds)));
        return string.Join(", ", own.OrderByDescending(region => region.Time).Take(3).Select(region => $"{region.Name} {region.Time:0.0}"));
    }
}
