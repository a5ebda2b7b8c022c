/*
 * Plays short films through a VideoPlayer and checks the order of the frames, replay and the
 * handling of bad files. Write encodes a film with VideoWriter into a temporary folder, and the
 * player gets it as a file address. The tests then run frames of the game loop until the awaited
 * state is there or 20 seconds of real time have passed, so a player that never gets there ends in
 * a failed test and not in an endless loop.
 */
using Engine.Graphics;
using Engine.Media;

namespace Engine.Tests.Media;

public sealed class VideoTests : IDisposable
{
    private readonly TemporaryFolder folder = new();

    public void Dispose() => folder.Dispose();

    [Fact]
    public void A_video_shows_its_frames_in_order_and_can_be_replayed()
    {
        Color[] colors = [new(1, 0, 0), new(0, 1, 0), new(0, 0, 1)];
        var player = new GameObject("Player").AddComponent<VideoPlayer>();
        player.Address = $"file://{Write(colors)}";
        var seen = new List<int>();
        int ends = 0;
        player.Ended += () => ends++;
        player.Prepared += player.Play;
        player.Prepare();
        for (double start = Time.RealTime; ends < 2 && Time.RealTime < start + 20;)
        {
            GameLoop.RunFrame(0.01);
            if (player.Texture is null) continue;
            // Starts the film again after it has ended, which is how the count of ends can reach
            // 2.
            if (!player.IsPlaying) player.Play();
            // The upper half is coloured, the lower one black.
            Assert.True(player.Texture.GetPixel(16, 4).R < 0.2f);
            var shown = player.Texture.GetPixel(16, 28);
            // Encoding shifts the colours a little, so a summed difference below 0.5 counts as a
            // match; pure red and pure green are 2 apart. A picture like none of them gives -1,
            // which spoils the expected order.
            int index = Array.FindIndex(colors, color => Math.Abs(color.R - shown.R) + Math.Abs(color.G - shown.G) + Math.Abs(color.B - shown.B) < 0.5f);
            // At 20 pictures per second, one picture lasts for about five game frames of 0.01 s,
            // so only changes are noted.
            if (seen.Count == 0 || seen[^1] != index) seen.Add(index);
        }

        Assert.Equal([0, 1, 2, 0, 1, 2], seen[..6]);
        EngineObject.DestroyNow(player.GameObject);
    }

    [Fact]
    public void A_video_that_ends_early_at_a_damaged_frame_can_be_replayed()
    {
        string file = Write([new(1, 0, 0), new(0, 1, 0), new(0, 0, 1)]);
        byte[] film = File.ReadAllBytes(file);
        // Zeroes bytes inside the last ANMF chunk, which holds the third frame of the WebP
        // animation; the first two frames stay intact.
        film.AsSpan(film.AsSpan().LastIndexOf("ANMF"u8) + 42, 12).Clear();
        File.WriteAllBytes(file, film);
        var player = new GameObject("Player").AddComponent<VideoPlayer>();
        player.Address = $"file://{file}";

        // The second frame, and then the first one again.
        foreach (bool isFirst in (bool[])[false, true])
        {
            bool isShown = false;
            for (double start = Time.RealTime; !isShown && Time.RealTime < start + 20;)
            {
                if (!player.IsPlaying) player.Play();
                GameLoop.RunFrame(0.01);
                // Red above 0.5 means the first frame. The first pass waits for a picture that is
                // not red, the second for red again, which only a replay can bring.
                isShown = player.Texture.OrNull()?.GetPixel(16, 28) is { } shown && shown.R > 0.5f == isFirst;
            }

            Assert.True(isShown);
        }

        EngineObject.DestroyNow(player.GameObject);
    }

    [Fact]
    public void A_video_player_reports_a_missing_or_damaged_video_once_and_can_then_load_another()
    {
        string good = Write([new(1, 0, 0), new(0, 1, 0)]);
        byte[] film = File.ReadAllBytes(good);
        // Damages the first frame.
        film.AsSpan(102, 8).Clear();
        string file = Path.Combine(folder.Path, "other.webp");
        // The missing file has to come first, because the other two cases leave a file at the same
        // path.
        foreach (byte[]? content in (byte[]?[])[null, [.. "No film."u8], film])
        {
            if (content is not null) File.WriteAllBytes(file, content);
            var player = new GameObject("Player").AddComponent<VideoPlayer>();
            player.Address = $"file://{file}";
            int failures = 0;
            player.Failed += () => failures++;
            player.Play();
            for (double start = Time.RealTime; failures == 0 && Time.RealTime < start + 20;) GameLoop.RunFrame(0.01);
            // Further frames after the first report would reveal a second one.
            for (int i = 0; i < 5; i++) GameLoop.RunFrame(0.01);
            Assert.Equal((1, false, null), (failures, player.IsPlaying, player.Texture));

            player.Address = $"file://{good}";
            player.Prepare();
            for (double start = Time.RealTime; !player.Texture && Time.RealTime < start + 20;) GameLoop.RunFrame(0.01);
            Assert.True(player.Texture);
            EngineObject.DestroyNow(player.GameObject);
        }
    }

    /// <summary>
    /// Writes one frame per colour and returns the path of the film. The first 512 pixels are the
    /// lower 16 rows and stay black, so a picture shown upside down is noticed. The file name is
    /// fixed: a second call in the same test replaces the first film.
    /// </summary>
    private string Write(Color[] colors)
    {
        var writer = new VideoWriter(rate: 20, quality: 90);
        foreach (var color in colors)
        {
            var picture = new Texture2D(32, 32);
            picture.SetPixels([.. Enumerable.Range(0, 32 * 32).Select(i => i < 16 * 32 ? new Color32(0, 0, 0) : (Color32)color)]);
            writer.Add(picture);
        }

        string file = Path.Combine(folder.Path, "film.webp");
        File.WriteAllBytes(file, writer.Finish());
        return file;
    }
}
