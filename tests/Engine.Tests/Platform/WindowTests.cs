/*
 * Opens windows and checks their drawing surface and their shutdown: one test draws and reads back
 * a pixel after a resize, the other disposes a window while a thread still works in a context
 * shared with it.
 */
using Silk.NET.OpenGL;

namespace Engine.Tests.Platform;

public sealed class WindowTests
{
    [Fact]
    public void An_offscreen_window_can_be_drawn_into_and_resized()
    {
        using var window = new Window("Test", 320, 200);
        var gl = GL.GetApi(window.GetProcAddress);
        Assert.True(gl.GetInteger(GetPName.MajorVersion) * 10 + gl.GetInteger(GetPName.MinorVersion) >= 43);

        int resizes = 0;
        window.Resized += () => resizes++;
        window.SetSize(400, 300);
        Assert.Equal((400, 300, 1), (window.Width, window.Height, resizes));
        // Pixel (399, 299) is the last one of the 400 x 300 surface and lay outside the old 320 x
        // 200.
        Assert.Equal([30, 60, 90], DrawCorner(gl, 399, 299));
        window.Swap();
    }

    [Fact]
    public void Closing_a_window_waits_for_work_in_its_shared_contexts()
    {
        using var window = new Window("Test", 64, 64);
        var context = window.Share()!;
        using var begun = new ManualResetEventSlim();
        bool isDone = false;
        var thread = new Thread(() => context.TryRun(() =>
        {
            // Dispose must begin only once this work is running. The sleep then leaves isDone
            // false unless Dispose waits for it.
            begun.Set();
            Thread.Sleep(50);
            isDone = true;
        }));
        thread.Start();
        begun.Wait();
        window.Dispose();
        Assert.True(isDone);
        Assert.False(context.TryRun(static () => { }));
        thread.Join();
    }

    private static byte[] DrawCorner(GL gl, int x, int y)
    {
        gl.ClearColor(30 / 255f, 60 / 255f, 90 / 255f, 1);
        gl.Clear(ClearBufferMask.ColorBufferBit);
        byte[] pixel = new byte[3];
        gl.ReadPixels<byte>(x, y, 1, 1, PixelFormat.Rgb, PixelType.UnsignedByte, pixel.AsSpan());
        return pixel;
    }
}
