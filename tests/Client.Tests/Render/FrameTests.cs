using Client.Tests.Core;
using Engine.Input;
using KX;

namespace Client.Tests.Render;

/// <summary>The frames of the sample game, with all that they draw.</summary>
[Collection(typeof(PackedGames))]
public sealed class FrameTests : IDisposable
{
    /// <summary>What a script's message to the client takes, which is new each time, since whoever gets it may keep it. Two waits of the folk take less.</summary>
    private const int MessageSize = 56;

    private readonly GameInFolder game = new(hasManagerObject: false);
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
    public void They_allocate_nothing_but_messages_and_waits_of_scripts()
    {
        Assert.True(GameInFolder.RunUntil(static () => Scenes.Get("login") is { IsLoaded: true } && PackedGame.IsSceneReady()));
        AssertAllocated(MessageSize, "title");
        foreach (string scene in new[] { "world", "vaults" })
        {
            PackedGame.Open(scene);
            Assert.True(GameInFolder.RunUntil(PackedGame.IsSceneReady));
            AssertAllocated(MessageSize, $"{scene}, standing");

            // There and back again: what is seen for the first time does take memory.
            InputFeed.Press(Key.D);
            for (int i = 0; i < 30; i++) GameLoop.RunFrame(0.1);
            InputFeed.Release(Key.D);
            InputFeed.Press(Key.A);
            AssertAllocated(MessageSize, $"{scene}, walking");
            InputFeed.Release(Key.A);
        }
    }

    /// <summary>Asks for a second of such frames. Before it, things may be used for the first time, and those of the last scene be given back.</summary>
    private static void AssertAllocated(long most, string doing)
    {
        var larger = new List<long>();
        for (int frames = 0, inRow = 0; inRow < 60; frames++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            GameLoop.RunFrame(0.016);
            long allocated = GC.GetAllocatedBytesForCurrentThread() - before;
            inRow = allocated <= most ? inRow + 1 : 0;
            if (allocated > most) larger.Add(allocated);
            Assert.True(frames < 400, $"{doing}: {string.Join(' ', larger)}");
        }
    }
}
