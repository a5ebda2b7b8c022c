using BenchmarkDotNet.Attributes;
using CustomPipeline;
using Engine.Assets;
using Engine.Graphics;
using Engine.Rendering;

namespace Bench;

/// <summary>Renders a frame of the sample game's valley from the view of its title screen, until the GPU has finished.</summary>
/// <remarks>Run `./play` before, which packs the valley. A software renderer uses all cores, so the result depends on their load.</remarks>
public class ValleyBenchmark
{
    [Params(false, true)]
    public bool Shadows { get; set; }

    [GlobalSetup]
    public void Open()
    {
        Environment.SetEnvironmentVariable("SDL_VIDEODRIVER", "offscreen");
        var window = new Window("Bench", 1334, 750) { VerticalSync = false };
        GraphicsDevice.Start(window.GetProcAddress, window.Width, window.Height);
        foreach (string file in Directory.GetFiles(PackedGame.FindBundles(), "*.bundle", SearchOption.AllDirectories)) AssetStore.OpenBundle(file);
        RenderLoop.Description = AssetStore.FindBundle("shader/lib.bundle")!.Load<RVRenderPipelineAsset>("pipeline");
        foreach (string name in (ReadOnlySpan<string>)["valley", "valley_hamlet", "valley_woods", "valley_shore", "valley_ruin", "valley_folk"]) SceneLoader.Load(name, added: name != "valley");
        foreach (var light in Light.All) light.Shadows = Shadows ? LightShadows.Soft : LightShadows.None;

        var camera = new GameObject("Camera").AddComponent<Camera>();
        camera.Transform.SetPositionAndRotation(new Vector3(157, 8.4f, 76), Mathx.Euler(1.4f, -14, 0));
        (camera.FieldOfView, camera.Far, camera.ShadowReach) = (46, 2000, 2.6f);
    }

    [Benchmark]
    public void DrawFrame()
    {
        RenderLoop.Render();
        GraphicsDevice.Gl.Finish();
        Drawing.EndFrame();
    }
}
