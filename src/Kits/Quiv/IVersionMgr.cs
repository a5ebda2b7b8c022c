using System.Runtime.InteropServices;

namespace QuivMobile;

/// <summary>Checks for one new version, and downloads it once the game has agreed.</summary>
public interface IVersionMgr
{
    /// <summary>Sets what to update. Returns false on failure.</summary>
    /// <param name="callBack">Receives the notifications.</param>
    /// <param name="config">What to update, from where and to where: JSON in ASCII.</param>
    bool InitVersionMgr(IVersionCallBack callBack, byte[] config);

    /// <summary>Starts the check for a new version. Returns false on failure.</summary>
    bool CheckAppUpdate();

    void PoolVersionManager();

    /// <summary>Answers the notification of a new version: 1 downloads it, 0 declines it.</summary>
    void SetNextStage(int goOn);

    void CancelUpdate();

    /// <summary>Releases all resources. No notification follows.</summary>
    void ReleaseVersionManager();

    uint GetVersionMgrLastError();
}

/// <summary>Receives the notifications of a version manager.</summary>
public interface IVersionCallBack
{
    void OnGetNewVersionInfo(in VersionInfo info);

    void OnProgress(int stage, long totalSize, long nowSize);

    /// <param name="stage">The stage of the update in which the error occurred.</param>
    /// <param name="errorCode">See <see cref="QuivError"/>.</param>
    void OnError(int stage, uint errorCode);

    void OnSuccess();

    /// <summary>Called when a new package of the program is ready to be installed.</summary>
    void OnNoticeInstallApk(string path);

    void OnActionMsg(string text);
}

/// <summary>
/// The version on the update server, in the memory layout of the publisher's patch core (<see cref="IQuivLibrary"/>). As text, it has four numbers,
/// like "1.0.0.7".
/// </summary>
[StructLayout(LayoutKind.Explicit, Size = 32)]
public struct VersionInfo
{
    [FieldOffset(0)] public bool IsAppUpdating;
    [FieldOffset(1)] public bool IsNeedUpdating;
    [FieldOffset(2)] public bool IsForcedUpdating;
    [FieldOffset(4)] public ushort Major;
    [FieldOffset(6)] public ushort Minor;
    [FieldOffset(8)] public ushort Revision;

    /// <summary>The fourth number of the version: that of the data.</summary>
    [FieldOffset(10)] public ushort Data;

    /// <summary>In bytes.</summary>
    [FieldOffset(16)] public ulong DownloadSize;

    [FieldOffset(24)] public bool IsAudit;
    [FieldOffset(25)] public bool IsGray;
    [FieldOffset(26)] public bool IsNormal;

    public override readonly string ToString() => $"{Major}.{Minor}.{Revision}.{Data}";
}
