/*
 * Checks the order in which scenes load, replace each other, unload and cancel, as told by hooks
 * on their objects. The constructor packs two scenes: town holds gate and well, which look for
 * each other, and cave holds hole, which looks for gate. Each object carries a Looker, whose hooks
 * write to the static list seen and run the one-time actions First and Last, through which a test
 * acts in the middle of a load or unload. Static state outlives a test, so the constructor clears
 * seen, and Dispose restores the load time and destroys the scenes.
 */
using Engine.Assets;

namespace Engine.Tests.Assets;

public sealed class SceneLoaderTests : IDisposable
{
    private static readonly List<string> seen = [];
    private readonly TestBundles bundles = new();
    /// <summary>
    /// Kept because some tests lower this static setting, which would otherwise stay low for later
    /// tests.
    /// </summary>
    private readonly double loadTime = AssetStore.LoadTimePerFrame;

    public SceneLoaderTests()
    {
        seen.Clear();
        Looker.Begun = 0;
        AssetStore.OpenBundle(bundles.Write("level/town", TestBundles.Scene("town", Watcher("gate", "well"), Watcher("well", "gate"))));
        AssetStore.OpenBundle(bundles.Write("level/cave", TestBundles.Scene("cave", Watcher("hole", "gate"))));
    }

    public void Dispose()
    {
        AssetStore.LoadTimePerFrame = loadTime;
        bundles.Dispose();
        Scenes.DestroyAll();
    }

    [Fact]
    public void A_scene_is_complete_and_the_old_ones_are_destroyed_before_its_first_lifecycle_hook_runs()
    {
        // The bundle holds "town", so scene names are found regardless of case.
        var town = SceneLoader.Load("Town")!;
        Assert.Equal(["gate sees well", "well sees gate"], seen);
        Assert.Equal((true, town, 2), (town.IsLoaded, Scenes.Active, town.Roots.Count));

        seen.Clear();
        var loading = SceneLoader.LoadAsync("cave");
        // The call itself activates nothing; that happens in the frames that RunUntil runs.
        Assert.Empty(seen);
        RunUntil(() => loading.IsDone);
        // Hole finds no gate, so town was gone before the hook of hole ran.
        Assert.Equal(["gate ends", "well ends", "hole sees nothing"], seen);
        Assert.Equal([loading.Result!], Scenes.Loaded);
        Assert.False(town.IsLoaded);
    }

    [Fact]
    public void Scenes_can_be_added_and_unloaded_one_by_one()
    {
        var town = SceneLoader.Load("town")!;
        var cave = SceneLoader.Load("cave", added: true)!;
        // Town stays loaded beside cave, so hole finds its gate this time.
        Assert.Equal("hole sees gate", seen[^1]);
        Assert.Equal((town, 2), (Scenes.Active, Scenes.Loaded.Count));

        SceneLoader.UnloadAsync("CAVE")!.Finish();
        Assert.Equal((false, 1), (cave.IsLoaded, Scenes.Loaded.Count));
        Assert.Null(SceneLoader.UnloadAsync("cave"));
        Assert.False(SceneLoader.CanLoad("moon"));
        Assert.Null(SceneLoader.Load("moon"));
    }

    [Fact]
    public void A_synchronous_scene_load_also_completes_earlier_requests()
    {
        SceneLoader.Load("town");
        SceneLoader.LoadAsync("cave");
        Assert.NotNull(SceneLoader.Load("town", added: true));
        // The waiting cave first replaces the old town, then the new town is added to it. In the
        // other order, cave would have removed both.
        Assert.Equal(["cave", "town"], Scenes.Loaded.Select(static scene => scene.Name));
    }

    [Fact]
    public void A_component_can_load_another_scene_synchronously_while_its_own_scene_is_loading()
    {
        // Runs inside the first hook of town. Town is still listed first, as it is registered
        // before its hooks run.
        Looker.First = static () => SceneLoader.Load("cave", added: true);
        SceneLoader.Load("town");
        Assert.Equal(["town", "cave"], Scenes.Loaded.Select(static scene => scene.Name));
    }

    [Fact]
    public void A_component_activated_by_a_scene_load_can_finish_or_cancel_that_load()
    {
        // Declared before the lambda, which captures the variable and not its value: the hook runs
        // only in Finish, when LoadAsync has already returned the operation.
        Operation<Scene>? loading = null;
        Looker.First = () => loading!.Finish();
        loading = SceneLoader.LoadAsync("town");
        loading.Finish();
        // Two entries mean that the nested Finish did not activate a watcher twice.
        Assert.Equal((2, loading.Result), (seen.Count, Assert.Single(Scenes.Loaded)));

        Looker.First = () => loading.Cancel();
        loading = SceneLoader.LoadAsync("cave", added: true);
        loading.Finish();
        Assert.Equal((null, "town"), (loading.Result, Assert.Single(Scenes.Loaded).Name));
    }

    [Fact]
    public void Scene_activation_is_spread_over_frames_before_any_frame_hook_runs()
    {
        AssetStore.LoadTimePerFrame = 0.01;
        var loading = SceneLoader.LoadAsync("town");
        // One millisecond is more than the load time allowed per frame, so activation pauses after
        // the first object.
        Looker.First = () => Thread.Sleep(1);
        RunUntil(() => seen.Count > 0);
        Assert.Equal((1, 0, false, true), (seen.Count, Looker.Begun, loading.IsDone, Scenes.Get("town")!.IsLoaded));
        RunUntil(() => loading.IsDone);
        Assert.Equal(["gate sees well", "well sees gate"], seen);
        Assert.Equal(2, Looker.Begun);
    }

    [Fact]
    public void Cancelling_a_load_during_scene_activation_destroys_the_new_scene()
    {
        SceneLoader.Load("cave");
        seen.Clear();
        AssetStore.LoadTimePerFrame = 0.01;
        var loading = SceneLoader.LoadAsync("town", added: true);
        Looker.First = () => Thread.Sleep(1);
        RunUntil(() => seen.Count > 0);
        loading.Cancel();
        GameLoop.RunFrame(0.001);
        // Well was not activated before the cancellation, so it leaves no entry, not even for its
        // destruction.
        Assert.Equal(["gate sees well", "gate ends"], seen);
        Assert.Equal("cave", Assert.Single(Scenes.Loaded).Name);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Scene_unloading_is_spread_over_frames_and_includes_objects_created_meanwhile(bool isGivenUp)
    {
        SceneLoader.Load("town");
        AssetStore.LoadTimePerFrame = 0.01;
        // Uses up the load time of the frame after the first destruction and restarts the count of
        // frame hooks, so that a hook run on the half-destroyed scene would show.
        Looker.Last = () =>
        {
            Thread.Sleep(1);
            Looker.Frames = 0;
        };
        var loading = SceneLoader.LoadAsync("cave");
        RunUntil(() => seen.Contains("gate ends"));
        Assert.DoesNotContain("well ends", seen);
        Assert.Equal(0, Looker.Frames);
        Assert.Equal("town", Assert.Single(Scenes.Loaded).Name);

        var late = new GameObject("late");
        // Cancelling the load does not stop the unloading of town: late is destroyed in both
        // cases, and after a cancellation no scene is left.
        if (isGivenUp) loading.Cancel();
        RunUntil(() => loading.IsDone);
        Assert.True(late.IsDestroyed);
        Assert.Equal(isGivenUp ? [] : ["cave"], Scenes.Loaded.Select(static scene => scene.Name));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_destruction_hook_can_keep_an_object_from_being_destroyed_with_its_scene(bool isReplaced)
    {
        SceneLoader.Load("town");
        var well = GameObject.Find("well")!;
        // Gate is destroyed first, and its hook saves well, whose turn has not yet come.
        Looker.Last = () => GameObject.KeepAcrossScenes(well);
        if (isReplaced) SceneLoader.Load("cave");
        else SceneLoader.UnloadAsync("town")!.Finish();
        Assert.Contains("gate ends", seen);
        Assert.False(well.IsDestroyed);
    }

    /// <summary>
    /// Runs at least one frame, since the condition is asked after each frame, and fails the test
    /// if it does not hold within 30 seconds.
    /// </summary>
    private static void RunUntil(Func<bool> isSo) => Assert.True(SpinWait.SpinUntil(() =>
    {
        GameLoop.RunFrame(0.001);
        return isSo();
    }, 30_000));

    /// <summary>
    /// Builds an object for packing. Its hooks stay silent: For is set only after AddComponent, and
    /// the tests find entries of the loaded copies only.
    /// </summary>
    private static GameObject Watcher(string name, string other)
    {
        var watcher = new GameObject(name, new Transform());
        watcher.AddComponent<Looker>().For = other;
        return watcher;
    }

    public sealed class Looker : Behaviour
    {
        /// <summary>Called once, when the next object with this component is activated.</summary>
        public static Action? First;

        /// <summary>Called once, when the next object with this component is destroyed.</summary>
        public static Action? Last;

        public static int Begun;
        public static int Frames;

        public string For = "";

        protected internal override void OnAdded()
        {
            seen.Add($"{GameObject.Name} sees {GameObject.Find(For).OrNull()?.Name ?? "nothing"}");
            // The field is emptied before the action runs. Otherwise an action that loads a scene
            // would be called again by the Lookers of that scene.
            Interlocked.Exchange(ref First, null)?.Invoke();
        }

        protected internal override void OnFirstFrame() => Begun++;

        protected internal override void OnFrame() => Frames++;

        protected internal override void OnDestroy()
        {
            seen.Add($"{GameObject.Name} ends");
            Interlocked.Exchange(ref Last, null)?.Invoke();
        }
    }
}
