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
                facade.RegisterBaseCommand();
                Facade.instance = facade;
            }

            return (Facade.instance as AppFacade)!;
        }
    }

    [Exposed] public static LuaManager luaManager => GetManager<LuaManager>();

    [Exposed] public static ResourcesManager resManager => GetManager<ResourcesManager>();

    [Exposed] public static UIManager uiManager => GetManager<UIManager>();

    [Exposed] public static new GameManager gameManager => GetManager<GameManager>();

    [Exposed] public static EntityManager entityManager => GetManager<EntityManager>();

    [Exposed] public static RenderManager renderManager => GetManager<RenderManager>();

    [Exposed] public static CutsceneManager cutsceneManager => GetManager<CutsceneManager>();

    [Exposed] public static AudioManager audioManager => GetManager<AudioManager>();

    [Exposed] public static DropItemManager dropItemManager => GetManager<DropItemManager>();

    [Exposed] public static BatchManager batchManager => GetManager<BatchManager>();

    [Exposed] public static SpawnPool spawnPool => GetManager<SpawnPool>();

    [Exposed] public static ChorvoxManager voiceManager => GetManager<ChorvoxManager>();

    [Exposed] public static AndroidReceiver androidReceiver => GetManager<AndroidReceiver>();

    /// <summary>Null until the scripts add one.</summary>
    [Exposed] public static SDKManager sdkManager => GetManager<SDKManager>();

    public void RegisterBaseCommand()
    {
        RegisterCommand("START_UP", typeof(StartUpCommand));
        RegisterCommand("ENTER_SCENE", typeof(EnterSceneCommand));
        RegisterCommand("showFPS", typeof(ShowFPSCommand));
    }

    /// <summary>Gives message names to the scripts. From then on no view hears them.</summary>
    [Exposed]
    public void RegisterLuaCommand(string[] cmdNames)
    {
        foreach (string name in cmdNames) RegisterCommand(name, typeof(LuaCommand));
    }

    /// <summary>A packet that the scripts claimed goes straight to them, without a message and a command around it: many come in every frame.</summary>
    public override bool SendMessageCommand(string message, nint pbody, int bodysize, int cmdid)
    {
        if (Controller.instance.GetCommand(message) != typeof(LuaCommand)) return base.SendMessageCommand(message, pbody, bodysize, cmdid);
        LuaCommand.OnPacket(message, pbody, bodysize, cmdid);
        return true;
    }

    // ---- Calls into the scripts, by the dotted name of a function ---------------------------------------------

    [Exposed] public void CallLua(string funcName) => luaManager.CallFunction(funcName);

    public override void CallLua<T1>(string funcName, T1 arg1) => luaManager.CallFunction(funcName, arg1);

    public void CallLua<T1, T2>(string funcName, T1 arg1, T2 arg2) => luaManager.CallFunction(funcName, arg1, arg2);

    public void CallLua<T1, T2, T3>(string funcName, T1 arg1, T2 arg2, T3 arg3) => luaManager.CallFunction(funcName, arg1, arg2, arg3);

    public R? CallLua<R>(string funcName) => luaManager.CallFunction<R>(funcName);

    public R? CallLua<T1, R>(string funcName, T1 arg1) => luaManager.CallFunction<T1, R>(funcName, arg1);

    public R? CallLua<T1, T2, R>(string funcName, T1 arg1, T2 arg2) => luaManager.CallFunction<T1, T2, R>(funcName, arg1, arg2);

    public R? CallLua<T1, T2, T3, R>(string funcName, T1 arg1, T2 arg2, T3 arg3) =>
        luaManager.CallFunction<T1, T2, T3, R>(funcName, arg1, arg2, arg3);
}
