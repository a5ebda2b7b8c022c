using System.Collections.Concurrent;
using SkiaSharp;

namespace Engine.Media;

/// <summary>A decoded frame of a video: its pixels from the bottom row, its duration, and whether it is the last before the loop restarts.</summary>
internal readonly record struct VideoFrame(byte[] Pixels, float Seconds, bool IsLast);

/// <summary>Decodes an animated WebP video in a loop, on a background thread that stays a few frames ahead.</summary>
internal sealed class VideoReader : IDisposable
{
    private const int Ahead = 3;

    private readonly SKCodec codec;
    private readonly SKImageInfo layout;
    private readonly BlockingCollection<VideoFrame> queue = new(Ahead);
    private readonly ConcurrentBag<byte[]> spare = [];
    private readonly CancellationTokenSource end = new();

    /// <summary>Starts decoding. Throws an <see cref="InvalidDataException"/> when the file is not an image in a supported format.</summary>
    public VideoReader(ReadOnlySpan<byte> file)
    {
        codec = SKCodec.Create(SKData.CreateCopy(file)) ?? throw new InvalidDataException("It is not an animated WebP image.");
        layout = new SKImageInfo(codec.Info.Width, codec.Info.Height, SKColorType.Rgba8888, SKAlphaType.Premul);
        new Thread(Decode) { IsBackground = true, Name = "Video decoder" }.Start();
    }

    public int Width => layout.Width;

    public int Height => layout.Height;

    /// <summary>Whether all frames before a damaged one were taken. A video without damage repeats endlessly.</summary>
    public bool IsOver => queue.IsCompleted;

    public bool TryTake(out VideoFrame frame) => queue.TryTake(out frame);

    /// <summary>Returns the pixel buffer of a frame that is no longer needed, so that the decoder can reuse it.</summary>
    public void Return(VideoFrame frame) => spare.Add(frame.Pixels);

    public void Dispose() => end.Cancel();

    private void Decode()
    {
        using var canvas = new SKBitmap(layout);
        var frames = codec.FrameInfo;
        int count = Math.Max(1, frames.Length);
        try
        {
            for (int i = 0; ; i = (i + 1) % count)
            {
                // Most frames store only the difference from the previous one.
                var options = i == 0 ? new SKCodecOptions(0) : new SKCodecOptions(i, i - 1);
                var result = codec.GetPixels(layout, canvas.GetPixels(), options);
                if (result != SKCodecResult.Success)
                {
                    Log.Warning($"A video stops at frame {i}, which can't be decoded: {result}");
                    return;
                }

                byte[] pixels = spare.TryTake(out byte[]? old) ? old : new byte[layout.BytesSize];
                var rows = canvas.GetPixelSpan();
                for (int y = 0; y < layout.Height; y++)
                    rows.Slice(y * layout.RowBytes, layout.RowBytes).CopyTo(pixels.AsSpan((layout.Height - 1 - y) * layout.RowBytes));
                queue.Add(new VideoFrame(pixels, frames.Length > 0 ? frames[i].Duration / 1000f : 0, i == count - 1), end.Token);
            }
        }
        catch (OperationCanceledException)
        {
            // The video was closed.
        }
        finally
        {
            queue.CompleteAdding();
            codec.Dispose();
        }
    }
}
