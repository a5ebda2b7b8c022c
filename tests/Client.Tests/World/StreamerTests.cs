/*
 * Moves a hero along a row of five sub-scenes and checks which of them a Streamer loads, by
 * distance or by grid cell. The constructor registers their bundles and describes them in `split`,
 * which CreateLevel copies into a level with a Streamer. Tests then either call Enter, which
 * starts the game and instantiates that level, or pack it into a scene and load this with
 * StreamLoadLevel. Bundles are registered before the game starts. Parts reads the result from the
 * loaded scenes.
 */
using Client.Tests.Resources;
using DynamicScene;
using Engine.Tests.Assets;
using KX;
using KX.Core;
using KX.Game;
using KX.Manager;

namespace Client.Tests.World;

public sealed class StreamerTests : IDisposable
{
    private const int Size = 60;

    private readonly BundledGame game = new();
    private readonly SceneCollection split = new() { sectionID = 1, xSize = Size, zSize = Size };

    /// <summary>Creates five sub-scenes in a row along x. Part 2 has no bundle, and the scene of part 3 contains a wrong section id.</summary>
    public StreamerTests()
    {
        for (int i = 0; i < 5; i++)
        {
            var top = new GameObject($"top {i}", new Transform());
            (top.AddComponent<SceneSplitInfo>().id, top.GetComponent<SceneSplitInfo>()!.sectionID) = (StreamerUtility.GetPosID(i, 0, 0), i == 3 ? 9 : 1);
            if (i != 2) game.With($"level/part{i}/part{i}.scene", null, TestBundles.Scene($"part{i}", top));
        }

        // Part i covers x from i * 60 to (i + 1) * 60. It is loaded within 30 of its edge and
        // unloaded beyond 50; in between it stays as it is.
        split.sceneData = [.. Enumerable.Range(0, 5).Select(i => new SceneData
        {
            id = StreamerUtility.GetPosID(i, 0, 0),
            sceneType = 2,
            sceneName = $"part{i}.scene",
            posX = i,
            minX = i * Size,
            maxX = (i + 1) * Size,
            maxZ = Size,
            LoadDistance = 30,
            UnLoadDistance = 50,
        })];
    }

    public void Dispose() => game.Dispose();

    [Fact]
    public void Sub_scenes_are_loaded_and_unloaded_by_distance()
    {
        var body = Enter(useDistance: true);
        AssertPartsAt(10, ["part0"]);
        AssertPartsAt(40, ["part0", "part1"]);
        // Part 0 is 40 away, too far to be loaded but too near to be unloaded; at 115 it is 55
        // away and goes. At 270 the edge of part 3 is exactly 30 away, which still counts as near.
        AssertPartsAt(100, ["part0", "part1"]);
        AssertPartsAt(115, ["part1"]);
        AssertPartsAt(270, ["part3", "part4"]);
        // After the sweep only the bundles of the two loaded parts may be open.
        BundledGame.Sweep();
        Assert.Equal(2, game.OpenBundles.Count);

        // The sub-scenes around a position that the player leaves at once must not stay loaded.
        body.Position = new Vector3(10, 0, 30);
        // Lets the loads around x 10 begin, but does not wait for their end.
        BundledGame.Run(1);
        AssertPartsAt(270, ["part3", "part4"]);

        void AssertPartsAt(float x, string[] expected)
        {
            body.Position = new Vector3(x, 0, 30);
            BundledGame.AssertLoaded(expected, Parts);
        }
    }

    /// <summary>All positions are in the second cell, so that the first sub-scene is loaded and unloaded by its distance alone.</summary>
    [Fact]
    public void An_unloaded_sub_scene_is_loaded_again_when_the_player_returns_without_leaving_the_grid_cell()
    {
        // Must come before Enter, which copies `split` into the level.
        foreach (var scene in split.sceneData) scene.sceneType = 0;
        var body = Enter(useDistance: true);
        // Part 0 is 5, 58 and 25 away in turn, so it is loaded, unloaded and loaded again.
        foreach (var (x, expected) in ((float, string[])[])[(65, ["part0", "part1"]), (118, ["part1"]), (85, ["part0", "part1"])])
        {
            body.Position = new Vector3(x, 0, 30);
            BundledGame.AssertLoaded(expected, Parts);
        }
    }

    [Fact]
    public void Sub_scenes_in_the_grid_cells_around_the_player_do_not_wait_for_one_that_is_not_downloaded_yet()
    {
        // Without distances, the hero's cell and its direct neighbours are wanted: x 10 is in cell
        // 0 and needs parts 0 and 1, x 150 in cell 2 needs 1 to 3, and x 290 in cell 4 needs 3 and
        // 4.
        var body = Enter(useDistance: false);
        BundledGame.AssertLoaded(["part0", "part1"], Parts);

        // Cells that the player has left, or that are still being downloaded, don't hold up others.
        body.Position = new Vector3(150, 0, 30);
        BundledGame.Run();
        body.Position = new Vector3(290, 0, 30);
        BundledGame.AssertLoaded(["part3", "part4"], Parts);
        body.Position = new Vector3(150, 0, 30);
        BundledGame.AssertLoaded(["part1", "part3"], Parts);
        // In this mode a part without a bundle is simply waited for, so it must not be reported as
        // an error.
        Assert.DoesNotContain(game.Errors, static error => error.Contains("part2"));
    }

    [Fact]
    public void A_streamed_level_is_done_when_all_nearby_sub_scenes_are_loaded_or_failed()
    {
        game.With("level/whole/whole.scene", null, TestBundles.Scene("whole", CreateLevel(useDistance: true))).Start();
        Assert.Equal((0f, false), (Streamer.Progress, Streamer.IsAllDone));
        var body = CreateHero();
        // Inside part 2 and exactly 30 from parts 1 and 3, so all three are needed: one loads
        // well, one has no bundle, and one has the wrong section id.
        body.Position = new Vector3(150, 0, 30);

        var request = AppFacade.resManager.StreamLoadLevel("whole", additive: true)!;
        for (float last = 0; !request.isDone; last = request.progress)
        {
            Assert.InRange(request.progress, last, 1);
            BundledGame.Run();
        }

        Assert.Equal(["part1", "part3"], Parts());
        Assert.Equal(1, request.progress);
        Assert.Contains(game.Errors, error => error.Contains("part2"));
        // The scene itself is loaded, but the search for its SceneSplitInfo fails because of the
        // section id 9. The number is the id of the position (3, 0, 0).
        Assert.Contains("The sub-scene part3.scene has no SceneSplitInfo with the id 12288.", game.Errors);
    }

    [Fact]
    public void A_streamed_level_without_a_streamer_is_done_when_its_scene_is_loaded()
    {
        game.With("level/plain/plain.scene", null, TestBundles.Scene("plain", new GameObject("top", new Transform()))).Start();
        var request = AppFacade.resManager.StreamLoadLevel("plain", additive: true)!;
        // The result can be ignored, because the next line checks isDone again.
        TemporaryGame.RunUntil(() => request.isDone);
        Assert.Equal((true, false), (request.isDone, request.isError));
    }

    [Fact]
    public void Unloading_a_streamed_level_also_unloads_its_sub_scenes_and_bundles()
    {
        game.With("level/whole/whole.scene", null, TestBundles.Scene("whole", CreateLevel(useDistance: true))).Start();
        CreateHero().Position = new Vector3(10, 0, 30);
        AppFacade.resManager.StreamLoadLevel("whole", additive: true);
        BundledGame.AssertLoaded(["part0"], Parts);

        // Only the level is named here; its parts and all bundles must follow through the frames
        // and the sweep below.
        AppFacade.resManager.UnloadLevel("whole");
        BundledGame.Run(5);
        BundledGame.Sweep();
        Assert.Empty(game.OpenBundles);
        Assert.Empty(Parts());
    }

    private Transform Enter(bool useDistance)
    {
        game.Start();
        var body = CreateHero();
        // The hero is in place before the level exists, so streaming begins at x 10 and not at the
        // origin.
        body.Position = new Vector3(10, 0, 30);
        var level = GameObject.Instantiate(CreateLevel(useDistance));
        GameObject.KeepAcrossScenes(level);
        return body;
    }

    private GameObject CreateLevel(bool useDistance)
    {
        var level = new GameObject("level", new Transform());
        var collection = level.AddComponent<SceneCollection>();
        collection.Copy(split);
        var streamer = level.AddComponent<Streamer>();
        (streamer.sceneCollection, streamer.UseDistance, streamer.positionCheckTime) = (collection, useDistance, 0);
        // These ranges count cells, not metres: 1 adds the direct neighbours. As both are equal, a
        // cell that is no longer to be loaded is also to be unloaded.
        streamer.loadingRange = streamer.deloadingRange = new Vector3(1);
        return level;
    }

    private static Transform CreateHero() => HeroTransforms.Agent = new GameObject("hero").Transform;

    /// <summary>
    /// Sorted, so that the order in which scenes finish loading does not matter. The scene of the
    /// level itself is left out.
    /// </summary>
    private static string[] Parts() => [.. Scenes.Loaded.Select(scene => scene.Name).Where(name => name.StartsWith("part", StringComparison.Ordinal)).Order()];
}
