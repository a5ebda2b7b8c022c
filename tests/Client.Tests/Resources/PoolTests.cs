/*
 * Checks how instantiated prefabs are pooled, reused, hidden and destroyed, through
 * ResourceManager, named pools and the spawn functions of AppFacade.resManager. The constructor
 * runs before every test case and packs two prefabs: a lamp with an inactive child, which can be
 * reused, and a candle, which can't. Tests then rent objects, recycle them and compare references
 * to see whether the same object comes back. Destroyed objects convert to false, which is how the
 * tests recognize them, often after a frame has run.
 */
using Engine.Tests.Assets;
using Framework;
using KX;
using KX.Game;

namespace Client.Tests.Resources;

public sealed class PoolTests : IDisposable
{
    private readonly BundledGame game = new();
    private readonly Transform parent;

    public PoolTests()
    {
        var lamp = new GameObject("lamp", new Transform());
        lamp.Transform.LocalPosition = new Vector3(0, 1, 0);
        new GameObject("bulb", new Transform()).Transform.AttachInactive(lamp.Transform);
        var candle = new GameObject("candle", new Transform());
        // This component makes the pool destroy the candle instead of keeping it.
        candle.AddComponent<SingleUse>();
        game.With("lamp.prefab", null, TestBundles.Template(lamp)).With("candle.prefab", null, TestBundles.Template(candle)).Start();
        parent = new GameObject("parent").Transform;
        // The offset from the origin tells positions relative to the parent from those in the
        // world.
        parent.Position = new Vector3(10, 0, 0);
    }

    public void Dispose() => game.Dispose();

    [Fact]
    public void The_pool_rents_the_last_returned_object_and_places_it_like_a_new_one()
    {
        var first = ResourceManager.Instantiate("lamp.prefab", new Vector3(1, 2, 3), Quaternion.Identity, parent)!;
        var second = ResourceManager.Instantiate("lamp.prefab", parent, worldPositionStays: false)!;
        // The first position is taken as a world position in spite of the parent. The second
        // object keeps the prefab's local (0, 1, 0), which under a parent at (10, 0, 0) becomes
        // (10, 1, 0).
        Assert.Equal((new Vector3(1, 2, 3), new Vector3(10, 1, 0), "lamp"), (first.Transform.Position, second.Transform.Position, first.Name));
        ResourceManager.Recycle(first);
        ResourceManager.Recycle(second);
        // Returning an object twice must not put it into the pool twice, or the last line of this
        // test would rent it a second time.
        ResourceManager.Recycle(second);
        Assert.False(first.ActiveInHierarchy || second.ActiveInHierarchy);

        // The object is inactive now, so the recorder is first enabled on reuse. It then shows
        // that the object was moved before it was enabled, not after.
        var recorder = first.AddComponent<PositionRecorder>();
        Assert.Same(second, ResourceManager.Instantiate("lamp.prefab"));
        // Without a parent, a reused object leaves its old one and moves to the active scene.
        Assert.Equal((Scenes.Active, null), (second.Scene, second.Transform.Parent));
        Assert.Same(first, ResourceManager.InstantiateAsync("lamp.prefab", new Vector3(4, 5, 6), Quaternion.Identity, parent).gameObject);
        Assert.Equal((new Vector3(4, 5, 6), new Vector3(4, 5, 6)), (first.Transform.Position, recorder.Place));
        Assert.NotSame(second, ResourceManager.Instantiate("lamp.prefab"));
    }

    [Theory]
    [InlineData(false, DisableMode.Disable)]
    [InlineData(false, DisableMode.Position)]
    [InlineData(false, DisableMode.Scale)]
    [InlineData(true, DisableMode.Position)]
    [InlineData(true, DisableMode.Scale)]
    public void Pooled_objects_are_hidden_until_they_are_reused_or_destroyed_after_the_cache_time(bool hasRoot, DisableMode mode)
    {
        // The name differs for each case, because a pool stays registered under its name even
        // after DestroyPool.
        var pool = ResourceManager.CreatePool($"{hasRoot} {mode}", hasRoot, mode, cacheTime: 5);
        var lamp = pool.Instantiate("lamp.prefab", parent, true, 0)!;
        for (int i = 0; i < 2; i++)
        {
            Assert.Equal((true, Vector3.One), (lamp.ActiveInHierarchy, lamp.Transform.WorldScale));
            pool.Recycle(lamp);
            // Depending on the mode, an object is hidden by deactivating it, scaling it to zero or
            // moving it far away.
            Assert.True(!lamp.ActiveInHierarchy || lamp.Transform.WorldScale == default || lamp.Transform.Position.X < -1000);
            // 12 frames of 0.25 seconds are 3 seconds, within the cache time of 5. Two rounds make
            // 6, so the time has to start again with each return.
            BundledGame.Run(12, seconds: 0.25);
            Assert.Same(lamp, pool.Instantiate("lamp.prefab", parent, true, 0));
        }

        pool.Recycle(lamp);
        // 26 frames are 6.5 seconds, which exceeds the cache time.
        BundledGame.Run(26, seconds: 0.25);
        Assert.False(lamp);
        ResourceManager.DestroyPool($"{hasRoot} {mode}");
    }

    [Fact]
    public void Creating_a_second_pool_with_the_same_name_is_an_error()
    {
        ResourceManager.CreatePool("lanterns", true, DisableMode.Position, cacheTime: 5);
        Assert.Throws<ArgumentException>(() => ResourceManager.CreatePool("lanterns", true, DisableMode.Position, 5));
    }

    [Fact]
    public void A_pool_can_still_be_found_by_name_after_DestroyPool()
    {
        var pool = ResourceManager.CreatePool("lamps", true, DisableMode.Position, cacheTime: 5);
        ResourceManager.DestroyPool("lamps");
        Assert.Same(pool, ResourceManager.GetPool("lamps"));
    }

    [Fact]
    public void A_child_of_a_prefab_is_pooled_separately_from_the_whole_prefab()
    {
        // The part after the colon names a child, which is instantiated without the rest of the
        // prefab. A child that doesn't exist gives null, as the last line shows.
        var bulb = ResourceManager.Instantiate("lamp.prefab:bulb")!;
        Assert.Equal("bulb", bulb.Name);
        ResourceManager.Recycle(bulb);
        Assert.Equal("lamp", ResourceManager.Instantiate("lamp.prefab")!.Name);
        Assert.Same(bulb, ResourceManager.Instantiate("lamp.prefab:bulb"));
        Assert.Null(ResourceManager.Instantiate("lamp.prefab:shade"));
    }

    [Fact]
    public void Returned_objects_that_are_not_reusable_or_not_pooled_are_destroyed()
    {
        var candle = ResourceManager.Instantiate("candle.prefab")!;
        // This object was not created by a pool, so there is none to take it back.
        var stray = new GameObject("stray");
        ResourceManager.Recycle(candle);
        ResourceManager.Recycle(stray);
        BundledGame.Run();
        Assert.False(candle || stray);
    }

    [Fact]
    public void An_object_returned_to_its_pool_is_destroyed_when_the_request_that_created_it_is_disposed()
    {
        var released = ResourceManager.InstantiateAsync("lamp.prefab", parent);
        BundledGame.Run();
        var lamp = released.gameObject!;
        ResourceManager.Recycle(lamp);
        // The object is in the pool, but the request still owns it, and takes it out by destroying
        // it.
        released.Dispose();
        BundledGame.Run();
        Assert.False(lamp);
    }

    [Fact]
    public void A_request_can_not_release_an_object_that_was_returned_and_rented_again()
    {
        var first = ResourceManager.InstantiateAsync("lamp.prefab", parent);
        TemporaryGame.RunUntil(() => first.isDone);
        var lamp = first.gameObject!;
        ResourceManager.defaultPool.Recycle(first);
        var second = ResourceManager.InstantiateAsync("lamp.prefab", parent);
        // The first request lost its claim when the object was returned. Neither disposing of it
        // nor recycling it again may affect the object, which now belongs to the second request.
        first.Dispose();
        ResourceManager.defaultPool.Recycle(first);
        Assert.Same(lamp, second.gameObject);
        Assert.True(lamp.ActiveInHierarchy);

        // The second request is never disposed of, so destroying its object has to release the
        // task.
        EngineObject.DestroyNow(lamp);
        BundledGame.Sweep();
        Assert.Empty(AssetMananger.taskes);
    }

    [Fact]
    public void A_prefab_load_task_that_is_destroyed_while_loading_counts_as_finished()
    {
        var task = new PrefabLoadTask("lamp.prefab", "lamp", null);
        task.Run();
        // Update returns whether the task is finished. After Destroy it has to return true,
        // although the prefab never arrived.
        Assert.False(task.Update());
        task.Destroy();
        Assert.True(task.Update());
    }

    [Fact]
    public void Clearing_the_memory_unloads_the_prefabs_of_pooled_objects_whatever_their_cache_time()
    {
        // With an infinite cache time, only ClearMemory can be the reason that the object and its
        // bundle go.
        var lamp = ResourceManager.Instantiate("lamp.prefab", cacheTime: float.PositiveInfinity);
        ResourceManager.Recycle(lamp);
        ResourceManager.ClearMemory();
        BundledGame.Run();
        Assert.False(lamp);
        Assert.Empty(AssetMananger.taskes);
        Assert.Empty(game.OpenBundles);
    }

    [Fact]
    public void A_prefab_whose_load_failed_can_be_instantiated_later()
    {
        string path = game.PathOf("lamp.prefab.bundle");
        File.Move(path, $"{path}.away");
        Assert.Null(ResourceManager.Instantiate("lamp.prefab"));
        File.Move($"{path}.away", path);
        // Lets go of the failed load, so that the next call looks for the file again.
        BundledGame.Sweep();
        Assert.NotNull(ResourceManager.Instantiate("lamp.prefab"));
    }

    [Fact]
    public void At_most_ten_prefabs_are_instantiated_asynchronously_per_frame()
    {
        // Keeps the prefab loaded, so that the requests below are held up by the limit per frame
        // and not by loading.
        using var kept = ResourceManager.LoadAsset("lamp.prefab", typeof(GameObject));
        BundledGame.Run();
        var requests = Enumerable.Range(0, 15).Select(_ => ResourceManager.InstantiateAsync("lamp.prefab", parent)).ToArray();
        // Ten requests are finished as soon as they are made, without a frame. The other five
        // follow in the next one.
        Assert.Equal(10, requests.Count(request => request.isDone));
        BundledGame.Run();
        Assert.All(requests, request => Assert.NotNull(request.gameObject));
    }

    [Fact]
    public void Spawning_reuses_a_despawned_object_and_returns_null_for_a_missing_prefab()
    {
        var resources = AppFacade.resManager;
        var lamp = resources.SpawnGameObject("lamp", "lamp.prefab");
        resources.DespawnGameObject(lamp);
        Assert.Same(lamp, resources.SpawnGameObject("lamp", "lamp.prefab"));
        Assert.Null(resources.SpawnGameObject("none", "none.prefab"));
        Assert.Equal("Load prefab failed! none", game.Errors[^1]);
    }

    public sealed class SingleUse : Behaviour, IGameObjectPoolDontRecycle;

    /// <summary>Records its position when it is enabled.</summary>
    private sealed class PositionRecorder : Behaviour
    {
        public Vector3 Place { get; private set; }

        /// <summary>
        /// Keeps the position at the moment of enabling, so a later move doesn't change it.
        /// </summary>
        protected internal override void OnEnable() => Place = Transform.Position;
    }
}
