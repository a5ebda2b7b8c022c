using QuivMobile;

namespace Nimbrel.Surgel;

/// <summary>The publisher's update kit. Runs one type of update at a time, and asks the game before a download and after a failure.</summary>
/// <param name="game">Receives notifications and questions.</param>
/// <param name="data">Returns the installed versions and the folders.</param>
public sealed class SurgelMgr(SurgelCallBackInterface game, SurgelDateInterface data) : IVersionCallBack
{
    /// <summary>The type of message box that reports a failure, with a button to retry.</summary>
    public const int MessageBoxType_Retry = 2;

    private const string FirstExtractSucceeded = "{\"first_extract\":\"success\"}";

    private readonly SurgelSpeedCounter speed = new();
    private UpdateInitInfo info = new();
    private SurgelTexts texts = SurgelTexts.English;
    private IVersionMgr? version;
    private bool needsFirstExtract;
    private bool awaitsAnswer;
    private bool hasFailed;
    private int stage;

    // What the publisher's patch core (IQuivLibrary) has reported about the running update. NotifyGame passes it on to the game.
    private NewVersionInfo? found;
    private string userDefined = "";
    private string newest = "";
    private string package = "";
    private bool hasSucceeded;
    private uint error;

    public UpdateType CurrentUpdateType { get; private set; } = UpdateType.Program;

    /// <summary>The update kit's current download speed in bytes per second.</summary>
    public uint CurrentDownSpeed => speed.Speed;

    public void InitUpdateMgr(UpdateInitInfo info, bool needFirstExtract, StringInitType language)
    {
        this.info = info with { };
        needsFirstExtract = needFirstExtract;
        texts = language == StringInitType.Chinese ? SurgelTexts.Chinese : SurgelTexts.English;
    }

    /// <summary>
    /// Starts the update. Returns false if there is nothing to do, or if the publisher's patch core (<see cref="IQuivLibrary"/>) is missing or fails.
    /// </summary>
    public bool StartUpdateService() => SurgelConfiguration.For(info.updateInitType, info.grayUpdate) is { } kind
        && (kind.ExtractType == 0 || needsFirstExtract) && Start(kind);

    /// <summary>Continues the update, unless the game still has to answer a question. To be called once a frame.</summary>
    public void DriveUpdateService()
    {
        speed.Tick(Time.UnscaledDeltaTime);
        if (awaitsAnswer || hasFailed || version is null) return;
        version.PoolVersionManager();
        if (error != 0) Fail();
        else NotifyGame();
    }

    /// <summary>Accepts a new version, or starts the update again after a failure.</summary>
    public void Continue()
    {
        if (hasFailed)
        {
            if (!StartUpdateService()) Fail();
            return;
        }

        if (awaitsAnswer) version?.SetNextStage(1);
        awaitsAnswer = false;
    }

    public void StopUpdateService()
    {
        speed.Stop();
        if (version is null) return;
        version.CancelUpdate();
        if (awaitsAnswer) version.SetNextStage(0);
        awaitsAnswer = hasFailed = false;
        Release();
    }

    // ---- The running update ----------------------------------------------------------------------------------

    private bool Start(SurgelConfiguration kind)
    {
        Release();
        (found, userDefined, package, hasSucceeded, error) = (null, "", "", false, 0);
        awaitsAnswer = hasFailed = false;
        CurrentUpdateType = kind.Running;
        version = IQuivLibrary.Installed?.CreateVersionManager();
        if (version is not null && version.InitVersionMgr(this, kind.Write(info, data, needsFirstExtract)) && version.CheckAppUpdate()) return true;
        Release();
        return false;
    }

    /// <summary>
    /// Notifies the game of what the publisher's patch core (<see cref="IQuivLibrary"/>) has reported. In response, the game may end or replace the
    /// update.
    /// </summary>
    private void NotifyGame()
    {
        var running = version;
        if (found is { } newVersion)
        {
            found = null;
            awaitsAnswer = true;
            game.OnNoticeNewVersionInfo(newVersion with { userDefineStr = userDefined });
        }

        if (package.Length > 0 && version == running)
        {
            string path = package;
            package = "";
            game.OnNoticeInstallApk(path);
        }

        if (hasSucceeded && version == running) Finish();
    }

    private void Finish()
    {
        Release();
        if (CurrentUpdateType == UpdateType.Source) game.OnNoticeChangeSourceVersion(newest);
        if (CurrentUpdateType != UpdateType.Program || info.updateInitType != UpdateInitType.Normal) game.OnNoticeUpdateSuccess();
        else if (!Start(SurgelConfiguration.For(UpdateInitType.OnlySource, info.grayUpdate)!)) Fail();
    }

    private void Fail()
    {
        Release();
        hasFailed = true;
        game.OnUpdateMessageBoxInfo(texts.Of(new QuivError(error).Type), MessageBoxType_Retry, isError: true, error);
    }

    private void Release()
    {
        version?.ReleaseVersionManager();
        version = null;
    }

    // ---- Notifications of the patch core ---------------------------------------------------------------------

    void IVersionCallBack.OnGetNewVersionInfo(in VersionInfo info)
    {
        found = new NewVersionInfo(info.ToString(), info.DownloadSize, info.IsForcedUpdating, !info.IsNeedUpdating, info.IsAudit, info.IsGray, info.IsNormal);
        if (info.IsNeedUpdating) newest = info.ToString();
    }

    void IVersionCallBack.OnProgress(int stage, long totalSize, long nowSize)
    {
        if (stage != this.stage) speed.Stop();
        var (text, isDownload) = texts.Of(stage, CurrentUpdateType);
        if (totalSize > 0 && totalSize >= nowSize)
        {
            if (isDownload)
            {
                text = $"{text} {SurgelTexts.Sizes(nowSize, totalSize)}";
                if (stage != this.stage) speed.Start();
                speed.CurrentSize = nowSize;
            }

            this.stage = stage;
        }

        game.OnUpdateProgressInfo(stage, text, nowSize, totalSize, isDownload);
    }

    void IVersionCallBack.OnError(int stage, uint errorCode) => error = errorCode;

    void IVersionCallBack.OnSuccess() => hasSucceeded = true;

    void IVersionCallBack.OnNoticeInstallApk(string path) => package = path;

    void IVersionCallBack.OnActionMsg(string text)
    {
        if (text == FirstExtractSucceeded)
        {
            needsFirstExtract = false;
            game.OnNoticeFirstExtractSuccess();
        }
        else if (text.Contains("on_get_new_version")) userDefined = text;
        else game.OnNoticeServerCfgInfo(text);
    }
}
