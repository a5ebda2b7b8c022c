/*
 * Updates the game with its own updaters and then starts the scripts. PreResUpDateSuccessCor runs
 * UpdateRoutine when no kits are used. The updaters share one updaterHandler and model, and are
 * initialized one after another, with Enter announcing each stage. EditionUpdater comes after
 * them, because it works with the script and resource updaters, and gets Enter as a callback.
 */
using System.Collections;
using KX.Const;
using KX.Core;
using KX.Manager;
using KX.Utility;
using Velmora.Manager;

namespace KX.SceneEntry;

// The boot sequence for updates by the game's own updaters, not the publisher's kits.
public partial class InitSceneEntry
{
    /// <summary>
    /// UpdateRoutine itself enters stages 0 to 4 of these; EditionUpdater can enter more through
    /// its callback.
    /// </summary>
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
        TargetResourcesUpdater.Instance.RestoreCurrentSubPackage();
        Enter(stage: 1, code: 4);
        yield return packages.Initialize(updaterHandler.pkgVer);
        Enter(stage: 2, code: 5);
        yield return lua.Initialize();
        Enter(stage: 3, code: 6);
        yield return resources.Initialize();
        Enter(stage: 4, code: 7);
        yield return servers.Initialize();
        yield return new EditionUpdater(updaterHandler, model, lua, resources) { Entered = Enter }.Update();
        yield return new WaitSeconds(0.1f);

        // The resources may still be busy while the device list is fetched. The loop below then
        // checks them once per frame, so the scripts start only after IsDone returns true.
        if (UpdaterHandler.UpdaterConfig.Current.isOpenCheckAndroidUdid) yield return FetchDeviceList();
        while (!resources.IsDone()) yield return null;

        DeviceInfo.InitAddObserverNetWork();
        yield return StartScripts();
    }

    /// <summary>
    /// Sends the code to the publisher and shows the stage as progress: stage 2 with code 5 sends 5
    /// and shows 2 of 7.
    /// </summary>
    private void Enter(int stage, int code)
    {
        Report(code);
        model.UpdateLoadingProgress(stage, Stages, Texts.Preparing);
    }

    /// <summary>Downloads the list of devices with early access into <see cref="PUtil.androidUdid"/>. A failure is only logged.</summary>
    private static IEnumerator FetchDeviceList()
    {
        using var loader = new BuildInFileLoader($"{ClientSettings.Current.WebConfigServer}/webconfig/velmora/android_udid.txt");
        yield return FrameworkFacade.asyncManager.StartRequest(loader);
        // After a failure the earlier list stays in place and the boot goes on.
        if (loader.state == BuildInFileLoader.RequestState.Success) PUtil.androidUdid = loader.text ?? "";
        else GameLog.LogError($"{loader.path}\n{loader.error}");
    }
}
