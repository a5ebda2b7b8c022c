/*
 * Checks that a GlobalGenerator starts the game once. The first one creates the managers on a
 * single object that outlives its scene, and later ones find that object again. This happens while
 * the component is being added, so the tests need no frames. The profiling switch of
 * CustomProfilerManager is static, so the tests that set it turn it off in a finally block.
 */
using KX;
using KX.Core;
using KX.Profiler;

namespace Client.Tests.Applications;

public sealed class StartUpTests : IDisposable
{
    private readonly TemporaryGame game = new(hasManagerObject: false);

    public void Dispose() => game.Dispose();

    [Fact]
    public void The_first_scene_creates_the_managers_in_order_and_later_scenes_keep_them()
    {
        new GameObject("start").AddComponent<GlobalGenerator>();

        var managers = AppFacade.instance.GetManager("GameManager") is Component manager ? manager.GameObject : null;
        Assert.NotNull(managers);
        // The order counts, not just the presence: a manager that is added or moved in the
        // start-up must be added or moved here too. Skip(1) passes over the component that
        // precedes the managers.
        Assert.Equal(
            ["LuaResManager", "AsyncRequestManager", "ResourcesManager", "LuaManager", "GameManager", "UIManager", "WorldAnchors",
             "NetworkManager", "EntityManager", "SpawnPool", "SocketManager", "AreaManager", "PerformanceManager", "AudioManager",
             "FootstepsManager", "DropItemManager", "MeshAnimatorManager", "BatchManager", "ChorvoxManager", "ChatManager", "AndroidReceiver",
             "RenderManager"],
            managers.Components.Skip(1).Select(component => component.GetType().Name));
        Assert.NotNull(AppFacade.inputManager);
        Assert.NotNull(AppFacade.cutsceneManager);

        Scenes.Create("meadow");
        new GameObject("start").AddComponent<GlobalGenerator>();
        Assert.Same(managers, GameObject.Find(StartUp.gameMgrName));
        // The start-up command is gone after its first use, so a later generator cannot run it
        // again.
        Assert.False(AppFacade.instance.HasCommand("START_UP"));
    }

    [Fact]
    public void Profiling_switched_on_in_the_running_game_leaves_later_scenes_unchanged()
    {
        new GameObject("start").AddComponent<GlobalGenerator>();
        CustomProfilerManager.SetConfig(true);
        try
        {
            Scenes.Destroy(Scenes.Loaded[0]);
            Scenes.Create("meadow");
            // MapCfgMgr is what a generator adds in a normal scene. Its presence shows that the
            // switch did not divert the later scene into a profiling run.
            Assert.NotNull(new GameObject("start").AddComponent<GlobalGenerator>().GetComponent<MapCfgMgr>());
        }
        finally
        {
            CustomProfilerManager.SetConfig(false);
        }
    }

    [Fact]
    public void A_profiling_run_starts_the_game_without_profiling_if_the_profiling_level_is_missing()
    {
        // Must be set before the generator is added, as the choice between the two kinds of start
        // is made there.
        CustomProfilerManager.SetConfig(true);
        try
        {
            // The profiling level is missing here.
            new GameObject("start").AddComponent<GlobalGenerator>();
            // The start itself has to turn the switch off, or the rest of the game would still act
            // as if it were being profiled.
            Assert.False(CustomProfilerManager.IsProfiler);
            Assert.NotNull(AppFacade.instance.GetManager("GameManager"));
        }
        finally
        {
            CustomProfilerManager.SetConfig(false);
        }
    }
}
