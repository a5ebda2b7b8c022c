/*
 * Sets up a window, a main camera and default render settings for each test, and cleans them up
 * afterwards. Derived classes add objects, call DrawFrame to run one frame of the game loop, and
 * compare the pixels it returns. Errors that the engine or scripts log meanwhile are collected in
 * a list, which tests check at their end, since a faulty shader may be logged without an
 * exception. Scenes, render settings and the selected pipeline are global state, so they have to
 * be reset between tests.
 */
using System.Runtime.CompilerServices;
using CustomPipeline;
using Engine.Graphics;
using Engine.Rendering;
using KX.Manager;

namespace Client.Tests.Render;

/// <summary>Base class of tests that render small frames and check their pixels.</summary>
public abstract class DrawingTest : IDisposable
{
    protected const int Size = TestWindow.Size;

    /// <summary>
    /// The initializer runs before the constructor's body, so the window exists before the camera
    /// and any shader are created.
    /// </summary>
    private readonly TestWindow window = new();
    protected readonly List<string> errors = [];
    protected readonly Camera camera;

    protected DrawingTest()
    {
        // Listening starts first, so that errors during the setup of derived classes are collected
        // too.
        Log.WrittenByMainThread += Listen;
        RenderSettings.Current = new RenderSettings();
        camera = AddCamera("camera");
        camera.GameObject.Tag = Camera.MainTag;
        camera.Transform.Position = new Vector3(0, 3, 0);
        camera.Background = new Color(0.8f, 0.4f, 0.2f);
    }

    public virtual void Dispose()
    {
        // The objects are destroyed while the window still exists and errors are still heard. The
        // window goes last.
        Scenes.DestroyAll();
        RenderLoop.Description = null;
        Log.WrittenByMainThread -= Listen;
        window.Dispose();
        GC.SuppressFinalize(this);
    }

    /// <summary>Selects the game's render pipeline, in place of the engine's default one.</summary>
    protected static RVRenderPipelineAsset UseGamePipeline()
    {
        // The shaders are parsed before the pipeline is selected, so that they can be found by
        // name once it draws.
        foreach (string name in (ReadOnlySpan<string>)["Blit", "CopyDepth", "LutBuilder", "Uber", "Bloom", "SimplePBR"]) ReadShader("RV/Standard/" + name);
        var asset = new RVRenderPipelineAsset { MainLightShadowReslution = 256, CharacterShadowReslution = 256 };
        RenderLoop.Description = asset;
        RenderQuality.GlobalQualityLevel = RenderQuality.High;
        return asset;
    }

    protected static Camera AddCamera(string name)
    {
        var added = new GameObject(name).AddComponent<Camera>();
        added.Clear = CameraClear.SolidColor;
        return added;
    }

    /// <summary>Adds a square that faces the camera and is visible from both sides.</summary>
    protected static MeshRenderer AddSquare(Vector3 place, float size, string shader, Color color)
    {
        var square = new GameObject(shader).AddComponent<MeshRenderer>();
        square.Mesh = BuiltInMeshes.Quad;
        square.SharedMaterial = new Material(Shader.Find(shader)) { Color = color };
        square.SharedMaterial.SetFloat("_Cull", 0);
        square.Transform.Position = place;
        square.Transform.LocalScale = new Vector3(size, size, 1);
        return square;
    }

    protected static Texture2D DrawFrame()
    {
        // This runs scripts as well as rendering, with a time step of 16 milliseconds. The screen
        // can only be read afterwards.
        GameLoop.RunFrame(0.016);
        var picture = new Texture2D(Size, Size);
        picture.ReadFromScreen();
        return picture;
    }

    /// <summary>
    /// The distance spans all four channels, including alpha. A difference in one channel alone may
    /// be up to about 10 of 255 steps.
    /// </summary>
    protected static void AssertNear(Color expected, Color actual) =>
        Assert.True(((Vector4)expected - (Vector4)actual).Length() < 0.04f, $"expected {expected}, found {actual}");

    /// <summary>Loads a shader of the game from its source.</summary>
    /// <param name="name">The path in the shader folder, without the extension.</param>
    protected static Shader ReadShader(string name, [CallerFilePath] string here = "")
    {
        // The compiler fills in the path of the calling source file, and the shader folder is
        // found from there. Callers must therefore be in a folder at the same depth as this one.
        string folder = Path.GetFullPath(Path.Combine(Path.GetDirectoryName(here)!, "../../../game/shaders"));
        string file = Path.Combine(folder, name + ".shader");
        // Includes are resolved from the folder of the shader itself, even if an included file
        // includes another.
        return Shader.Parse(name, File.ReadAllText(file), include => File.ReadAllText(Path.Combine(Path.GetDirectoryName(file)!, include)));
    }

    private void Listen(LogEntry entry)
    {
        if (entry.Level is LogLevel.Error or LogLevel.Exception) errors.Add(entry.Message);
    }
}
