using KX.Core;
using KX.Utility;
using Nimbrel;
using Nimbrel.Surgel;
using Nimbrel.Vantkit;
using QuivMobile;

namespace KX.Manager;

/// <summary>Updates the game with the publisher's update kit: first the resources and the update configuration, then the program.</summary>
public sealed class SurgelUpdater : SurgelCallBackInterface, SurgelDateInterface
{
    /// <summary>The version of this program, as numbered by the update kit.</summary>
    internal static string ProgramVersion => PkgVersion.ReadPackaged().programVersion;

    private const string SourceVersionKey = "SourceVersion", ProgramVersionKey = "AppVersion", IsUnpackedKey = "isFirstExtarctFinished";
    private const string FirstFolder = "root/animdata";

    /// <summary>The id of this distribution channel in the update kit.</summary>
    public static uint surgelChannelId = 2597;

    /// <summary>The address of the update kit's server.</summary>
    public static string gameUpdateUrl = "";

    private static SurgelUpdater? instance;

    static SurgelUpdater() => Facade.Over += static () =>
    {
        instance?.mgr?.StopUpdateService();
        instance = null;
    };

    private surgelStage stage = surgelStage.grayResUpdate;
    private SurgelMgr? mgr;
    private bool exitUpdate;
    private string userId = "", worldId = "9999";

    private SurgelUpdater()
    {
        IQuivLibrary.Installed ??= new LocalUpdateKit();
        var level = VantkitTools.GetConfig("VANTKIT_NIMBREL_LOG_ENABLE", false) ? LogPriority.Debug : LogPriority.Error;
        INimbrel.Instance.SetLogger(level, static (_, text) => GameLog.Log("nimbrel", text));
        if (isNewAPK()) PrefsUtil.SetBool(IsUnpackedKey, false);
    }

    private enum surgelStage
    {
        firstExtarct = 0,
        grayResUpdate = 1,
        grayAppUpdate = 2,
        grayFinish = 3,
    }

    public static SurgelUpdater Instance => instance ??= new SurgelUpdater();

    /// <summary>The version of the resources that the update kit has installed.</summary>
    internal string SourceVersion { get; private set; } = PrefsUtil.GetString(SourceVersionKey, "1.0.0.1");

    /// <summary>Called while resources are unpacked or a program is downloaded: kilobytes so far, kilobytes in total, and the text to show.</summary>
    public Action<int, int, string>? progressValueFunc { get; set; }

    /// <summary>
    /// Called after the step that updates the resources, even if there was no update. The subscriber has to continue with
    /// <see cref="SurgelDoGrayAppUpdate"/>.
    /// </summary>
    public Action? configUpdateSuccessFunc { get; set; }

    /// <summary>Called when there is an optional update. The subscriber has to accept or decline it with <see cref="UpdateChoose"/>.</summary>
    public Action? showUpdateChoicesFunc { get; set; }

    public Action? surgelAllUpdateSuccessCallBack { get; set; }

    // ---- Update steps ----------------------------------------------------------------------------------------

    public void SurgelDoUpdate()
    {
        switch (stage)
        {
            case surgelStage.grayResUpdate:
                GameLog.Log("torrinLog", $"{LogTexts.KitUpdatesResources}userid={userId},worldid={worldId}");
                SourceUpdate(isGray: true);
                break;
            case surgelStage.grayAppUpdate:
                GameLog.Log("torrinLog", $"{LogTexts.KitUpdatesProgram}userid={userId},worldid={worldId}");
                AppUpdate(isGray: true);
                break;
            case surgelStage.grayFinish:
                GameLog.Log("torrinLog", LogTexts.KitUpdateFinished);
                exitUpdate = true;
                surgelAllUpdateSuccessCallBack?.Invoke();
                break;
            default:
                GameLog.Log("torrinLog", LogTexts.KitUnpacks);
                FirstExtract(0);
                break;
        }
    }

    public void SurgelDoGrayUpdate() => BeginStage(surgelStage.grayResUpdate);

    public void SurgelDoGrayAppUpdate() => BeginStage(surgelStage.grayAppUpdate);

    /// <summary>Lets the update kit raise its notifications, and stops it when the update has ended. Has to be called every frame.</summary>
    public void SurgelUpdate()
    {
        mgr?.DriveUpdateService();
        if (!exitUpdate) return;
        exitUpdate = false;
        mgr?.StopUpdateService();
        mgr = null;
    }

    public void UpdateChoose(bool bUpdate)
    {
        if (bUpdate && mgr is not null)
        {
            mgr.Continue();
            return;
        }

        GameLog.Log(LogTexts.PlayerDeclines);
        exitUpdate = true;
        StartNextStep();
    }

    /// <summary>Sets the game server and the player. They determine whether the kit offers updates in a staged rollout.</summary>
    public void SetGrayInfo(string worldId, string userId) => (this.worldId, this.userId) = (worldId, userId);

    /// <summary>Whether the version of the program differs from that of the last call of <see cref="SetAppVer"/>.</summary>
    public bool isNewAPK() => PrefsUtil.GetString(ProgramVersionKey, "") != ProgramVersion;

    public void SetAppVer() => PrefsUtil.SetString(ProgramVersionKey, ProgramVersion);

    private void BeginStage(surgelStage next)
    {
        stage = next;
        SurgelDoUpdate();
    }

    /// <summary>After updating the resources, calls <see cref="configUpdateSuccessFunc"/>; after updating the program, ends the update.</summary>
    private void StartNextStep()
    {
        if (stage == surgelStage.grayAppUpdate) BeginStage(surgelStage.grayFinish);
        else if (stage == surgelStage.grayResUpdate) configUpdateSuccessFunc?.Invoke();
    }

    // ---- Operations of the kit -------------------------------------------------------------------------------

    public void AppUpdate(bool isGray) => Start(UpdateInitType.OnlyProgram, isGray);

    public void SourceUpdate(bool isGray) => Start(UpdateInitType.OnlySource, isGray);

    /// <summary>Unpacks the resources of the package: all (0), those in <see cref="FirstFolder"/> (1), or what is damaged (2).</summary>
    public void FirstExtract(int i) =>
        Start(i switch { 0 => UpdateInitType.Only_FirstExtract_All, 1 => UpdateInitType.Only_FirstExtract_Part, _ => UpdateInitType.Only_FirstExtract_Fix });

    /// <summary>Repairs resources that differ from those on the server.</summary>
    /// <param name="i">The resources that may be repaired from the package: none (0), those in <see cref="FirstFolder"/> (1), or all (2).</param>
    public void FixSource(int i) =>
        Start(i switch { 0 => UpdateInitType.SourceCheckAndSync, 1 => UpdateInitType.SourceCheckAndSync_Optimize_Part, _ => UpdateInitType.SourceCheckAndSync_Optimize_Full });

    private void Start(UpdateInitType type, bool isGray = false)
    {
        bool isPartial = type is UpdateInitType.Only_FirstExtract_Part or UpdateInitType.Only_FirstExtract_Fix or UpdateInitType.SourceCheckAndSync_Optimize_Part;
        mgr?.StopUpdateService();
        exitUpdate = false;
        mgr = new SurgelMgr(this, this);
        var info = new UpdateInitInfo
        {
            updateInitType = type,
            gameUpdateUrl = gameUpdateUrl,
            updateChannelId = surgelChannelId,
            grayUpdate = isGray,
            userId = isGray ? userId : "",
            worldId = isGray ? worldId : "",
            mNeedExtractList = isPartial ? FirstFolder : "",
            mCreateDiffFilelist = type != UpdateInitType.OnlyProgram,
        };
        mgr.InitUpdateMgr(info, needFirstExtract: type is not (UpdateInitType.OnlyProgram or UpdateInitType.OnlySource), StringInitType.Chinese);
        if (mgr.StartUpdateService()) return;
        GameLog.LogError("torrinLog", $"The update kit can't start {type}.");
        ForceSuccessRequest.AskToReconnect(() => Start(type, isGray));
    }

    // ---- Queries of the kit ----------------------------------------------------------------------------------

    string SurgelDateInterface.GetCurrentProgramVersion() => ProgramVersion;

    string SurgelDateInterface.GetCurrentSourceVersion() => SourceVersion;

    string SurgelDateInterface.GetUpdateCorvalePath() => Folders.Lasting;

    string SurgelDateInterface.GetUpdateSourceSavePath() => Folders.Lasting;

    string SurgelDateInterface.GetUpdateTempPath() => Folders.Lasting;

    // ---- Notifications of the kit ----------------------------------------------------------------------------

    void SurgelCallBackInterface.OnNoticeNewVersionInfo(NewVersionInfo info)
    {
        if (info.isCurrentNewest)
        {
            GameLog.Log("torrinLog", LogTexts.KitHasNothingNew);
            StartNextStep();
            return;
        }

        GameLog.Log($"{LogTexts.KitHasNewVersion}{info.versionStr}, {info.needDownloadSize} bytes, forced: {info.isForce}");
        if (info.isForce) mgr!.Continue();
        else showUpdateChoicesFunc?.Invoke();
    }

    void SurgelCallBackInterface.OnUpdateProgressInfo(int stage, string text, long nowSize, long totalSize, bool isDownloading)
    {
        if (totalSize == 0) return;
        long now = nowSize >> 20, total = totalSize >> 20;
        if (this.stage == surgelStage.firstExtarct) ReportProgress(string.Format(Texts.UnpackingResources, now, total));
        else if (isDownloading && this.stage == surgelStage.grayAppUpdate) ReportProgress(string.Format(Texts.DownloadingProgram, now, total, mgr!.CurrentDownSpeed >> 10));

        void ReportProgress(string progress) => progressValueFunc?.Invoke((int)(nowSize >> 10), (int)(totalSize >> 10), progress);
    }

    void SurgelCallBackInterface.OnUpdateMessageBoxInfo(string text, int msgBoxType, bool isError, uint errorCode)
    {
        if (!isError)
        {
            mgr!.Continue();
            return;
        }

        GameLog.Log($"{text},SurgelUpdate Error:{errorCode}，Retry？");
        ForceSuccessRequest.AskToReconnect(() => mgr?.Continue());
    }

    void SurgelCallBackInterface.OnNoticeInstallApk(string path)
    {
        exitUpdate = true;
        if (InstallApk(path)) return;
        MessageBox.Open(MessageBoxInfo.GetMessageInfo(
            Texts.Notice, string.Format(Texts.InstallYourself, path),
            Texts.Quit, static _ => Application.Quit("the player chose it, to install the new version"),
            Texts.Of("BTN_OK"), box =>
            {
                EngineObject.Destroy(box.GameObject);
                StartNextStep();
            }));
    }

    void SurgelCallBackInterface.OnNoticeUpdateSuccess()
    {
        if (stage != surgelStage.firstExtarct)
        {
            StartNextStep();
            return;
        }

        GameLog.Log(LogTexts.KitUnpacked);
        PrefsUtil.SetBool(IsUnpackedKey, true);
        BeginStage(surgelStage.grayResUpdate);
    }

    void SurgelCallBackInterface.OnNoticeChangeSourceVersion(string version)
    {
        SourceVersion = version;
        PrefsUtil.SetString(SourceVersionKey, version);
    }

    void SurgelCallBackInterface.OnNoticeFirstExtractSuccess()
    {
    }

    void SurgelCallBackInterface.OnNoticeServerCfgInfo(string text) => GameLog.Log($"OnNoticeServerCfgInfo called config = {Secrets.MaskFields(text)}");

    /// <summary>Starts the installation of a program. Returns false if that fails.</summary>
    private static bool InstallApk(string path) => IQuivLibrary.Installed?.installAPK(path) == 0;
}
