using KX.Const;
using KX.Core;
using KX.DevTools;
using KX.Manager;
using KX.Profiler;
using KX.Utility;
using Startup;

namespace KX;

/// <summary>Starts the game in its first scene, and enters every later one.</summary>
public class GlobalGenerator : StartUp
{
    private const string START_SCENE = "Init";

    /// <summary>The ground heights of a map that was entered without the first scene.</summary>
    public static MapCfgMgr? mapCfgMgr => MapCfgMgr.current;

    /// <summary>What the scene knows of its ground; null when it brings nothing.</summary>
    public static MapCfgData? mapData { get; protected set; }

    /// <summary>Where errors are reported; empty when the settings name no server.</summary>
    internal static string ErrorReportAddress =>
        ClientSettings.Current.ErrorReportServer is { Length: > 0 } server ? $"{server}/errorLogReport.php" : "";

    public override bool IsInitScene() => GameObject.Scene?.Name == START_SCENE;

    protected override void OnGameStartUp()
    {
        Application.Version = PkgVersion.ReadPackaged().version;
        ClientBuild.AskDevice();
        GameLog.Log(LogTexts.LogIsSet);
        GameLog.InitLog(true, !ClientBuild.IsForDevelopers, ErrorReportAddress);
        DebugTool.Start();
        CustomProfilerManager.ReadConfig();
        if (!CustomProfilerManager.IsProfiler) AppFacade.instance.StartUp();
    }

    protected override void OnEnterScene()
    {
        if (CustomProfilerManager.IsProfiler)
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
        LastWorkingVersion.Keep();
        EnterMap();
    }

    protected override void OnEnterAddtiveScene()
    {
        AppFacade.instance.EnterScene();
        AppFacade.batchManager.StartBatch(GameObject.Scene!);
    }

    /// <summary>Enters the scene as soon as its ground is known.</summary>
    protected void EnterMap()
    {
        var map = GameObject.GetOrAddComponent<MapCfgMgr>();
        map.enterGameAction = AppFacade.instance.EnterScene;
        map.Init(mapData);
    }

    /// <summary>Measures in place of playing. Where that can't be, the switch goes off again: no later start would be a game either.</summary>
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
