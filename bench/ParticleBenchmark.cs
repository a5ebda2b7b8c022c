/*
 * Measures a frame of simulation for ten particle systems together with building their billboards.
 * Build starts the graphics device without the render loop, so LiveAndShow calls BuildFor itself.
 * Live advances the systems for the warm-up and the benchmark alike.
 */
using BenchmarkDotNet.Attributes;
using Engine.Graphics;
using Engine.Rendering;
using Engine.Rendering.Particles;

namespace Bench;

/// <summary>20,000 particles in ten systems: their simulation with turbulence, and their billboards for a camera.</summary>
[MemoryDiagnoser]
public class ParticleBenchmark
{
    private readonly List<ParticleSystem> systems = [];
    private Camera camera = null!;

    [GlobalSetup]
    public void Build()
    {
        Environment.SetEnvironmentVariable("SDL_VIDEODRIVER", "offscreen");
        var window = new Window("Bench", 64, 64);
        GraphicsDevice.Start(window.GetProcAddress, 64, 64);
        camera = new GameObject("Camera").AddComponent<Camera>();
        for (int i = 0; i < 10; i++)
        {
            var system = new GameObject("Leaves").AddComponent<ParticleSystem>();
            (system.MostParticles, system.Rate, system.Life, system.Turbulence) = (2000, 20_000, new Vector2(2, 4), 1);
            system.SizeOverLife = AnimationCurve.EaseInOut(0, 0, 1, 1);
            systems.Add(system);
        }

        // At 20,000 particles a second, a system reaches its limit of 2,000 after about six
        // frames, so these 60 leave it full before measuring starts.
        for (int i = 0; i < 60; i++) Live();
    }

    [Benchmark(Description = "20,000 particles")]
    public void LiveAndShow()
    {
        Live();
        foreach (var system in systems) system.BuildFor(camera);
        Drawing.EndFrame();
    }

    /// <summary>
    /// The divisor is a double, because 1 / 60 in integers would be 0.
    /// </summary>
    private static void Live() => GameLoop.RunFrame(1 / 60.0);
}
