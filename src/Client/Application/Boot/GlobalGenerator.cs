using KX.Const;
using KX.Core;
using KX.DevTools;
using KX.Manager;
using KX.Profiler;
using KX.Utility;
using Startup;

namespace KX;

/// <summary>The entry component of this game's scenes: starts the game in the first one, and enters the maps of later ones.</summary>
public class GlobalGenerator : StartUp
{
    private const string START_SCENE = "Init";

    /// <summary>The map manager of the current scene, even if that has no terrain; null in the first scene.</summary>
    public static MapCfgMgr? mapCfgMgr => MapCfgMgr.current;

    /// <summary>The terrain data of the scene; null when it has none.</summary>
    public static MapCfgData? mapData { get; protected set; }

    /// <summary>The address for error reports; empty when the settings name no server.</summary>
    internal static string ErrorReportAddress =>
        ClientSettings.Current.ErrorReportServer is { Length: > 0 } server ? $"{server}/errorLogReport.php" : "";

    public override bool IsInitScene() => GameObject.Scene?.Name == START_SCENE;

    protected override void OnGameStartUp()
    {
        Application.Version = PkgVersion.ReadPackaged().version;
        ClientBuild.InitializeFromDevice();
        GameLog.Log(LogTexts.SettingLog);
        GameLog.InitLog(true, !ClientBuild.IsForDevelopers, ErrorReportAddress);
        DebugTool.Start();
        CustomProfilerManager.ReadConfig();
        if (!CustomProfilerManager.IsProfiler) AppFacade.instance.StartUp();
    }

    protected override void OnEnterScene()
    {
        // In profiler mode, the game has no managers. The setting itself may already have been changed for the next start.
        if (!AppFacade.gameManager)
        {
            if (!ProfilerStart.isProfiling) OpenProfiler();
            return;
        }

        if (IsInitScene())
        {
            AppFacade.instance.EnterScene();
            return;
        }

        CrashLoopGuard.Pass();
        LastWorkingVersion.BackUp();
        EnterMap();
    }

    protected override void OnEnterAddtiveScene()
    {
        AppFacade.instance.EnterScene();
        AppFacade.batchManager.StartBatch(GameObject.Scene!);
    }

    /// <summary>Loads the map from the scene's terrain data, and then enters the scene.</summary>
    protected void EnterMap()
    {
        var map = GameObject.GetOrAddComponent<MapCfgMgr>();
        map.enterGameAction = AppFacade.instance.EnterScene;
        map.Init(mapData);
    }

    /// <summary>Opens the profiling level instead of the game. If there is none, switches profiling off and starts the game after all.</summary>
    private static void OpenProfiler()
    {
        CustomProfilerManager.InitResManager(AppFacade.instance);
        var level = CustomProfilerManager.resManager!.LoadLevel("profiler")!;
        level.AddAction(() =>
        {
            if (!level.isError) return;
            CustomProfilerManager.SetConfig(false);
            AppFacade.instance.StartUp();
            AppFacade.instance.EnterScene();
        });
    }
}
