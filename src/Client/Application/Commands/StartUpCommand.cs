using Addons.Pooling;
using KX.Const;
using KX.Core;
using KX.Manager;
using KX.Network;
using KX.Utility;

namespace KX.Command;

/// <summary>Brings up the managers.</summary>
public class StartUpCommand : ICommand
{
    /// <summary>Each may use those before it, so the order holds.</summary>
    private static readonly Type[] managers =
    [
        typeof(LuaResManager),
        typeof(AsyncRequestManager),
        typeof(ResourcesManager),
        typeof(LuaManager),
        typeof(GameManager),
        typeof(UIManager),
        typeof(InputManager),
        typeof(NetworkManager),
        typeof(EntityManager),
        typeof(SpawnPool),
        typeof(SocketManager),
        typeof(CutsceneManager),
        typeof(AreaManager),
        typeof(PerformanceManager),
        typeof(AudioManager),
        typeof(FootstepsManager),
        typeof(DropItemManager),
        typeof(MeshAnimatorManager),
        typeof(BatchManager),
        typeof(ChorvoxManager),
        typeof(ChatManager),
        typeof(AndroidReceiver),
        typeof(RenderManager),
    ];

    public void Execute(IMessage message)
    {
        foreach (var type in managers) AppFacade.instance.AddManager(type, IsComponent(type) ? null : Activator.CreateInstance(type));
        PrepareLoading(AppFacade.resManager);
        LayerDefine.SetWhoMeets();
        GameLog.Log($"{managers.Length} managers are up: {string.Join(", ", managers.Select(static type => type.Name))}.");
    }

    /// <summary>Loading is the base of all else, so the others tell it what it has to know of them.</summary>
    private static void PrepareLoading(ResourcesManager loading)
    {
        loading.handler = new ResourcesManagerHandler();
        loading.streamedLevel = StreamLevelTask.Create;
        loading.proceduralLevel = ProceduralLevelTask.Create;
        loading.worldEmptied += Facade.GetManager<RenderManager>().Clear;
    }

    private static bool IsComponent(Type type) => type.IsSubclassOf(typeof(Component));
}
