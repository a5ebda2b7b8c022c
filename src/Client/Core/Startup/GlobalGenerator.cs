using KX.Core;

namespace KX;

/// <summary>Starts the game in its first scene, and enters every later one.</summary>
public class GlobalGenerator : StartUp
{
    private const string START_SCENE = "Init";

    /// <summary>The ground heights of a map that was entered without the first scene.</summary>
    public static MapCfgMgr? mapCfgMgr { get; private set; }

    public override bool IsInitScene() => GameObject.Scene?.Name == START_SCENE;

    protected override void OnGameStartUp() => AppFacade.instance.StartUp();

    protected override void OnEnterScene()
    {
        if (IsInitScene())
        {
            AppFacade.instance.EnterScene();
            return;
        }

        mapCfgMgr = GameObject.GetOrAddComponent<MapCfgMgr>();
        mapCfgMgr.enterGameAction = AppFacade.instance.EnterScene;
        mapCfgMgr.Init();
    }

    protected override void OnEnterAddtiveScene()
    {
        AppFacade.instance.EnterScene();
        AppFacade.batchManager.StartBatch(GameObject.Scene!);
    }
}
