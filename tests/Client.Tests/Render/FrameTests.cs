using Engine.Input;
using KX;

namespace Client.Tests.Render;

/// <summary>Measures the memory that frames of the sample game allocate.</summary>
[Collection(typeof(PackedGames))]
public sealed class FrameTests : IDisposable
{
    /// <summary>
    /// The allocation limit: a few sounds and script messages, which aren't reused because their receivers may keep them. 18 bytes per frame
    /// are too much.
    /// </summary>
    private const int MaxBytesPerSecond = 1024;

    private readonly TemporaryGame game = new(hasManagerObject: false);
    private readonly TestWindow window = new();

    public FrameTests(PackedGame packed)
    {
        packed.Use();
        new GameObject("start").AddComponent<GlobalGenerator>();
    }

    public void Dispose()
    {
        game.Dispose();
        window.Dispose();
    }

    [Fact]
    public void The_sample_game_allocates_at_most_a_kilobyte_per_second()
    {
        Assert.True(TemporaryGame.RunUntil(static () => Scenes.Get("login") is { IsLoaded: true } && PackedGame.IsSceneReady()));
        AssertAllocated("title");
        foreach (string scene in new[] { "world", "vaults" })
        {
            PackedGame.Open(scene);
            Assert.True(TemporaryGame.RunUntil(PackedGame.IsSceneReady));
            AssertAllocated($"{scene}, standing");

            // There and back again, since objects that are visible for the first time do allocate.
            InputFeed.Press(Key.D);
            for (int i = 0; i < 30; i++) GameLoop.RunFrame(0.1);
            InputFeed.Release(Key.D);
            InputFeed.Press(Key.A);
            AssertAllocated($"{scene}, walking");
            InputFeed.Release(Key.A);
        }
    }

    /// <summary>
    /// Runs frames until the allocations of the last second are within the limit. Fails after 600 frames. The first ones may allocate more, since
    /// they use objects for the first time.
    /// </summary>
    private static void AssertAllocated(string doing)
    {
        long[] second = new long[60];
        for (int frame = 0; frame < second.Length || second.Sum() > MaxBytesPerSecond; frame++)
        {
            Assert.True(frame < 600, $"{doing}: {string.Join(' ', second)}");
            long before = GC.GetAllocatedBytesForCurrentThread();
            GameLoop.RunFrame(0.016);
            second[frame % second.Length] = GC.GetAllocatedBytesForCurrentThread() - before;
        }
    }
}
