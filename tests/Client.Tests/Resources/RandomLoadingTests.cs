/*
 * Drives the resource managers with seeded random operations and then checks what is left over.
 * One test mixes loads, instantiations, waits, level changes and releases with frames of random
 * length, keeps what it still owns in two lists, gives all of that back and expects no task,
 * bundle or object to remain. The other test loads levels and compares the loaded scenes with a
 * list predicted from the order of the requests. In both, the bundles are added and the game is
 * started before the first request, and the random numbers depend on the seed alone.
 */
using Engine.Assets;
using Engine.Tests.Assets;
using Framework;
using KX;

namespace Client.Tests.Resources;

/// <summary>Loads, cancels and releases in random order.</summary>
public sealed class RandomLoadingTests : IDisposable
{
    /// <summary>
    /// Each round performs one action but runs a frame with a chance of one in four, so about 1250
    /// frames are spread over the 5000 actions and many requests overlap.
    /// </summary>
    private const int Rounds = 5000;

    private readonly BundledGame game = new();
    /// <summary>
    /// Requests the test still has to release. Take removes an entry before it is released, so the
    /// final pass can't release it a second time.
    /// </summary>
    private readonly List<BaseRequest> requests = [];
    /// <summary>
    /// Objects from the synchronous Instantiate. An instance made by InstantiateAsync stays with
    /// its request and is destroyed in Release.
    /// </summary>
    private readonly List<GameObject> objects = [];

    public void Dispose() => game.Dispose();

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void Random_loads_leave_no_tasks_bundles_or_objects_after_their_release(int seed)
    {
        BuildWorld();
        var random = new Random(seed);
        for (int round = 0; round < Rounds; round++)
        {
            Act(random);
            if (random.Next(4) == 0) GameLoop.RunFrame(random.NextDouble() / 3);
        }

        // No frame is run before this, so some of these requests may still be loading when they
        // are released.
        requests.ForEach(Release);
        objects.ForEach(ResourceManager.Recycle);
        do
        {
            // A level may be loaded several times, or still be loading.
            AppFacade.resManager.UnloadLevel("a");
            AppFacade.resManager.UnloadLevel("b");
            BundledGame.Run();
        }
        while (Scenes.Loaded.Any(static scene => scene.Name is "a" or "b"));

        // The checks follow the sweep, so what it still clears does not count as a leak.
        BundledGame.Sweep();
        Assert.Empty(AssetMananger.taskes);
        Assert.Empty(BundleManager.taskes);
        Assert.Empty(game.OpenBundles);
        Assert.DoesNotContain(Scenes.Active.Roots, static root => root.Name is "lamp" or "bulb" or "in a" or "in b");
        // The bundle "broken" needs "gone", which BuildWorld does not add and Act also requests
        // directly, so errors about it are expected. Reports of a missing scene are tolerated too;
        // any other error fails the test.
        Assert.DoesNotContain(game.Errors, error => !error.StartsWith("file not exist, path:gone", StringComparison.Ordinal) && !error.StartsWith("There is no scene", StringComparison.Ordinal));
    }

    /// <summary>The loaded levels depend only on the order of the requests, not on which load is faster.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void A_loaded_level_unloads_only_levels_requested_before_it(int seed)
    {
        // The three levels differ in the work they need: one object, forty bundles as
        // dependencies, or five hundred objects. A small level requested late could therefore
        // overtake a large one requested earlier.
        string[] names = ["tiny", "needy", "big"];
        string[] many = [.. Enumerable.Range(0, 40).Select(static i => $"text{i}")];
        foreach (string text in many) game.WithText(text);
        game.With("level/tiny/tiny.scene", null, TestBundles.Scene("tiny", new GameObject("in tiny", new Transform())))
            .With("level/needy/needy.scene", many, TestBundles.Scene("needy", new GameObject("in needy", new Transform())))
            .With("level/big/big.scene", null, TestBundles.Scene("big", [.. Enumerable.Range(0, 500).Select(static i => new GameObject($"{i}", new Transform()))])).Start();
        var random = new Random(seed);
        for (int round = 0; round < 60; round++)
        {
            List<string> expected = [.. Scenes.Loaded.Select(static scene => scene.Name)];
            var loads = new List<BaseRequest>();
            for (int i = random.Next(2, 5); i > 0; i--)
            {
                bool isAdded = random.Next(2) == 0;
                string name = names[random.Next(names.Length)];
                // A load that is not additive replaces everything requested before it, even in the
                // same batch. With "tiny" loaded, the requests needy (additive), big (not
                // additive) and tiny (additive) must leave big and tiny.
                if (!isAdded) expected.Clear();
                expected.Add(name);
                loads.Add(AppFacade.resManager.LoadLevel(name, isAdded)!);
                // Runs no frame or one, so that some requests of a batch are made within the same
                // frame.
                BundledGame.Run(random.Next(2));
            }

            // Forces a random request of the batch to finish at once, possibly before earlier ones
            // have loaded. That must not change the result either.
            if (random.Next(4) == 0) loads[random.Next(loads.Count)].WaitForLoad();
            while (!loads.TrueForAll(static load => load.isDone)) BundledGame.Run();
            // Both sides are sorted, so the order does not matter, but a level that is loaded
            // twice must appear twice.
            Assert.Equal(expected.Order(), Scenes.Loaded.Select(static scene => scene.Name).Order());
            // Keeps the number of scenes from growing round by round. The next round reads the
            // loaded scenes anew, so this load needs no entry in the expected list.
            if (expected.Count > 6) AppFacade.resManager.LoadLevel("tiny")!.WaitForLoad();
        }

        BundledGame.Sweep();
        // Copies of a level share one bundle: with tiny, tiny and big loaded, two scene bundles
        // must be open.
        Assert.Equal(Scenes.Loaded.Select(static scene => scene.Name).Distinct().Count(), game.OpenBundles.Count(static bundle => bundle.Name.EndsWith(".scene.bundle", StringComparison.Ordinal)));
        Assert.Empty(game.Errors);
    }

    /// <summary>
    /// Builds a graph with the difficult shapes: "base" is shared by several bundles, "ring" and
    /// "ring2" need each other, "broken" needs a missing bundle, and level b reaches "right" only
    /// through the lamp prefab.
    /// </summary>
    private void BuildWorld()
    {
        var lamp = new GameObject("lamp", new Transform());
        new GameObject("bulb", new Transform()).Transform.AttachInactive(lamp.Transform);
        game.WithText("base").WithText("left", "base").WithText("right", "base", "left").WithText("ring", "ring2").WithText("ring2", "ring", "base").WithText("broken", "gone")
            .With("lamp.prefab", ["right"], TestBundles.Template(lamp))
            .With("level/a/a.scene", ["ring"], TestBundles.Scene("a", new GameObject("in a", new Transform())))
            .With("level/b/b.scene", ["left", "lamp.prefab"], TestBundles.Scene("b", new GameObject("in b", new Transform())))
            .Start();
    }

    /// <summary>
    /// Performs one of fourteen equally likely actions. When a guard finds its list empty, no case
    /// matches and the round does nothing.
    /// </summary>
    private void Act(Random random)
    {
        string text = Pick(random, "base", "left", "right", "ring", "ring2", "broken", "gone");
        string lamp = Pick(random, "lamp.prefab", "lamp.prefab:bulb");
        string level = Pick(random, "a", "b");
        switch (random.Next(14))
        {
            case 0 or 1:
                requests.Add(ResourceManager.LoadAssetAsync(text, typeof(TextAsset), random.Next(3)));
                break;
            case 2:
                requests.Add(ResourceManager.LoadAsset(text, typeof(TextAsset)));
                break;
            case 3:
                requests.Add(ResourceManager.LoadBundleAsync(text));
                break;
            case 4:
                if (ResourceManager.Instantiate(lamp) is { } made) objects.Add(made);
                break;
            case 5:
                requests.Add(ResourceManager.InstantiateAsync(lamp));
                break;
            case 6 or 7 when objects.Count > 0:
                ResourceManager.Recycle(Take(random, objects));
                break;
            case 8 when objects.Count > 0:
                // Destroys the object without going through ResourceManager, whose bookkeeping
                // must still come out empty at the end.
                EngineObject.DestroyNow(Take(random, objects));
                break;
            case 9:
                // Half of the level requests are dropped without a release, so their levels can
                // only go away through UnloadLevel or a later load that is not additive.
                if (AppFacade.resManager.LoadLevel(level, additive: random.Next(4) > 0) is { } loading && random.Next(2) == 0) requests.Add(loading);
                break;
            case 10:
                AppFacade.resManager.UnloadLevel(level);
                break;
            case 11 when requests.Count > 0:
                requests[random.Next(requests.Count)].WaitForLoad();
                break;
            case 12 or 13 when requests.Count > 0:
                Release(Take(random, requests));
                break;
        }
    }

    /// <summary>Releases a request. Its instance is destroyed too, since it would otherwise outlive its prefab.</summary>
    private static void Release(BaseRequest request)
    {
        if (request.gameObject) ResourceManager.DestroyInstance(request);
        else request.Dispose();
    }

    private static string Pick(Random random, params string[] from) => from[random.Next(from.Length)];

    /// <summary>
    /// Removes and returns a random element. The list must not be empty: Next(0) returns 0, and
    /// reading index 0 would then throw, which is why the callers check Count first.
    /// </summary>
    private static T Take<T>(Random random, List<T> from)
    {
        int index = random.Next(from.Count);
        var taken = from[index];
        from.RemoveAt(index);
        return taken;
    }
}
