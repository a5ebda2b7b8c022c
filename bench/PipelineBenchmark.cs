/*
 * Measures the processor time that the render pipeline takes for a small scene with two cameras.
 * Build starts the graphics device with a few driver functions replaced, reads the shaders from
 * the game's folder, and then creates lights, cameras and one quad. Frame renders this scene again
 * and again. Plain decides between the render loop's own description and the custom pipeline with
 * three shadow cascades.
 */
using System.Runtime.InteropServices;
using BenchmarkDotNet.Attributes;
using CustomPipeline;
using Engine.Graphics;
using Engine.Rendering;

namespace Bench;

/// <summary>The CPU cost of the render pipeline itself: a camera for the world with shadows and post-processing, and one for the interface.</summary>
/// <remarks>The draw calls reach a driver that does nothing, as in <see cref="DrawingBenchmark"/>. The scene is small, so that mostly the passes are measured.</remarks>
[MemoryDiagnoser]
public unsafe class PipelineBenchmark
{
    private static readonly string[] shaders = ["Blit", "CopyDepth", "LutBuilder", "Uber", "Bloom", "SimplePBR"];

    [Params(false, true)]
    public bool Plain { get; set; }

    [GlobalSetup]
    public void Build()
    {
        Environment.SetEnvironmentVariable("SDL_VIDEODRIVER", "offscreen");
        var window = new Window("Bench", 1334, 750);
        // Only the functions that IsDrawing names are replaced by DrawNothing. Other names still
        // resolve to the real driver, so the cost of those calls stays in the result.
        GraphicsDevice.Start(name => IsDrawing(name) ? (nint)(delegate* unmanaged<void>)&DrawNothing : window.GetProcAddress(name), 1334, 750);
        // Has to come before the material below, which looks up SimplePBR by name.
        foreach (string name in shaders) Read("RV/Standard/" + name);
        Scenes.Create("Bench");
        var sun = new GameObject("Sun").AddComponent<Light>();
        sun.Shadows = LightShadows.Soft;
        sun.Transform.EulerAngles = new Vector3(50, 30, 0);
        new GameObject("Hero light").AddComponent<CharacterShadowCaster>();
        new GameObject("Camera").AddComponent<Camera>().GameObject.AddComponent<CameraPostProcess>().profile = new RVPipelineEffectProfile { bloomScale = Vector4.One };
        var eye = new GameObject("Interface").AddComponent<Camera>();
        (eye.Depth, eye.Clear, eye.CullingMask) = (1, CameraClear.Depth, LayerMask.Of(5));

        var thing = new GameObject("Thing").AddComponent<MeshRenderer>();
        thing.Mesh = BuiltInMeshes.Quad;
        thing.SharedMaterial = new Material(Shader.Find("RV/Standard/SimplePBR"));
        thing.Transform.Position = new Vector3(0, 0, 5);
        if (!Plain) RenderLoop.Description = new RVRenderPipelineAsset { cascadesCount = 3 };
    }

    [Benchmark]
    public void Frame()
    {
        RenderLoop.Render();
        Drawing.EndFrame();
    }

    private static bool IsDrawing(string name) => name is "glDrawElementsInstancedBaseVertexBaseInstance" or "glClear" or "glBlitNamedFramebuffer";

    private static void Read(string name)
    {
        // Climbs from the program's folder to the first one that contains game/shaders, so the
        // build output has to lie somewhere below it.
        string folder = AppContext.BaseDirectory;
        while (!Directory.Exists(Path.Combine(folder, "game", "shaders"))) folder = Path.GetDirectoryName(folder)!;
        string file = Path.Combine(folder, "game", "shaders", name + ".shader");
        // Includes are looked up relative to the shader's own folder, not to game/shaders.
        Shader.Parse(name, File.ReadAllText(file), include => File.ReadAllText(Path.Combine(Path.GetDirectoryName(file)!, include)));
    }

    [UnmanagedCallersOnly]
    private static void DrawNothing()
    {
    }
}
