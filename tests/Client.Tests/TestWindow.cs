using Engine.Graphics;
using Engine.Rendering;

namespace Client.Tests;

/// <summary>A small window shared by all rendering tests, which don't run in parallel.</summary>
internal sealed class TestWindow : IDisposable
{
    public const int Size = 64;

    private static Window? window;

    public TestWindow()
    {
        if (window is null)
        {
            window = new Window("Test", Size, Size);
            RenderLoop.Start(window);
        }

        window.MakeCurrent();
        // Tests of games without a window set other sizes.
        GraphicsDevice.SetScreenSize(Size, Size);
        GraphicsDevice.IsReady = true;
    }

    /// <summary>Releases the graphics context, since the next test may run on another thread.</summary>
    public void Dispose()
    {
        GraphicsDevice.IsReady = false;
        // A software renderer that still compiles shaders on its own thread would crash when the process exits after the last test.
        GraphicsDevice.Finish();
        window!.ReleaseContext();
    }
}
