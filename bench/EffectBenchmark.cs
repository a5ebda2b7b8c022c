/*
 * Times whole frames, from the game loop to the end of drawing, while skill effects restart at
 * staggered moments. Begin opens the packed bundles, places the effects and runs 400 frames ahead
 * of the measurement. Frame casts the effects that are due and keeps two lists of processor times,
 * one for casts and one for frames, from which End prints the medians.
 */
using BenchmarkDotNet.Attributes;
using BenchmarkDotNet.Engines;
using Engine.Assets;
using Engine.Graphics;
using Engine.Rendering;
using KX.Game;

namespace Bench;

/// <summary>A frame with a hundred skill effects, each restarted every 1.5 seconds, among 5,000 other behaviours.</summary>
/// <remarks>Run `./play` before, which packs the effects. The last line prints the processor time of the main thread.</remarks>
[MemoryDiagnoser]
[SimpleJob(RunStrategy.Monitoring, launchCount: 1, warmupCount: 3, iterationCount: 10, invocationCount: 120)]
public class EffectBenchmark
{
    private const int Others = 5000;
    private const double Step = 1 / 60.0;

    /// <summary>Seconds between two starts of the same effect.</summary>
    private const double Life = 1.5;

    /// <summary>
    /// A hundred effects go round these twelve names, so the first four appear nine times and the
    /// others eight.
    /// </summary>
    private static readonly string[] skills =
    [
        "moths", "mill_wheel", "thrown_lantern", "live_wire", "shared_light", "mill_race", "wisps", "falling_stars", "reed_arrows", "swallows", "skipping_stone", "heron",
    ];

    private readonly List<double> frames = [], casts = [];
    private readonly List<GameObject> effects = [];
    private Transform foe = null!;
    private double time;

    [Params(0, 100)]
    public int Effects { get; set; }

    /// <summary>Whether draw calls are ignored. A software renderer would execute them partly on the main thread.</summary>
    [Params(true, false)]
    public bool SilentDriver { get; set; }

    [GlobalSetup]
    public void Begin()
    {
        // SDL reads this variable when it starts its video part, so it has to be set before the
        // window is created.
        Environment.SetEnvironmentVariable("SDL_VIDEODRIVER", "offscreen");
        var window = new Window("Bench", 1334, 750) { VerticalSync = false };
        // The namespace is needed here because the property SilentDriver hides the class of the
        // same name.
        if (SilentDriver) Bench.SilentDriver.Start(window);
        else GraphicsDevice.Start(window.GetProcAddress, window.Width, window.Height);
        string bundles = PackedGame.FindBundles();
        // Opens only the bundles that lie in a folder for effects, shaders or the valley.
        foreach (string file in Directory.GetFiles(bundles, "*.bundle", SearchOption.AllDirectories))
            if (file.Contains("/effect/") || file.Contains("/shader/") || file.Contains("/valley/")) AssetStore.OpenBundle(file);
        Scenes.Create("Bench");
        var camera = new GameObject("Camera") { Tag = Camera.MainTag }.AddComponent<Camera>();
        camera.Transform.SetPositionAndRotation(new Vector3(0, 22, -34), Mathx.Euler(30, 0, 0));
        foe = new GameObject("Foe").Transform;
        foe.Position = new Vector3(0, 1, 4);
        for (int i = 0; i < Effects; i++)
        {
            string name = $"effect/prefabs/skills/{skills[i % skills.Length]}.prefab";
            var effect = GameObject.Instantiate(AssetStore.FindBundle($"{name}.bundle")!.Load<GameObject>(Path.GetFileNameWithoutExtension(name))!);
            // Ten to a row and 4 units apart: effect 0 stands at (-18, 0, -18) and effect 99 at
            // (18, 0, 18).
            effect.Transform.Position = new Vector3((i % 10 * 4) - 18, 0, (i / 10 * 4) - 18);
            // Stays off until its first cast.
            effect.SetActive(false);
            effects.Add(effect);
        }

        for (int i = 0; i < Others; i++) new GameObject("Other").AddComponent<Other>();
        // 400 steps are about 6.7 seconds, in which each effect starts at least four times. The
        // lists are emptied afterwards so that the medians leave these frames out.
        for (int i = 0; i < 400; i++) Frame();
        frames.Clear();
        casts.Clear();
    }

    [GlobalCleanup]
    public void End()
    {
        // One extra frame shows how many driver calls a frame makes. Its times enter the medians
        // as well.
        int calls = Bench.SilentDriver.Calls;
        Frame();
        calls = Bench.SilentDriver.Calls - calls;
        Console.WriteLine($"// {Effects} effects, {(SilentDriver ? $"{calls} calls of a silent" : "software")} driver: a frame {Median(frames):0.000} ms, a cast {Median(casts) * 1000:0.0} µs");
    }

    [Benchmark]
    public void Frame()
    {
        double before = time;
        time += Step;
        for (int i = 0; i < effects.Count; i++)
        {
            // The starts are spread over time.
            double start = Life * i / effects.Count;
            // An effect is due when its shifted time passes a multiple of Life. With 100 effects,
            // number 50 is shifted by 0.75 s and starts at 0.75 s, 2.25 s and so on.
            if ((int)((time + start) / Life) == (int)((before + start) / Life)) continue;
            double begin = ThreadClock.Milliseconds;
            Cast(effects[i]);
            casts.Add(ThreadClock.Milliseconds - begin);
        }

        // The clock starts after the casts, so their cost isn't part of the frame time.
        double now = ThreadClock.Milliseconds;
        GameLoop.RunFrame(Step);
        RenderLoop.Render();
        Drawing.EndFrame();
        frames.Add(ThreadClock.Milliseconds - now);
    }

    /// <summary>
    /// Switches the effect off and on to restart it, then aims whatever movement scripts it has at
    /// the foe. Effects differ in their scripts, so each one is looked up and skipped if absent.
    /// </summary>
    private void Cast(GameObject effect)
    {
        effect.SetActive(false);
        effect.SetActive(true);
        if (effect.GetComponent<EffectSelfMoveBase>() is { } traveller) traveller.target = foe;
        if (effect.GetComponent<BezierPathCtrl>() is { } thrown)
        {
            // The target is set before SetFly, which starts the flight.
            thrown.target = foe;
            thrown.SetFly();
        }

        if (effect.GetComponent<YouhunCtrl>() is { } wisp) (wisp.target, wisp.isOpen) = (foe, true);
        // Links are looked for on direct children only, and run from the effect to the foe.
        for (int i = 0; i < effect.Transform.ChildCount; i++)
            if (effect.Transform.GetChild(i).GetComponent<ZhangXinLeiBase>() is { } link) (link.start, link.target) = (effect.Transform, foe);
    }

    /// <summary>
    /// Sorts the list in place, so its order in time is lost. An even count gives the upper of the
    /// two middle values, and an empty list, as for casts without effects, gives 0.
    /// </summary>
    private static double Median(List<double> values)
    {
        values.Sort();
        return values.Count > 0 ? values[values.Count / 2] : 0;
    }

    private sealed class Other : Behaviour
    {
        protected internal override void OnFrame()
        {
        }
    }
}
