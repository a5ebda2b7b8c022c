/*
 * Checks how a spawn pool reuses instances and when it disposes of the load handle that came with
 * a prefab. Despawn gives an instance back for the next Spawn, and ClearUnusedPrefabPool removes a
 * pool once none of its instances is in use. Load plays the part of the handle and only records
 * its disposal.
 */
using Addons.Pooling;

namespace Client.Tests.Addons;

public sealed class SpawnPoolTests : IDisposable
{
    private readonly SpawnPool pool = new GameObject("pool").AddComponent<SpawnPool>();

    public void Dispose() => Scenes.DestroyAll();

    [Fact]
    public void A_renewed_pool_disposes_of_its_former_load_handle_only_if_the_new_one_is_different()
    {
        var (template, former, load) = (new GameObject("a"), new Load(), new Load());
        pool.CreatePool("a.prefab", template, former);
        // The second call passes the handle that the pool already holds, which must survive.
        Assert.True(pool.Renew("a.prefab", template, load) && pool.Renew("a.prefab", template, load));
        Assert.Equal((true, false), (former.IsOver, load.IsOver));
    }

    [Fact]
    public void A_pool_reuses_returned_instances_and_is_cleared_only_if_none_is_in_use()
    {
        var load = new Load();
        pool.CreatePool("a.prefab", new GameObject("a"), load);
        var first = pool.Spawn("a.prefab");
        pool.Despawn(first);
        Assert.False(first.ActiveInHierarchy);
        pool.DestroyWaiting();
        Assert.True(pool.HasPool("a.prefab"));
        first = pool.Spawn("a.prefab");
        pool.Despawn(first);
        // A name in different case must lead to the same pool.
        Assert.Same(first, pool.Spawn("A.prefab"));
        Assert.True(first.ActiveInHierarchy);

        pool.ClearUnusedPrefabPool();
        Assert.False(load.IsOver);
        // An instance destroyed from outside no longer counts as in use, so the pool can go now.
        EngineObject.DestroyNow(first);
        pool.ClearUnusedPrefabPool();
        Assert.True(load.IsOver);
        Assert.False(pool.HasPool("a.prefab"));
    }

    [Fact]
    public void An_instance_that_was_returned_twice_is_reused_and_not_destroyed()
    {
        pool.CreatePool("a.prefab", new GameObject("a"));
        var copy = pool.Spawn("a.prefab");
        pool.Despawn(copy);
        pool.Despawn(copy);
        Assert.Same(copy, pool.Spawn("a.prefab"));
        // The frame gives a delayed destruction the chance to happen before the check.
        GameLoop.RunFrame(0.01);
        Assert.False(copy.IsDestroyed);
    }

    [Fact]
    public void A_preload_creates_no_more_instances_after_its_pool_is_cleared()
    {
        var template = pool.CreatePool("b.prefab", new GameObject("b"));
        var making = template.Preload(3);
        // One step starts the preload, so the pool is cleared in the middle of it. The remaining
        // steps must still come to an end, with the template ready and no instances.
        making.MoveNext();
        pool.ClearUnusedPrefabPool();
        while (making.MoveNext()) { }
        Assert.Equal((true, 0), (template.IsReady, template.Count));
    }

    private sealed class Load : IDisposable
    {
        public bool IsOver { get; private set; }

        public void Dispose() => IsOver = true;
    }
}
