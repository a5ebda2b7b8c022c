namespace Nimbrel.Torrin;

/// <summary>The publisher's download kit: downloads single files into the game's folder, and verifies them.</summary>
public interface ITorrinMgr
{
    /// <summary>The result of <see cref="GetFileId"/> for an unknown file.</summary>
    const uint NoFile = uint.MaxValue;
    /// <summary>The result of <see cref="DownloadFile"/> for an unknown file.</summary>
    const ulong NoTask = ulong.MaxValue;

    /// <summary>Loads the list of downloadable files, and reports the result by <see cref="ITorrinCallBack.OnInitReturn"/>.</summary>
    void Init(TorrinConfig config, ITorrinCallBack callBack);

    /// <summary>Starts waiting downloads and sends notifications. To be called once a frame.</summary>
    void Update();

    uint GetFileId(string name);

    /// <summary>Whether the newest version of a file is installed.</summary>
    bool IsFileReady(uint fileId);

    /// <summary>Queues the download of a file. Returns the id of its task, or <see cref="NoTask"/> for an unknown file.</summary>
    ulong DownloadFile(uint fileId);

    void RemoveTask(ulong taskId);
}

/// <summary>Receives the notifications of the download kit.</summary>
public interface ITorrinCallBack
{
    void OnInitReturn(bool isSuccess, uint errorCode);

    void OnDownloadReturn(ulong taskId, uint fileId, bool isSuccess, uint errorCode);

    void OnDownloadProgress(ulong taskId, long nowSize, long totalSize);
}
