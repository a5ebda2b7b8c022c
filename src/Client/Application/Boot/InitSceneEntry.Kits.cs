/*
 * Runs the boot when the publisher's kits do the updating, as a chain of callbacks and routines.
 * StartKits sets the callbacks and starts Surgel, whose callbacks then run ReadKitConfiguration
 * and UnpackAfterKits. The latter joins the common path in PreResUpDateSuccessCor, which comes
 * back here for UpdateRoutine_SurgelTorrin. The callbacks start their routines through Continue,
 * so that OnFrame watches them for errors.
 */
using System.Collections;
using KX.Const;
using KX.Core;
using KX.Manager;
using KX.Utility;
using Velmora.Manager;

namespace KX.SceneEntry;

// The boot sequence for updates by the publisher's kits, which call back after their steps.
public partial class InitSceneEntry
{
    private static SurgelUpdater Surgel => SurgelUpdater.Instance;

    private static TorrinUpDater Torrin => TorrinUpDater.Instance;

    private IEnumerator StartKits()
    {
        (Surgel.progressValueFunc, Torrin.ProgressValueCallBack) = (SetLoadingProgressValue, SetLoadingProgressValue);
        (Surgel.showUpdateChoicesFunc, Surgel.configUpdateSuccessFunc) = (ShowUpdateChoices, SurgelConfigUpDateSuccess);
        Surgel.surgelAllUpdateSuccessCallBack = SurgelAllUpdateSuccess;

        yield return updaterHandler.PreLoadBuildInPkgInfoForTorrin();
        GameLog.Log("torrinLog", LogTexts.KitStarts);
        // The routine ends with this call, and the boot goes on only through the callbacks, so
        // they must be set before it.
        Surgel.SurgelDoUpdate();
    }

    /// <summary>Shows the progress of a download, given in kilobytes, and a message.</summary>
    public void SetLoadingProgressValue(int current, int total, string message)
    {
        // The factor is a double because an int product would overflow from 2097152 kilobytes on.
        // 512 of 2048 becomes 524288 of 2097152 bytes.
        model.UpdateKitProgress(current * 1024.0, total * 1024.0);
        model.importentMessage = message;
    }

    /// <summary>
    /// Accepts the update without asking the player.
    /// </summary>
    public void ShowUpdateChoices() => UpdateChoose(true);

    public void UpdateChoose(bool update) => Surgel.UpdateChoose(update);

    public void SurgelConfigUpDateSuccess() => Continue(ReadKitConfiguration());

    public void SurgelAllUpdateSuccess() => Continue(UnpackAfterKits());

    private IEnumerator ReadKitConfiguration()
    {
        yield return updaterHandler.Initialize_Torrin(initSceneUIManager);
        if (!UpdaterHandler.UpdaterConfig.Current.isHideProgerssBar) initUI.ShowProgress();
        Surgel.SurgelDoGrayAppUpdate();
    }

    private IEnumerator UnpackAfterKits()
    {
        GameLog.Log("torrinLog", "SurgelAllUpdateSuccessCor called");
        ServerListUpdater.instance.updaterHandler = updaterHandler;
        // Unpacks for a new package, and also if the script folder is missing. SetAppVer comes
        // last, so it isn't reached when the unpacking throws.
        if (Surgel.isNewAPK() || !Directory.Exists(LuaConst.luaScriptDir))
        {
            LuaUpdater.instance = new LuaUpdater(updaterHandler, model);
            yield return LuaUpdater.instance.PreUnZipLua_SurgelTorrin();
            Surgel.SetAppVer();
        }

        AppFacade.resManager.handler.downloads = [Torrin];
        ResourcesUpdater.instance = new ResourcesUpdater(updaterHandler, model, AppFacade.resManager.handler);
        yield return ServerListUpdater.instance.Initialize();
        yield return Torrin.UpdateCode();
        yield return Torrin.UpdateGame();
        yield return PreResUpDateSuccessCor();
    }

    /// <summary>
    /// Takes the place of UpdateRoutine after the kits' updates, so mainly the device list and the
    /// scripts are left.
    /// </summary>
    private IEnumerator UpdateRoutine_SurgelTorrin()
    {
        if (UpdaterHandler.UpdaterConfig.Current.isOpenCheckAndroidUdid) yield return FetchDeviceList();
        DeviceInfo.InitAddObserverNetWork();
        // From now on the scripts may show the progress of downloads.
        Torrin.ProgressValueCallBack = null;
        yield return StartScripts();
    }
}
