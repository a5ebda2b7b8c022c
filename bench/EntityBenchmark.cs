using BenchmarkDotNet.Attributes;
using BenchmarkDotNet.Engines;

namespace Bench;

/// <summary>The cost of a frame without rendering, with different entities in the valley. The game's own scripts create and move them.</summary>
/// <remarks>The last line prints the processor time of the main thread, which is meaningful on a busy machine.</remarks>
[MemoryDiagnoser]
[SimpleJob(RunStrategy.Monitoring, launchCount: 1, warmupCount: 1, iterationCount: 10, invocationCount: 100)]
public class EntityBenchmark
{
    private const double Step = 0.02;

    private readonly List<double> times = [];
    private PackedGame game = null!;

    public enum Company
    {
        Nobody,

        /// <summary>300 animated creatures, 100 of which are walking.</summary>
        Creatures,

        /// <summary>A swarm of 200 mites around the hero.</summary>
        Mites,
    }

    [Params(Company.Nobody, Company.Creatures, Company.Mites)]
    public Company Who { get; set; }

    [GlobalSetup]
    public void Populate()
    {
        game = new PackedGame();
        PackedGame.Boot();
        PackedGame.Ask("require('game.actor').clear()");
        if (Who == Company.Creatures) PackedGame.Ask(Creatures);
        if (Who == Company.Mites) PackedGame.Ask(Mites);

        // Runs until all models are loaded and the spawn animations are over.
        for (int i = 0; i < 500; i++)
        {
            GameLoop.RunFrame(Step);
            Thread.Sleep(2);
        }
    }

    [GlobalCleanup]
    public void Leave()
    {
        times.Sort();
        Console.WriteLine($"// {Who}: {times[times.Count / 2]:0.000} ms");
        game.Dispose();
    }

    [Benchmark]
    public void Frame()
    {
        double start = ThreadClock.Milliseconds;
        GameLoop.RunFrame(Step);
        times.Add(ThreadClock.Milliseconds - start);
    }

    private const string Creatures = """
        local actor, interpolation = require "game.actor", require "game.interpolation"
        local all = {}
        for i = 1, 300 do
          all[i] = actor.create("Monster", { id = i, position = { 120 + i % 20 * 3, 0, 120 + i // 20 * 3, 0 }, modelId = 301 + i % 3 })
        end
        local turn, way = 0, 1
        OnFrame:Add(function()
          turn = turn + 1
          -- Positions arrive five times a second, for a tenth of the walking creatures in each frame.
          for i = turn % 10 + 1, 100, 10 do
            if i == 1 then way = -way end
            local x, y, z, yaw = all[i].entity:GetCurrentPositionXYZ()
            all[i]:setSpeed(2)
            interpolation.start(all[i], { x = x + way * 0.4, y = y, z = z, yaw = yaw }, 0.25, 2)
          end
        end)
        """;

    private const string Mites = """
        require("game.hero").create(Vector3(150, 2, 120))
        for i = 1, 200 do
          KX.Messager.BroadcastLuaTable(35, {
            id = i, modelId = 305, x = (140 + i % 20) * 100, z = (110 + i // 20 * 2) * 100, w = 0,
            warngDis = 30, fightDisMin = 21, fightDisMax = 27, nokSpeed = 2, forwardSpeed = 5, speed = 20, backTimeMin = 6, backTimeMax = 14,
            backSpeedMin = 2, backSpeedMax = 4, wmoveSpeedMin = 8, wmoveSpeedMax = 20, moveTimeMin = 4, moveTimeMax = 15, colliderRatio = 10, blockAngle = 40,
          })
        end
        """;
}
