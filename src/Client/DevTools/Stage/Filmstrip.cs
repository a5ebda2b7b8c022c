using System.Collections;
using Engine.Graphics;
using KX.Manager;

namespace KX.Utility;

/// <summary>Combines frames of the running game in one image, to show a movement at a glance.</summary>
[Exposed]
public sealed class Filmstrip : Behaviour
{
    private const int Columns = 4;

    private byte[] pixels = [];
    private int taken;

    /// <summary>
    /// Saves an image composed of <paramref name="moments"/> frames to the folder for the player's screenshots. The frames are spread evenly over
    /// the next <paramref name="seconds"/> of game time.
    /// </summary>
    [Exposed]
    public static void Take(string name, float seconds, int moments)
    {
        var strip = new GameObject(nameof(Filmstrip)).AddComponent<Filmstrip>();
        strip.StartRoutine(strip.Record(name, seconds, moments));
    }

    protected override void OnDestroy() => Time.FrameLength = 0;

    private IEnumerator Record(string name, float seconds, int moments)
    {
        var frame = new Texture2D(Screen.Width, Screen.Height, TextureFormat.Rgb8);
        int rows = (moments + Columns - 1) / Columns;
        pixels = new byte[frame.Width * Columns * frame.Height * rows * 3];
        // A fixed time step, so that slow frames don't skip a moment.
        Time.FrameLength = 1.0 / 30;
        for (double start = Time.GameTime; taken < moments;)
        {
            yield return WaitEndOfFrame.Instance;
            if (Time.GameTime - start < seconds * (taken + 0.5) / moments) continue;
            frame.ReadFromScreen();
            CopyFrame(frame, rows);
        }

        var strip = new Texture2D(frame.Width * Columns, frame.Height * rows, TextureFormat.Rgb8);
        strip.SetData(pixels);
        if (PictureFiles.Find(PictureFiles.Screenshots, name) is { } file) PictureFiles.Save(strip, file);
        Destroy(frame);
        Destroy(GameObject);
    }

    /// <summary>Copies a frame to the next position in the image: in rows of four, from the upper left corner.</summary>
    /// <param name="rows">The number of rows of frames in the image.</param>
    private void CopyFrame(Texture2D frame, int rows)
    {
        int width = frame.Width * 3;
        var (column, row) = (taken % Columns, rows - 1 - (taken / Columns));
        for (int y = 0; y < frame.Height; y++)
            frame.Data.Slice(y * width, width).CopyTo(pixels.AsSpan(((((row * frame.Height) + y) * Columns) + column) * width));
        taken++;
    }
}
