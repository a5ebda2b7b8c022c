/*
 * Measures whole frames in which one visible label gets a new text. Open lays out 1,000 labels in
 * ten columns, and Frame walks through the first 500 of them, one per call, with ticks as its
 * position.
 */
using BenchmarkDotNet.Attributes;
using Engine.Graphics;
using Engine.Rendering;
using Engine.UI;
using Engine.UI.Theming;

namespace Bench;

/// <summary>A frame with 500 visible labels, one of which changes, until the GPU has finished. Another 500 are outside the window.</summary>
public class LabelBenchmark
{
    private const int Count = 1000;

    private readonly Label[] labels = new Label[Count];
    private int ticks;

    [GlobalSetup]
    public void Open()
    {
        Environment.SetEnvironmentVariable("SDL_VIDEODRIVER", "offscreen");
        RenderLoop.Start(new Window("Bench", 1280, 720));
        var root = Widgets.Create("Canvas", null, typeof(Canvas));
        for (int i = 0; i < Count; i++)
        {
            labels[i] = Widgets.Text($"Ability {i}", root);
            var rect = labels[i].RectTransform;
            rect.AnchorMin = rect.AnchorMax = Vector2.Zero;
            rect.SizeDelta = new Vector2(120, 20);
            // Rows are 14.4 apart, so row 49 is at 713.6 and row 50 at 728, beyond the window's
            // height of 720.
            rect.AnchoredPosition = new Vector2(64 + (i % 10 * 128), 8 + (i / 10 * 14.4f));
        }
    }

    [Benchmark]
    public void Frame()
    {
        labels[ticks % 500].Text = $"Ability {ticks++}";
        GameLoop.RunFrame(0.016);
        // Waits for the GPU, so that its work counts in this call.
        GraphicsDevice.Gl.Finish();
    }
}
