namespace Nimbrel.Torrin;

/// <summary>The publisher's download kit: brings single files into the folder of the game, and vouches for them.</summary>
public interface ITorrinMgr
{
    /// <summary>What stands for a file that the kit doesn't know, and for its download.</summary>
    const uint NoFile = uint.MaxValue;
    const ulong NoTask = ulong.MaxValue;

    /// <summary>Finds out which files there are. <see cref="ITorrinCallBack.OnInitReturn"/> tells how that went.</summary>
    void Init(TorrinConfig config, ITorrinCallBack callBack);

    /// <summary>Gives the kit its frame. What waits is begun here, and notices come.</summary>
    void Update();

    uint GetFileId(string name);

    /// <summary>Whether the newest version of a file is there.</summary>
    bool IsFileReady(uint fileId);

    /// <summary>Gives the number of the task that brings a file.</summary>
    ulong DownloadFile(uint fileId);

    void RemoveTask(ulong taskId);
}

/// <summary>Hears what the download kit has to tell.</summary>
public interface ITorrinCallBack
{
    void OnInitReturn(bool isSuccess, uint errorCode);

    void OnDownloadReturn(ulong taskId, uint fileId, bool isSuccess, uint errorCode);

    void OnDownloadProgress(ulong taskId, long nowSize, long totalSize);
}
