using System.Collections;
using KX.Core;
using KX.Manager;
using KX.Utility;
using Velmora.Manager;

namespace KX.SceneEntry;

// Bringing the game up to date with the publisher's kits. They drive the start through callbacks.
public partial class InitSceneEntry
{
    private SurgelManager? surgelManager;
    private TorrinManager? torrinManager;

    private IEnumerator StartKits()
    {
        surgelManager = SurgelManager.Instance;
        surgelManager.SetProgressValueCallBack(SetLoadingProgressValue);
        surgelManager.SetShowUpdateChoicesCallBack(ShowUpdateChoices);
        surgelManager.SetConfigUpdateSuccessCallBack(SurgelConfigUpDateSuccess);
        surgelManager.SetSurgelAllUpdateSuccessCallBack(SurgelAllUpdateSuccess);

        torrinManager = TorrinManager.Instance;
        torrinManager.SetProgressValueCallBack(SetLoadingProgressValue);
        torrinManager.SetTorrinDownloadCallBack(TorrinResUpDateSuccess);
        torrinManager.SetGameDllDownloadCallBack(GameDllDownloadSuccess);

        yield return updaterHandler.PreLoadBuildInPkgInfoForTorrin();
        GameLog.Log("torrinLog", LogTexts.KitStarts);
        GameLog.Log("torrinLog", "InitAndCheckUpdate called");
        surgelManager.SurgelDoUpdate();
    }

    private void PumpKits()
    {
        if (!ClientBuild.IsUpdatedByKits || surgelManager is null || torrinManager is null) return;
        surgelManager.SurgelUpdate();
        torrinManager.OnTorrinUpdate();
    }

    public void SetLoadingProgressValue(int current, int total, string message) => model.UpdateLoadingProgress(current, total, message);

    public void ShowUpdateChoices() => UpdateChoose(true);

    public void UpdateChoose(bool update) => surgelManager?.UpdateChoose(update);

    public void SurgelConfigUpDateSuccess() => Continue(ReadKitConfiguration());

    public void SurgelAllUpdateSuccess() => Continue(UnpackAfterKits());

    public void GameDllDownloadSuccess() => torrinManager?.DoTorrinUpDatePreGame();

    public void TorrinResUpDateSuccess() => Continue(PreResUpDateSuccessCor());

    private IEnumerator ReadKitConfiguration()
    {
        yield return updaterHandler.Initialize_Torrin(initSceneUIManager);
        if (!UpdaterHandler.UpdaterConfig.Current.isHideProgerssBar) initUI.ShowProgress();
        surgelManager!.SurgelDoGrayAppUpdate();
    }

    private IEnumerator UnpackAfterKits()
    {
        GameLog.Log("torrinLog", "SurgelAllUpdateSuccessCor called");
        ServerListUpdater.instance.updaterHandler = updaterHandler;
        if (SurgelUpdater.Instance.isNewAPK())
        {
            LuaUpdater.instance = new LuaUpdater(updaterHandler, model);
            yield return LuaUpdater.instance.PreUnZipLua_SurgelTorrin();
            SurgelUpdater.Instance.SetAppVer();
        }

        // The kits vouch for what they bring.
        string own = $"{Folders.Lasting}/{TorrinUpDater.Instance.GetGrayName()}/bundles", common = $"{Folders.Lasting}/Common/bundles";
        AppFacade.resManager.handler.downloads = [new BundleFolder(own), new BundleFolder(common)];
        yield return ServerListUpdater.instance.Initialize();
        TorrinUpDater.Instance.InitTorrin();
        TorrinUpDater.Instance.DownloadDllmd5();
    }

    private IEnumerator UpdateRoutine_SurgelTorrin()
    {
        if (UpdaterHandler.UpdaterConfig.Current.isOpenCheckAndroidUdid) yield return FetchDeviceList();
        DeviceInfo.InitAddObserverNetWork();
        yield return StartScripts();
    }
}
