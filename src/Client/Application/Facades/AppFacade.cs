using Addons.Pooling;
using KX.Command;
using KX.Core;
using KX.Manager;

namespace KX;

/// <summary>The facade of this game: its commands, its managers, and calls to script functions.</summary>
[Exposed]
public class AppFacade : FrameworkFacade
{
    /// <summary>The single instance, created on first use.</summary>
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

    /// <summary>An empty login interface for old scripts; null until a script adds it.</summary>
    [Exposed] public static SDKManager sdkManager => GetManager<SDKManager>();

    public void RegisterBaseCommand()
    {
        RegisterCommand("START_UP", typeof(StartUpCommand));
        RegisterCommand("ENTER_SCENE", typeof(EnterSceneCommand));
        RegisterCommand("showFPS", typeof(ShowFPSCommand));
    }

    /// <summary>
    /// Delivers the messages with these names to the scripts, instead of to the views. Those that scripts send with
    /// <see cref="Facade.LuaSendMessageCommand(string)"/> are then not delivered at all.
    /// </summary>
    [Exposed]
    public void RegisterLuaCommand(string[] cmdNames)
    {
        foreach (string name in cmdNames) RegisterCommand(name, typeof(LuaCommand));
    }

    /// <summary>Delivers a server packet. Returns whether a command or view is registered for it.</summary>
    /// <param name="pbody">The body of the packet. Only valid during the call.</param>
    public override bool SendMessageCommand(string message, nint pbody, int bodysize, int cmdid)
    {
        if (Controller.instance.GetCommand(message) != typeof(LuaCommand)) return base.SendMessageCommand(message, pbody, bodysize, cmdid);
        // Without an allocated message and command: many of these packets arrive in every frame.
        LuaCommand.OnPacket(message, pbody, bodysize, cmdid);
        return true;
    }

    // ---- Calls to script functions by their dotted name -------------------------------------------------------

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
