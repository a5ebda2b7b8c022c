using System.Collections;
using KX.Const;
using KX.Core;
using KX.Manager;
using KX.Utility;
using Velmora.Manager;

namespace KX.SceneEntry;

// Bringing the game up to date with its own updaters.
public partial class InitSceneEntry
{
    private const int Stages = 7;

    private IEnumerator UpdateRoutine()
    {
        UpdaterHandler.serverConfigMarker = 1;
        var packages = PackageUpdater.instance = new PackageUpdater(updaterHandler, model);
        var lua = LuaUpdater.instance = new LuaUpdater(updaterHandler, model);
        var resources = ResourcesUpdater.instance = new ResourcesUpdater(updaterHandler, model, AppFacade.resManager.handler);
        var servers = ServerListUpdater.instance;
        servers.updaterHandler = updaterHandler;

        model.ChangeStage(UpdaterStage.UpdaterInitializing);
        yield return updaterHandler.Initialize(initSceneUIManager);
        yield return TargetResourcesUpdater.Instance.Init();
        yield return lua.PreUnZipLua();

        Enter(stage: 0, code: 3);
        TargetResourcesUpdater.Instance.TakeUpWhereItWas();
        Enter(stage: 1, code: 4);
        yield return packages.Initialize(updaterHandler.pkgVer);
        Enter(stage: 2, code: 5);
        yield return lua.Initialize();
        Enter(stage: 3, code: 6);
        yield return resources.Initialize();
        Enter(stage: 4, code: 7);
        yield return servers.Initialize();
        Enter(stage: 5, code: 8);
        yield return lua.CheckLuaUpdate();
        Enter(stage: 6, code: 9);
        yield return resources.CheckResUpdate();
        Enter(stage: 7, code: 10);
        yield return new WaitSeconds(0.1f);

        if (UpdaterHandler.UpdaterConfig.Current.isOpenCheckAndroidUdid) yield return FetchDeviceList();
        if (updaterHandler.enableUpdater && !PackageUpdater.HasNewApk()) yield return Download(lua, resources);
        while (!resources.IsDone()) yield return null;

        DeviceInfo.InitAddObserverNetWork();
        yield return StartScripts();
    }

    private void Enter(int stage, int code)
    {
        Report(code);
        model.UpdateLoadingProgress(stage, Stages, Texts.Preparing);
    }

    /// <summary>Downloads what is new. Where that may cost the player something, it asks first.</summary>
    private IEnumerator Download(LuaUpdater lua, ResourcesUpdater resources)
    {
        GameLog.Log($"9.luaUpdater.newVersionAvailable:{lua.newVersionAvailable}---resUpdater.newVersionAvailable:{resources.newVersionAvailable}---resUpdater.updateTyp:{resources.updateType}");
        if (!lua.newVersionAvailable && !resources.newVersionAvailable) yield break;

        model.luaUpdaterAvailable = lua.newVersionAvailable;
        model.resUpdaterAvailable = resources.newVersionAvailable;
        yield return resources.InitPatchDiff([.. resources.activePatchList, .. resources.preloadedPatchList]);
        if (resources.updateType == PatchUpdateType.Confirm || Engine.Platform.Network.Reachability != Reachability.Local)
        {
            string title = Texts.Of("BEFRORE_DOWNING_TITLE"), size = string.Format(Texts.Of("BEFRORE_DOWNING_TIPS"), (lua.DownloadSize + resources.DownloadSize) / 1048576.0);
            // Whoever may decline goes on with what is there.
            var answer = resources.updateType == PatchUpdateType.Confirm
                ? initSceneUIManager.WaitMessageBox(title, size, Texts.Of("BTN_CANCEL"), Texts.Of("BTN_OK"))
                : initSceneUIManager.WaitMessageBox(title, size, Texts.Of("BTN_OK"));
            yield return FrameworkFacade.asyncManager.StartRequest(answer);
            if (!answer.isRightButtonClicked) yield break;
        }

        if (lua.newVersionAvailable) yield return lua.LuaUpdateRoutine();
        if (resources.newVersionAvailable) yield return resources.ResUpdateRoutine();
    }

    /// <summary>Fetches the list of devices that may play before everybody else.</summary>
    private static IEnumerator FetchDeviceList()
    {
        using var loader = new BuildInFileLoader($"{ClientSettings.Current.WebConfigServer}/webconfig/velmora/android_udid.txt");
        yield return FrameworkFacade.asyncManager.StartRequest(loader);
        if (loader.state == BuildInFileLoader.RequestState.Success) PUtil.androidUdid = loader.text ?? "";
        else GameLog.LogError($"{loader.path}\n{loader.error}");
    }
}
