namespace Nimbrel.Surgel;

/// <summary>Callbacks by which the update kit notifies and asks the game.</summary>
public interface SurgelCallBackInterface
{
    /// <summary>
    /// Called when the version check is done. The update then waits for <see cref="SurgelMgr.Continue"/> or
    /// <see cref="SurgelMgr.StopUpdateService"/>.
    /// </summary>
    void OnNoticeNewVersionInfo(NewVersionInfo info);

    void OnUpdateProgressInfo(int stage, string text, long nowSize, long totalSize, bool isDownloading);

    void OnUpdateMessageBoxInfo(string text, int msgBoxType, bool isError, uint errorCode);

    void OnNoticeInstallApk(string path);

    void OnNoticeUpdateSuccess();

    void OnNoticeChangeSourceVersion(string version);

    void OnNoticeFirstExtractSuccess();

    void OnNoticeServerCfgInfo(string text);
}

/// <summary>The installed versions and folders of the game, for the update kit.</summary>
public interface SurgelDateInterface
{
    string GetCurrentProgramVersion();

    string GetCurrentSourceVersion();

    /// <summary>Returns the folder for the update kit's own files.</summary>
    string GetUpdateCorvalePath();

    /// <summary>Returns the folder where the update kit saves the game's resources.</summary>
    string GetUpdateSourceSavePath();

    string GetUpdateTempPath();
}

/// <summary>The version that the server offers.</summary>
/// <param name="versionStr">Four numbers, like "1.0.0.7".</param>
/// <param name="needDownloadSize">In bytes.</param>
/// <param name="isForce">Whether the game can't continue without it.</param>
/// <param name="isCurrentNewest">Whether the installed version is the newest.</param>
/// <param name="isAuditVersion">Whether it is still under review.</param>
/// <param name="isGrayVersion">Whether it belongs to a staged rollout.</param>
public sealed record NewVersionInfo(
    string versionStr, ulong needDownloadSize, bool isForce, bool isCurrentNewest, bool isAuditVersion, bool isGrayVersion, bool isNormalVersion)
{
    /// <summary>
    /// Custom data of the publisher for this version: the whole message "on_get_new_version" of the patch core
    /// (<see cref="QuivMobile.IQuivLibrary"/>). Empty without such a message.
    /// </summary>
    public string userDefineStr { get; init; } = "";
}
