using System.Runtime.InteropServices;

namespace QuivMobile;

/// <summary>Looks for one new version and brings it. The game is asked in between.</summary>
public interface IVersionMgr
{
    /// <param name="callBack">Who hears the notices.</param>
    /// <param name="config">What is to be updated, from where and to where: JSON in ASCII.</param>
    bool InitVersionMgr(IVersionCallBack callBack, byte[] config);

    /// <summary>Begins.</summary>
    bool CheckAppUpdate();

    void PoolVersionManager();

    /// <summary>Answers the notice of a new version: 1 brings it, 0 leaves it.</summary>
    void SetNextStage(int goOn);

    void CancelUpdate();

    /// <summary>Lets go of everything. No notice comes after that.</summary>
    void ReleaseVersionManager();

    uint GetVersionMgrLastError();
}

/// <summary>Hears what a version manager has to tell.</summary>
public interface IVersionCallBack
{
    void OnGetNewVersionInfo(in VersionInfo info);

    void OnProgress(int stage, long totalSize, long nowSize);

    /// <param name="stage">Where it happened.</param>
    /// <param name="errorCode">See <see cref="QuivError"/>.</param>
    void OnError(int stage, uint errorCode);

    void OnSuccess();

    /// <summary>A new package of the program lies there, to be installed.</summary>
    void OnNoticeInstallApk(string path);

    void OnActionMsg(string text);
}

/// <summary>The new version, in the bytes of the patch core. A text of it has four numbers, like "1.0.0.7".</summary>
[StructLayout(LayoutKind.Explicit, Size = 32)]
public struct VersionInfo
{
    [FieldOffset(0)] public bool IsAppUpdating;
    [FieldOffset(1)] public bool IsNeedUpdating;
    [FieldOffset(2)] public bool IsForcedUpdating;
    [FieldOffset(4)] public ushort Major;
    [FieldOffset(6)] public ushort Minor;
    [FieldOffset(8)] public ushort Revision;

    /// <summary>The version of the data.</summary>
    [FieldOffset(10)] public ushort Data;

    /// <summary>Bytes to download.</summary>
    [FieldOffset(16)] public ulong DownloadSize;

    [FieldOffset(24)] public bool IsAudit;
    [FieldOffset(25)] public bool IsGray;
    [FieldOffset(26)] public bool IsNormal;

    public override readonly string ToString() => $"{Major}.{Minor}.{Revision}.{Data}";
}
