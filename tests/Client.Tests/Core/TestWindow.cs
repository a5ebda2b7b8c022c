using Engine.Graphics;
using Engine.Rendering;

namespace Client.Tests.Core;

/// <summary>The one small window of all tests that draw. It is there for one test at a time.</summary>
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
        GraphicsDevice.IsReady = true;
    }

    /// <summary>The next test may run on another thread, where this context is not at home.</summary>
    public void Dispose()
    {
        GraphicsDevice.IsReady = false;
        window!.ReleaseContext();
    }
}
