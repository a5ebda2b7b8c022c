/*
 * Registers the client's managers with AppFacade when the message START_UP arrives. AppFacade ties
 * that message to this command, and FrameworkFacade.StartUp sends it and then removes the
 * registration, so one start-up runs the list once. Later code reaches the managers through the
 * static properties of the two facades.
 */
using Addons.Pooling;
using KX.Core;
using KX.Manager;
using KX.Network;
using KX.Utility;

namespace KX.Command;

/// <summary>Brings up the managers. Each may use those above it, so the order holds.</summary>
public class StartUpCommand : ICommand
{
    public void Execute(IMessage message)
    {
        var facade = AppFacade.instance;
        facade.AddManager(typeof(LuaResManager));
        facade.AddManager(typeof(AsyncRequestManager));
        facade.AddManager(typeof(ResourcesManager));
        facade.AddManager(typeof(LuaManager));
        facade.AddManager(typeof(GameManager));
        facade.AddManager(typeof(UIManager));
        // InputManager is a plain class without a base, so a finished instance is passed along
        // with its type.
        facade.AddManager(typeof(InputManager), new InputManager());
        facade.AddManager(typeof(NetworkManager));
        facade.AddManager(typeof(EntityManager));
        facade.AddManager(typeof(SpawnPool));
        facade.AddManager(typeof(SocketManager));
        facade.AddManager(typeof(CutsceneManager), new CutsceneManager());
        facade.AddManager(typeof(AreaManager));
        facade.AddManager(typeof(PerformanceManager));
        facade.AddManager(typeof(AudioManager));
        facade.AddManager(typeof(FootstepsManager));
        facade.AddManager(typeof(DropItemManager));
        facade.AddManager(typeof(BatchManager));
        facade.AddManager(typeof(ChorvoxManager));
        facade.AddManager(typeof(AndroidReceiver));
        facade.AddManager(typeof(RenderManager));
        // resManager looks the manager up in the facade, so this must come after ResourcesManager
        // is added.
        AppFacade.resManager.handler = new ResourcesManagerHandler();
        GameLog.Log("The managers are up.");
    }
}
