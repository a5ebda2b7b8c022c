/*
 * Checks the lifetime of two kinds of singleton, one that belongs to a scene and one that outlives
 * it, and of delayed calls bound to a scene. A first scene exists before each test, and destroying
 * it shows which objects go with it.
 */
using KX.Utility;

namespace Client.Tests.Foundation;

public sealed class SingletonTests : IDisposable
{
    private readonly Scene first = Scenes.Create("first");

    public void Dispose() => Scenes.DestroyAll();

    [Fact]
    public void A_scene_singleton_is_created_once_and_destroyed_with_its_scene()
    {
        var one = SceneSingle.instance;
        Assert.Same(one, SceneSingle.instance);
        Assert.Equal(1, one.Inits);
        Assert.Equal("Singleton of Client.Tests.Foundation.SingletonTests+SceneSingle", one.GameObject.Name);

        var next = Scenes.Create("next");
        Scenes.Destroy(first);
        // The variable still holds a reference. The comparison with == is true because the engine
        // treats a destroyed object as null.
        Assert.True(one == null);
        Assert.Same(next, SceneSingle.instance.GameObject.Scene);
    }

    [Fact]
    public void A_singleton_found_in_the_scene_is_returned_without_calling_its_initialization()
    {
        // Removes the instance that the getter has just created, so that the getter must look for
        // the placed one.
        EngineObject.DestroyNow(SceneSingle.instance.GameObject);
        var placed = new GameObject("placed").AddComponent<SceneSingle>();
        Assert.Same(placed, SceneSingle.instance);
        Assert.Equal(0, placed.Inits);
    }

    [Fact]
    public void A_persistent_singleton_survives_scene_changes_and_destroys_a_second_instance()
    {
        Assert.False(LastingSingle.hasInstance);
        var one = LastingSingle.instance;
        var second = new GameObject("second").AddComponent<LastingSingle>();
        GameLoop.RunFrame(0.01);
        Assert.True(second == null);
        Assert.False(one == null);

        Scenes.Destroy(first);
        Assert.Same(one, LastingSingle.instance);
    }

    [Fact]
    public void A_delayed_call_runs_once_in_a_later_frame_unless_its_scene_is_destroyed()
    {
        int calls = 0;
        // Even with a delay of 0 the call waits for a frame and does not run inside DelayRun.
        UICoroutineManager.instance.DelayRun(() => calls++, 0);
        Assert.Equal(0, calls);
        GameLoop.RunFrame(0.01);
        GameLoop.RunFrame(0.01);
        Assert.Equal(1, calls);

        UICoroutineManager.instance.DelayRun(() => calls++, 0.01f);
        Scenes.Destroy(first);
        // The frame of 0.1 s is longer than the delay of 0.01 s, so only the destroyed scene
        // explains why the count stays 1.
        GameLoop.RunFrame(0.1);
        Assert.Equal(1, calls);
    }

    private sealed class SceneSingle : MonoSingleton<SceneSingle>
    {
        public int Inits { get; private set; }

        public override void Init() => Inits++;
    }

    /// <summary>
    /// The namespace is needed to pick the persistent base class, because SceneSingle derives from
    /// another class of the same name.
    /// </summary>
    private sealed class LastingSingle : Framework.MonoSingleton<LastingSingle>;
}
