using Addons.Pooling;
using KX.Const;
using KX.Core;
using KX.Manager;
using KX.Network;
using KX.Utility;

namespace KX.Command;

/// <summary>Creates the managers, and sets the callbacks of resource loading and the collisions between layers.</summary>
public class StartUpCommand : ICommand
{
    /// <summary>The managers in the order of their creation. Each may use those before it.</summary>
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
        SetLoadingCallbacks(AppFacade.resManager);
        LayerDefine.SetCollisions();
        GameLog.Log($"{managers.Length} managers are up: {string.Join(", ", managers.Select(static type => type.Name))}.");
    }

    /// <summary>Sets the callbacks by which resource loading uses higher layers without a dependency on them.</summary>
    private static void SetLoadingCallbacks(ResourcesManager loading)
    {
        loading.handler = new ResourcesManagerHandler();
        loading.streamedLevel = StreamLevelTask.Create;
        loading.proceduralLevel = ProceduralLevelTask.Create;
        loading.worldEmptied += Facade.GetManager<RenderManager>().Clear;
    }

    private static bool IsComponent(Type type) => type.IsSubclassOf(typeof(Component));
}
