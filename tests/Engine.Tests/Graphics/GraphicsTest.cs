using Engine.Graphics;
using Engine.Rendering;

namespace Engine.Tests.Graphics;

/// <summary>Base class of rendering tests. All share one offscreen window.</summary>
public abstract class GraphicsTest : IDisposable
{
    protected const int Size = 64;

    /// <summary>An unlit shader with a single colour.</summary>
    private const string Flat = """
        properties
        {
            color _Color = 1 1 1 1
            instanced float _Bright = 1
            float _SrcBlend = 1
            float _DstBlend = 0
            float _ZWrite = 1
        }

        pass "UniversalForward"
        {
            blend _SrcBlend _DstBlend
            zwrite _ZWrite

            vertex
            {
                void main()
                {
                    gl_Position = toClip(toWorld(vertexPosition));
                }
            }

            fragment
            {
                out vec4 color;

                void main()
                {
                    color = vec4(_Color.rgb * _Bright, _Color.a);
                }
            }
        }
        """;

    /// <summary>The shared window. <see cref="Window.Main"/> may be another window or null, since other tests open and close windows.</summary>
    protected static Window? SharedWindow { get; private set; }

    private readonly List<string> errors = [];

    protected GraphicsTest()
    {
        Log.Written += Listen;
        if (SharedWindow is null)
        {
            SharedWindow = new Window("Test", Size, Size);
            GraphicsDevice.Start(SharedWindow.GetProcAddress, Size, Size);
        }

        SharedWindow.MakeCurrent();
        GraphicsDevice.SetScreenSize(Size, Size);
    }

    protected IReadOnlyList<string> Errors => errors;

    public virtual void Dispose()
    {
        Scenes.DestroyAll();
        // A software renderer that still compiles shaders on its own thread would crash when the process exits after the last test.
        GraphicsDevice.Finish();
        Log.Written -= Listen;
        GC.SuppressFinalize(this);
    }

    protected static Material FlatMaterial(Color color) => new(Shader.Find("Test/Flat") ?? Shader.Parse("Test/Flat", Flat, static _ => null)) { Color = color };

    /// <summary>Runs commands that draw into a render target, and reads it back.</summary>
    protected static Texture2D Draw(CommandBuffer commands, RenderTexture target)
    {
        GraphicsDevice.Run(commands);
        var picture = new Texture2D(target.Width, target.Height);
        picture.ReadFrom(target);
        return picture;
    }

    /// <summary>Renders all cameras to the window, and reads it back.</summary>
    protected static Texture2D DrawFrame()
    {
        RenderLoop.Render();
        var picture = new Texture2D(Size, Size);
        picture.ReadFromScreen();
        Drawing.EndFrame();
        return picture;
    }

    protected static void AssertColor(Color expected, Texture2D picture, int x, int y, float tolerance = 0.02f)
    {
        var found = picture.GetPixel(x, y);
        Assert.True(((Vector4)expected - (Vector4)found).Length() <= tolerance, $"At ({x}, {y}): expected {expected}, found {found}.");
    }

    private void Listen(LogEntry entry)
    {
        if (entry.Level is LogLevel.Error or LogLevel.Exception) errors.Add(entry.Message);
    }
}
