/*
 * Makes the single facade on first use and gives typed access to the managers. The instance getter
 * registers the base commands and stores the object in Facade.instance, which
 * FrameworkFacade.Manager reads in turn. The manager properties have a value only after START_UP
 * has run StartUpCommand, or after something else has added the manager.
 */
using Addons.Pooling;
using KX.Command;
using KX.Core;
using KX.Manager;

namespace KX;

/// <summary>The facade of this game: its own commands, its managers, and the way into the scripts.</summary>
[Exposed]
public class AppFacade : FrameworkFacade
{
    /// <summary>The one facade, made when it is first asked for.</summary>
    [Exposed]
    public static new AppFacade instance
    {
        get
        {
            if (Facade.instance is null)
            {
                var facade = new AppFacade();
                // The commands are registered before the facade is published, so whoever finds it
                // in Facade.instance can send START_UP right away.
                facade.RegisterBaseCommand();
                Facade.instance = facade;
            }

            return (Facade.instance as AppFacade)!;
        }
    }

    /// <summary>
    /// Manager keeps the found object per type and looks it up again once that object is destroyed,
    /// so frequent calls are cheap.
    /// </summary>
    [Exposed] public static LuaManager luaManager => Manager<LuaManager>();

    [Exposed] public static ResourcesManager resManager => Manager<ResourcesManager>();

    [Exposed] public static UIManager uiManager => Manager<UIManager>();

    [Exposed] public static new GameManager gameManager => Manager<GameManager>();

    [Exposed] public static EntityManager entityManager => Manager<EntityManager>();

    [Exposed] public static RenderManager renderManager => Manager<RenderManager>();

    [Exposed] public static CutsceneManager cutsceneManager => Manager<CutsceneManager>();

    [Exposed] public static AudioManager audioManager => Manager<AudioManager>();

    [Exposed] public static DropItemManager dropItemManager => Manager<DropItemManager>();

    [Exposed] public static BatchManager batchManager => Manager<BatchManager>();

    [Exposed] public static SpawnPool spawnPool => Manager<SpawnPool>();

    [Exposed] public static ChorvoxManager voiceManager => Manager<ChorvoxManager>();

    [Exposed] public static AndroidReceiver androidReceiver => Manager<AndroidReceiver>();

    /// <summary>Null until the scripts add one.</summary>
    [Exposed] public static SDKManager sdkManager => Manager<SDKManager>();

    /// <summary>
    /// START_UP and ENTER_SCENE must match the names that FrameworkFacade sends. Calling this again
    /// after the start-up would register START_UP anew, although StartUp had removed it.
    /// </summary>
    public void RegisterBaseCommand()
    {
        RegisterCommand("START_UP", typeof(StartUpCommand));
        RegisterCommand("ENTER_SCENE", typeof(EnterSceneCommand));
        RegisterCommand("showFPS", typeof(ShowFPSCommand));
    }
}
