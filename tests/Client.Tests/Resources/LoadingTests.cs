/*
 * Checks loading through ResourceManager and the level functions of AppFacade.resManager: shared
 * tasks, dependencies, errors, scenes and cancelling. A request is a handle on a task that others
 * may share, so most tests dispose of their requests, let frames run or sweep, and then expect the
 * static task tables and the list of open bundles to be empty. Loads advance only while frames run
 * or a synchronous call waits for them. The last test mixes these operations at random, also from
 * within callbacks.
 */
using Engine.Assets;
using Engine.Tests.Assets;
using Framework;
using KX;

namespace Client.Tests.Resources;

public sealed class LoadingTests : IDisposable
{
    private readonly BundledGame game = new();

    public void Dispose() => game.Dispose();

    [Fact]
    public void Requests_for_the_same_asset_share_one_load_until_the_last_is_disposed_of()
    {
        game.WithText("a.txt").Start();
        var first = ResourceManager.LoadAssetAsync("a.txt", typeof(TextAsset));
        var second = ResourceManager.LoadAssetAsync("a.txt", typeof(TextAsset), cacheTime: 5);
        // The type is part of what identifies a task, so the same path with another type gets a
        // task of its own.
        var other = ResourceManager.LoadAssetAsync("a.txt", typeof(EngineObject));
        Assert.Same(first.task, second.task);
        Assert.NotSame(first.task, other.task);
        int calls = 0;
        first.AddAction(() => calls += 100);
        second.AddAction(() => calls++);
        // Disposing of one request drops its callback but leaves the shared task running for the
        // other. The count below is therefore 1 and not 101.
        first.Dispose();
        Assert.Equal((true, true, "request canceled", 0f, ""), (first.isDone, first.isError, first.error, first.progress, first.path));

        // A synchronous load finishes the asynchronous one that is running.
        using var now = ResourceManager.LoadAsset("a.txt", typeof(TextAsset));
        Assert.Equal("a.txt", Assert.IsType<TextAsset>(now.res).Text);
        Assert.Equal(1, calls);
        // An action added to a finished request runs at once, without waiting for a frame.
        second.AddAction(() => calls++);
        Assert.Equal(2, calls);

        now.Dispose();
        second.Dispose();
        other.WaitForLoad();
        other.Dispose();
        // 16 frames of 0.25 seconds are 4 seconds, less than the cache time of 5, so the task
        // requested with that time remains. The next 16 frames bring the total to 8 seconds, and
        // it goes together with its bundles.
        BundledGame.Run(frames: 16, seconds: 0.25);
        Assert.Single(AssetMananger.taskes);
        BundledGame.Run(frames: 16, seconds: 0.25);
        Assert.Empty(AssetMananger.taskes);
        Assert.Empty(BundleManager.taskes);
        Assert.Empty(game.OpenBundles);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_load_callback_may_dispose_of_other_requests_and_clear_the_memory(bool waits)
    {
        game.WithText("a", "shared").WithText("shared").Start();
        int calls = 0;
        var first = ResourceManager.LoadAssetAsync("a", typeof(TextAsset));
        var second = ResourceManager.LoadAssetAsync("a", typeof(TextAsset));
        // "shared" is a dependency of "a", so this request takes part in the same load as the two
        // above.
        var bundle = ResourceManager.LoadBundleAsync("shared");
        (waits ? bundle : first).AddAction(() =>
        {
            // The callback also disposes of the request that is calling it, and clears the memory
            // while the load may still be in progress.
            foreach (var request in (BaseRequest[])[first, second, bundle]) request.Dispose();
            ResourceManager.ClearMemory();
        });
        // This action is registered but must not run, because the other callback disposes of its
        // request first.
        second.AddAction(() => calls++);
        if (waits)
        {
            // The synchronous load has to deliver its asset even though the callback disposes of
            // all the other requests for it.
            using var now = ResourceManager.LoadAsset("a", typeof(TextAsset));
            Assert.Equal("a", (now.res as TextAsset)?.Text);
        }

        BundledGame.Run(10);
        Assert.Equal(0, calls);
        BundledGame.Sweep();
        Assert.Empty(AssetMananger.taskes);
        Assert.Empty(game.OpenBundles);
    }

    [Fact]
    public void A_bundle_opens_its_dependencies_and_keeps_them_open()
    {
        game.WithText("p", "shared").WithText("q", "shared").WithText("shared", "deep").WithText("deep").Start();
        // Bundle names ignore case and may leave out the extension: "P" opens p.bundle, just as
        // "q.bundle" opens q.bundle.
        var p = ResourceManager.LoadBundleAsync("P");
        var q = ResourceManager.LoadBundle("q.bundle");
        p.WaitForLoad();
        Assert.Equal(["deep.bundle", "p.bundle", "q.bundle", "shared.bundle"], game.OpenBundles.Select(bundle => bundle.Name).Order());
        p.Dispose();
        BundledGame.Sweep();
        // Without p.bundle, the request for "q" still holds q.bundle, shared.bundle and, through
        // the latter, deep.bundle.
        Assert.Equal(3, game.OpenBundles.Count);
        q.Dispose();
        BundledGame.Sweep();
        Assert.Empty(game.OpenBundles);
    }

    [Fact]
    public void Bundles_that_depend_on_each_other_can_be_opened_and_closed()
    {
        game.WithText("ring", "ring2").WithText("ring2", "ring").Start();
        using var ring = ResourceManager.LoadBundle("ring");
        Assert.False(ring.isError);
        // Disposing of it here, before the using does so at the end, allows the test to check that
        // two bundles needing each other don't keep each other open.
        ring.Dispose();
        BundledGame.Sweep();
        Assert.Empty(game.OpenBundles);
    }

    /// <summary>
    /// A message starts with the innermost cause and appends the path of each load that failed
    /// because of it: gone.bundle, then needy.txt.bundle, then needy.txt. A bundle that can't be
    /// opened counts as a missing file, while one that opens without yielding the asset gives
    /// "asset not exist".
    /// </summary>
    [Theory]
    [InlineData("missing.txt", "file not exist, path:missing.txt.bundle, path:missing.txt")]
    [InlineData("needy.txt", "file not exist, path:gone.bundle, path:needy.txt.bundle, path:needy.txt")]
    [InlineData("a.txt:other", "asset not exist, path:a.txt:other")]
    [InlineData("", "file not exist, path:")]
    [InlineData("../outside.txt", "file not exist, path:../outside.txt.bundle, path:../outside.txt")]
    [InlineData("half.txt", "file not exist, path:half.txt.bundle, path:half.txt")]
    [InlineData("damaged.txt", "asset not exist, path:damaged.txt")]
    public void A_failed_load_returns_its_error_and_leaves_no_tasks(string path, string error)
    {
        // The long text makes the bundle of "damaged.txt" large enough that it can still be opened
        // when half of it is cut off, so that only reading the asset fails.
        game.WithText("a.txt").WithText("needy.txt", "gone").WithText("half.txt")
            .With("damaged.txt", null, TestBundles.Text("damaged", string.Join(' ', Enumerable.Range(0, 1000)))).Start();
        // This file does exist, next to the folder of the bundles, but a path leading out of that
        // folder is reported as missing.
        File.WriteAllText(game.PathOf("../outside.txt.bundle"), "");
        Cut("half.txt.bundle", 40);
        Cut("damaged.txt.bundle", (int)new FileInfo(game.PathOf("damaged.txt.bundle")).Length / 2);

        string told = "";
        // The synchronous load comes second and has to fail with the same error, so the first
        // failure must not leave a task or a result behind.
        foreach (bool async in (bool[])[true, false])
        {
            var request = async ? ResourceManager.LoadAssetAsync(path, typeof(TextAsset)) : ResourceManager.LoadAsset(path, typeof(TextAsset));
            request.AddAction(() => told = request.error);
            Assert.True(TemporaryGame.RunUntil(() => request.isDone));
            Assert.Equal((true, null, error, error), (request.isDone, request.res, request.error, told));
            Assert.Contains(error, game.Errors);
            request.Dispose();
            BundledGame.Sweep();
            Assert.Empty(AssetMananger.taskes);
            Assert.Empty(BundleManager.taskes);
        }
    }

    [Fact]
    public void A_prefab_that_was_missing_can_be_loaded_after_it_was_added()
    {
        game.Start();
        Assert.True(ResourceManager.InstantiateAsync("lamp.prefab").isError);
        Assert.True(ResourceManager.LoadAssetAsync("lamp.prefab", typeof(GameObject)).isError);
        // The bundle is written after Start has saved the manifest, so the prefab has to load
        // without an entry there.
        game.With("lamp.prefab", null, TestBundles.Template(new GameObject("lamp", new Transform())));
        // 1.25 seconds of game time pass before the next attempt. The failed requests are not
        // disposed of.
        BundledGame.Run(frames: 5, seconds: 0.25);
        Assert.NotNull(ResourceManager.Instantiate("lamp.prefab"));
    }

    [Fact]
    public void Releasing_a_destroyed_task_logs_an_error_and_changes_nothing()
    {
        game.Start();
        var task = BundleTask.Create("b");
        task.Release();
        // The first release already destroyed the task. This one must only log, and leave the
        // count at 0 instead of taking it to -1.
        task.Release();
        Assert.Equal(0, task.refCount);
        Assert.Equal(["task b is already destroyed!!!"], game.Errors);
    }

    [Fact]
    public void A_level_replaces_the_previous_one_unless_it_is_additive_or_fails_to_load()
    {
        game.With("level/one/one.scene", null, TestBundles.Scene("one", new GameObject("here", new Transform())))
            .With("level/two/two.scene", null, TestBundles.Scene("two", new GameObject("there", new Transform()))).Start();
        Load("one", additive: false);
        var kept = ResourceManager.LoadBundle("level/one/one.scene");
        // Hands the request over to the manager, which disposes of it when a level replaces the
        // current one. The checks of kept.disposed below show which loads count as a replacement.
        AppFacade.resManager.DisposeOnChangeScene(kept);

        // A level that can't be loaded gives a request with an error, whereas an empty name gives
        // no request at all.
        var failing = AppFacade.resManager.LoadLevel("none")!;
        Assert.Equal((true, false), (failing.isError, kept.disposed));
        failing.Dispose();
        Assert.Null(AppFacade.resManager.LoadLevel(""));

        Load("two", additive: true);
        Assert.False(kept.disposed);
        Assert.Equal(["one", "two"], Scenes.Loaded.Select(scene => scene.Name));
        AppFacade.resManager.UnloadLevel("one");
        BundledGame.Run(3);
        // "two" is already loaded as an addition. Loading it again as a replacement must leave one
        // scene and one open bundle, not two.
        Load("two", additive: false);
        Assert.True(kept.disposed);
        BundledGame.Sweep();
        Assert.Equal(["two"], Scenes.Loaded.Select(scene => scene.Name));
        Assert.Single(game.OpenBundles);

        static void Load(string level, bool additive)
        {
            var request = AppFacade.resManager.LoadLevel(level, additive)!;
            // Progress is compared with its value after the previous frame, so it may stand still
            // but never fall or exceed 1.
            for (float last = 0; !request.isDone; last = request.progress)
            {
                Assert.InRange(request.progress, last, 1);
                BundledGame.Run();
            }

            Assert.Equal("", request.error);
        }
    }

    [Fact]
    public void A_level_added_while_another_finishes_loading_stays_loaded()
    {
        game.With("level/one/one.scene", null, TestBundles.Scene("one", new GameObject("here", new Transform())))
            .With("level/two/two.scene", null, TestBundles.Scene("two", new GameObject("there", new Transform()))).Start();
        var first = AppFacade.resManager.LoadLevel("one")!;
        while (Scenes.Get("one") is null) BundledGame.Run();
        // The scene exists before its request is done. The second level is added in just this gap,
        // where finishing the first, which replaces other levels, could wrongly remove it.
        Assert.False(first.isDone);
        var second = AppFacade.resManager.LoadLevel("two", additive: true)!;
        second.WaitForLoad();

        while (!first.isDone) BundledGame.Run();
        BundledGame.Sweep();
        Assert.False(second.disposed);
        Assert.Equal(2, game.OpenBundles.Count);
    }

    [Fact]
    public void A_level_cancelled_while_it_loads_leaves_no_scene_or_bundle()
    {
        game.With("level/one/one.scene", null, TestBundles.Scene("one", new GameObject("here", new Transform()))).Start();
        // Each round cancels the load one frame later than the round before, starting with no
        // frame at all, so that every stage of loading is interrupted once. The loop ends when a
        // load finishes before it can be cancelled.
        for (int frames = 0; ; frames++)
        {
            var request = AppFacade.resManager.LoadLevel("one", additive: true)!;
            BundledGame.Run(frames);
            if (request.isDone) break;
            // Even rounds cancel through the request, odd ones through the name of the level.
            if (frames % 2 == 0) request.Dispose();
            else AppFacade.resManager.UnloadLevel("one");
            BundledGame.Run(5);
            Assert.Null(Scenes.Get("one"));
            BundledGame.Sweep();
            Assert.Empty(game.OpenBundles);
        }
    }

    /// <summary>Loads, disposes of requests and clears the memory at random, also from callbacks of other requests.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void Each_load_callback_runs_once_unless_its_request_is_disposed_of_first(int seed)
    {
        string[] paths = ["a", "b", "c", "lamp.prefab"];
        game.WithText("a", "shared").WithText("b", "shared", "c").WithText("c").WithText("shared")
            .With("lamp.prefab", ["shared"], TestBundles.Template(new GameObject("lamp", new Transform()))).Start();
        var random = new Random(seed);
        var held = new List<Held>();
        // Keeps the number of calls at the time of disposal, to show at the end that no callback
        // ran afterwards.
        var disposed = new List<(Held One, int Calls)>();
        int depth = 0;
        for (int step = 0; step < 500; step++)
        {
            Act();
            if (random.Next(3) == 0) BundledGame.Run();
        }

        // Requests still held must finish without further actions, each with exactly one call and
        // no error.
        Assert.True(TemporaryGame.RunUntil(() => held.TrueForAll(static one => one.Request.isDone)));
        Assert.All(held, static one => Assert.Equal((1, ""), (one.Calls, one.Request.error)));
        Assert.All(disposed, static entry => Assert.Equal(entry.Calls, entry.One.Calls));
        while (held.Count > 0) Dispose(held[^1]);
        Assert.Empty(game.Errors);
        BundledGame.Sweep();
        Assert.Empty(AssetMananger.taskes);
        Assert.Empty(BundleManager.taskes);
        Assert.Empty(game.OpenBundles);

        void Act()
        {
            // Keeps the number of held requests small, so that tasks are released and loaded again
            // throughout the run.
            if (held.Count > 5) Dispose(OneOfTheLast());
            string path = paths[random.Next(paths.Length)];
            // Cases 5 to 7 need a held request. Without one, no case matches and the step does
            // nothing.
            switch (random.Next(9))
            {
                case 0 or 1:
                    // EngineObject fits both the texts and the prefab, so any of the paths can be
                    // loaded with it.
                    Hold(ResourceManager.LoadAssetAsync(path, typeof(EngineObject)));
                    break;
                case 2:
                    var now = ResourceManager.LoadAsset(path, typeof(EngineObject));
                    Assert.NotNull(now.res);
                    Hold(now);
                    break;
                case 3:
                    Hold(ResourceManager.LoadBundleAsync(path));
                    break;
                case 4:
                    Hold(ResourceManager.InstantiateAsync("lamp.prefab"));
                    break;
                case 5 when held.Count > 0:
                    var waited = OneOfTheLast().Request;
                    waited.WaitForLoad();
                    Assert.True(waited.isDone);
                    break;
                case 6 or 7 when held.Count > 0:
                    Dispose(OneOfTheLast());
                    break;
                case 8:
                    ResourceManager.ClearMemory();
                    break;
            }
        }

        // Picks one of the last four at most. With two held, the index from the end is 1 or 2. The
        // list must not be empty.
        Held OneOfTheLast() => held[^random.Next(1, Math.Min(held.Count, 4) + 1)];

        void Hold(BaseRequest request)
        {
            var one = new Held(request);
            // The request is added to the list before its action, since the action runs at once if
            // the request is already done, and may itself dispose of this request.
            held.Add(one);
            request.AddAction(() =>
            {
                Assert.True(request.isDone);
                one.Calls++;
                // An action may finish other loads, whose callbacks act in turn. This limits the
                // nesting to four levels that act; deeper ones only count their call.
                if (depth > 3) return;
                depth++;
                for (int i = random.Next(4); i > 0; i--) Act();
                depth--;
            });
        }

        void Dispose(Held one)
        {
            held.Remove(one);
            // An instantiated object is destroyed in place of disposing of its request, which has
            // to release the task just as well.
            if (one.Request.gameObject is { } made && one.Request.task is InstantiateTask) EngineObject.Destroy(made);
            else one.Request.Dispose();
            disposed.Add((one, one.Calls));
        }
    }

    /// <summary>
    /// A class rather than a struct, so the count raised by the callback is visible through both
    /// lists.
    /// </summary>
    private sealed record Held(BaseRequest Request)
    {
        public int Calls { get; set; }
    }

    /// <summary>
    /// Shortens a bundle that was already written, keeping its first bytes. The length must be
    /// below the size of the file, since SetLength would otherwise extend it.
    /// </summary>
    private void Cut(string bundle, int length)
    {
        using var file = File.OpenWrite(game.PathOf(bundle));
        file.SetLength(length);
    }
}
