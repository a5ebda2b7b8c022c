namespace Nimbrel.Surgel;

/// <summary>The game, as the update kit tells and asks it.</summary>
public interface SurgelCallBackInterface
{
    /// <summary>The kit waits for an answer.</summary>
    void OnNoticeNewVersionInfo(NewVersionInfo info);

    void OnUpdateProgressInfo(int stage, string text, long nowSize, long totalSize, bool isDownloading);

    void OnUpdateMessageBoxInfo(string text, int msgBoxType, bool isError, uint errorCode);

    void OnNoticeInstallApk(string path);

    void OnNoticeUpdateSuccess();

    void OnNoticeChangeSourceVersion(string version);

    void OnNoticeFirstExtractSuccess();

    void OnNoticeServerCfgInfo(string text);
}

/// <summary>What the update kit asks the game about itself.</summary>
public interface SurgelDateInterface
{
    string GetCurrentProgramVersion();

    string GetCurrentSourceVersion();

    /// <summary>The folders for the kit's own files, for resources, and for what is only needed on the way.</summary>
    string GetUpdateCorvalePath();

    string GetUpdateSourceSavePath();

    string GetUpdateTempPath();
}

/// <summary>What the server offers.</summary>
/// <param name="versionStr">Four numbers, like "1.0.0.7".</param>
/// <param name="needDownloadSize">Bytes.</param>
/// <param name="isForce">The game can't go on without it.</param>
/// <param name="isCurrentNewest">There is nothing newer than what is installed.</param>
public sealed record NewVersionInfo(
    string versionStr, ulong needDownloadSize, bool isForce, bool isCurrentNewest, bool isAuditVersion, bool isGrayVersion, bool isNormalVersion)
{
    /// <summary>What the publisher wrote with it.</summary>
    public string userDefineStr { get; init; } = "";
}
