/*
 * Tests the request classes directly, with bundle requests built by hand from file paths instead
 * of through ResourceManager. A test adds its bundles, starts the game, links and starts requests,
 * and then runs frames until they are done, after which it compares states, errors and results.
 * The cases cover long and circular dependencies, failures passed on from a bundle to the asset or
 * level that needs it, waits restarted from their own callback, and plain file reads.
 */
using System.Collections;
using Engine.Assets;
using Engine.Tests.Assets;
using KX;
using KX.Manager;
using KX.Utility;

namespace Client.Tests.Resources;

public sealed class RequestTests : IDisposable
{
    private readonly BundledGame game = new();

    public void Dispose() => game.Dispose();

    [Fact]
    public void A_long_chain_of_bundle_dependencies_opens_despite_the_limit_of_concurrent_requests()
    {
        for (int i = 0; i < 60; i++) game.WithText($"b{i}");
        game.Start();
        var chain = Enumerable.Range(0, 60).Select(i => new BundleRequest(game.PathOf($"b{i}.bundle"))).ToArray();
        // Each request needs the next one, so chain[0] can't finish before b59 has been opened. If
        // waiting requests used up the places of the limit, the chain would block itself.
        for (int i = 0; i + 1 < chain.Length; i++) chain[i].AddDependence(chain[i + 1]);

        int calls = 0;
        var text = new AssetRequest(chain[0], "");
        text.AddAction(() => calls++);
        var routine = FrameworkFacade.asyncManager.StartRoutine(Wait());
        Assert.True(TemporaryGame.RunUntil(() => routine.IsDone));
        // The text must come from b0, the head of the chain, and the callback must have run
        // exactly once.
        Assert.Equal((AssetRequest.RequestState.Success, 1f, "b0", 1), (text.state, text.progress, ((TextAsset)text.asset!).Text, calls));
        Assert.All(chain, request => Assert.Equal(BundleRequest.RequestState.Success, request.state));

        // Fetched before the request is disposed of, so that the bundle itself can be examined
        // afterwards.
        var bundle = chain[1].assetBundle!;
        chain[1].Dispose();
        Assert.True(bundle.IsDestroyed);

        IEnumerator Wait()
        {
            yield return FrameworkFacade.asyncManager.StartRequest(text);
        }
    }

    [Fact]
    public void A_circular_dependency_between_bundle_requests_is_reported_and_ignored()
    {
        game.WithText("a").WithText("b").Start();
        BundleRequest first = new(game.PathOf("a.bundle")), second = new(game.PathOf("b.bundle"));
        first.AddDependence(second);
        // This call closes the circle and is the one to be ignored. Single also demands that the
        // circle is reported just once.
        second.AddDependence(first);
        Assert.Contains("need each other", game.Errors.Single());
        first.Start();
        Assert.True(TemporaryGame.RunUntil(() => first.isDone));
        // Only the first request was started, so the success of the second shows that the
        // dependency added before the circle was kept and started along with it.
        Assert.Equal((BundleRequest.RequestState.Success, BundleRequest.RequestState.Success), (first.state, second.state));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_completed_bundle_request_changes_to_failed_when_a_missing_bundle_is_added_as_its_dependency(bool hasFile)
    {
        game.WithText("a").Start();
        var request = hasFile ? new BundleRequest(game.PathOf("a.bundle")) : new BundleRequest();
        request.Start();
        int checks = 0;
        // The counter rises only while isDone holds, so this ends at the third check after
        // completion. The dependency is then added to a request that has been done for a while,
        // not to one just finishing.
        Assert.True(TemporaryGame.RunUntil(() => request.isDone && ++checks > 2));
        Assert.NotEqual(BundleRequest.RequestState.RequestError, request.state);

        // No bundle of this name was added to the game, so the dependency is bound to fail.
        request.AddDependence(new BundleRequest(game.PathOf("named later")));
        Assert.True(TemporaryGame.RunUntil(() => request.isDone));
        Assert.Equal(BundleRequest.RequestState.DependenciesError, request.state);
    }

    [Fact]
    public void A_failed_asset_or_level_request_returns_the_error_that_caused_it()
    {
        game.WithText("a").With("empty").Start();
        string gone = game.PathOf("gone");
        // Its own file exists, but the bundle it needs does not. The expected error names the
        // missing bundle, not this one.
        var needy = new BundleRequest(game.PathOf("a.bundle"));
        needy.AddDependence(new BundleRequest(gone));
        var disposed = new BundleRequest(game.PathOf("a.bundle"));
        (AssetRequest Request, string Error)[] cases =
        [
            (new AssetRequest(new BundleRequest(gone), "a"), $"AssetBundle {gone} load null!"),
            (new AssetRequest(needy, "a"), $"AssetBundle {gone} load null!"),
            (new AssetRequest(disposed, "a"), "The request for the bundle has no file, or was disposed of."),
            (new AssetRequest(new BundleRequest(gone, block: false), "a"), ""),
            (new AssetRequest(new BundleRequest(game.PathOf("empty.bundle")), ""), "assetBundle.GetAllAssetNames is empty!"),
            (new AssetRequest(new BundleRequest(game.PathOf("a.bundle")), typeof(TextAsset), "b"), "a.bundle has no TextAsset called b."),
            (new LevelRequest(new BundleRequest(game.PathOf("a.bundle")), "", true), "Level name is empty"),
            (new LevelRequest(new BundleRequest(game.PathOf("a.bundle")), "b", true), "There is no scene b in any open bundle., path:b"),
        ];
        foreach (var (request, _) in cases) request.Start();
        // Disposed of only after the asset request that waits for it was started, so the failure
        // reaches a request already under way.
        disposed.Dispose();
        Assert.True(TemporaryGame.RunUntil(() => Array.TrueForAll(cases, one => one.Request.isDone)));
        // All cases must end in Error, including the one whose bundle has block: false and whose
        // error text is empty.
        Assert.All(cases, one => Assert.Equal((AssetRequest.RequestState.Error, one.Error), (one.Request.state, one.Request.error)));
    }

    [Fact]
    public void A_wait_started_in_a_callback_ends_in_the_next_frame_if_its_condition_is_already_met()
    {
        game.Start();
        int runs = 0;
        // This one object is restarted from its own callback, while Next creates a new wait each
        // time. Both ways must take one frame per run.
        var again = new CustomWaitUntil(() => true);
        Restart();
        Next();
        BundledGame.Run(3);
        // Two waits over three frames give six runs. More would mean that a wait ended in the
        // frame it was started in, fewer that a frame was lost.
        Assert.Equal(2 * 3, runs);

        void Restart()
        {
            // The action is added again for each run, so a wait must forget its actions once they
            // are called; otherwise the second frame would already run this one twice.
            again.AddAction(() =>
            {
                runs++;
                Restart();
            });
            again.Start();
        }

        void Next()
        {
            var next = new CustomWaitUntil(() => true);
            next.AddAction(() =>
            {
                runs++;
                Next();
            });
            next.Start();
        }
    }

    [Fact]
    public void A_level_request_opens_its_bundle_and_loads_the_level()
    {
        game.With("b", null, TestBundles.Scene("b", new GameObject("there", new Transform()))).Start();
        // The bundle request is not started here; the level request has to do that itself.
        var level = new LevelRequest(new BundleRequest(game.PathOf("b.bundle")), "b", additive: true);
        level.Start();
        Assert.True(TemporaryGame.RunUntil(() => level.isDone));
        Assert.Equal((AssetRequest.RequestState.Success, true), (level.state, Scenes.Get("b") is not null));
    }

    [Fact]
    public void A_file_is_read_from_a_path_or_from_the_address_of_a_packaged_file()
    {
        game.Start();
        // In an address, %41 is the escape for the letter A. The file must be found under its
        // literal name in both forms, so neither may be decoded to "100A.txt".
        string file = game.PathOf("100%41.txt");
        File.WriteAllText(file, "hello");
        using var here = new BuildInFileLoader(file);
        using var packaged = new BuildInFileLoader($"{PackagedFiles.Address}/bundles/100%41.txt");
        using var gone = new BuildInFileLoader($"{file}.gone");
        foreach (var loader in (BuildInFileLoader[])[here, packaged, gone]) loader.Start();
        Assert.True(TemporaryGame.RunUntil(() => here.isDone && packaged.isDone && gone.isDone));
        Assert.Equal(("hello", "hello", BuildInFileLoader.RequestState.Error), (here.text, packaged.text, gone.state));
        Assert.NotEqual("", gone.error);
        here.Dispose();
        // Disposing drops the data but leaves the loader marked as done.
        Assert.Equal((true, null), (here.isDone, here.data));
    }
}
