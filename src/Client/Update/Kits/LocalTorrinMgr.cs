/*
 * Serves files named in a signed list, with background tasks doing the network and disk work and
 * `Update` reporting the results. `Init` has to come first: it fetches the list and queues a
 * notice, and the next `Update` that drains the queue installs the list and tells the game.
 * `DownloadFile` then only queues a download, which a later `Update` starts. Callbacks to the game
 * are made inside `Update`, so a caller that stops calling it gets neither progress nor results.
 */
using System.Collections.Concurrent;
using Nimbrel.Torrin;
using Startup;

namespace KX.Manager;

/// <summary>A stand-in for the publisher's download kit. It downloads the files of a signed list from the update server.</summary>
internal sealed class LocalTorrinMgr : ITorrinMgr
{
    private const string KeptList = "torrin_temp/files.json", Drafts = "torrin_temp/coming";
    private const double ListTimeout = 5;

    /// <summary>Failed attempts for one file after which its download is reported as failed.</summary>
    private const int MaxFailures = 4;

    /// <summary>
    /// Filled by the background tasks and emptied by `Update`. This is how their results reach the
    /// game and `running` on the caller's thread.
    /// </summary>
    private readonly ConcurrentQueue<Action> notices = [];
    private readonly Queue<Download> waiting = [];
    private readonly List<Download> running = [];
    private readonly Dictionary<string, uint> fileIds = [];
    private TorrinConfig config = new();
    private ITorrinCallBack game = null!;
    /// <summary>
    /// The position of a name is its file id. The array stays empty until `Take` has run, so until
    /// then ids are rejected before `list` is read.
    /// </summary>
    private string[] names = [];
    private BandwidthLimiter speed = null!;
    private SignedList? list;
    private ulong lastTask;

    public void Init(TorrinConfig config, ITorrinCallBack callBack)
    {
        (this.config, game, speed) = (config, callBack, new BandwidthLimiter(config.maxDownloadSpeed));
        Task.Run(async () =>
        {
            try
            {
                // Partial downloads of the last run are discarded.
                Folders.Delete(TargetOf(Drafts));
                var found = await FindList();
                notices.Enqueue(() => Take(found));
            }
            catch (Exception exception)
            {
                Log.Warning($"The download kit can't be initialized: {exception.Message}");
                notices.Enqueue(() => game.OnInitReturn(isSuccess: false, LocalUpdateKit.Explain(exception).Code));
            }
        });
    }

    /// <summary>
    /// Starts downloads up to the limit: with `maxDownTask` 5 and 7 waiting, 2 stay queued. Notices
    /// run after the loop over `running`, because they remove entries from it; a slot freed there
    /// is filled by the next call.
    /// </summary>
    public void Update()
    {
        while (running.Count < config.maxDownTask && waiting.TryDequeue(out var next))
        {
            running.Add(next);
            Task.Run(() => Run(next));
        }

        foreach (var download in running) game.OnDownloadProgress(download.Task, download.Batch.Received, download.Batch.Size);
        while (notices.TryDequeue(out var notice)) notice();
    }

    public uint GetFileId(string name) => fileIds.GetValueOrDefault(name, ITorrinMgr.NoFile);

    public bool IsFileReady(uint fileId) => fileId < names.Length && Digest.Matches(TargetOf(names[fileId]), list!.Files[names[fileId]].Digest);

    public ulong DownloadFile(uint fileId)
    {
        if (fileId >= names.Length) return ITorrinMgr.NoTask;
        string name = names[fileId], target = TargetOf(name), address = UpdateAddresses.Kit(config.torrinServerUrl, $"{config.torrinProductId}", name);
        var (digest, size) = list!.Files[name];
        var batch = new DownloadBatch(maxConcurrent: 1) { MaxFailures = MaxFailures };
        long counted = 0;
        // `Received` is a running total, while the limiter takes the bytes since the last call:
        // 1000 and then 1500 gives 500. If the total drops, 0 is passed and counting resumes from
        // the lower value. The limiter is shared by the downloads, so they divide one speed.
        batch.Reading += now =>
        {
            speed.Throttle(Math.Max(0, now.Received - counted));
            counted = now.Received;
        };
        // The file is received in the drafts folder and moved only on arrival, so a partial
        // download doesn't replace an installed file.
        batch.Arrived += file =>
        {
            Directory.CreateDirectory(Path.GetDirectoryName(target)!);
            File.Move(file.Target, target, overwrite: true);
        };
        batch.Add(new WantedFile(name, address, TargetOf($"{Drafts}/{name}"), digest, size));
        waiting.Enqueue(new Download(++lastTask, fileId, batch));
        return lastTask;
    }

    public void RemoveTask(ulong taskId)
    {
        foreach (var download in running.Concat(waiting).Where(download => download.Task == taskId)) download.Batch.Stop();
        // Once the entry is gone, the notice queued at the end of `Run` finds nothing to remove
        // and reports no result for this task.
        running.RemoveAll(download => download.Task == taskId);
    }

    private string TargetOf(string name) => SafePath.Combine(config.resDir, name);

    /// <summary>
    /// Fetches the file list from the server. If the saved one is newer, returns that instead, to prevent a downgrade. Throws an
    /// <see cref="IOException"/> when the server has none.
    /// </summary>
    private async Task<SignedList> FindList()
    {
        string address = UpdateAddresses.Kit(config.torrinServerUrl, $"{config.torrinProductId}"), kept = TargetOf(KeptList);
        var found = await SignedList.Fetch(address, ListTimeout) ?? throw new IOException($"The server has no list at {address}.");
        // With version 7 saved and 6 on the server, the saved list is used; an equal or newer one
        // from the server overwrites it.
        if (ReadKept(kept) is { } last && last.Version > found.Version) return last;
        found.Save(kept);
        return found;
    }

    private static SignedList? ReadKept(string file)
    {
        try
        {
            return File.Exists(file) ? SignedList.Read(file) : null;
        }
        catch (IOException)
        {
            return null;
        }
    }

    /// <summary>
    /// Runs as a notice, within `Update`. Ids are renumbered from 0 in the order of the list, so an
    /// id is only valid for the list it came from.
    /// </summary>
    private void Take(SignedList found)
    {
        list = found;
        names = [.. found.Files.Keys];
        fileIds.Clear();
        for (uint i = 0; i < names.Length; i++) fileIds[names[i]] = i;
        game.OnInitReturn(isSuccess: true, 0);
    }

    /// <summary>
    /// An installed file with the right digest counts as a success without any transfer. Exceptions
    /// become an error code, so that the notice is still queued; without it the download would keep
    /// its slot in `running`.
    /// </summary>
    private async Task Run(Download download)
    {
        uint error = 0;
        try
        {
            // Checked here and not when the download is requested: hashing large files would block the main thread.
            if (!IsFileReady(download.File) && !await download.Batch.Run()) error = LocalUpdateKit.Explain(new IOException()).Code;
        }
        catch (Exception exception)
        {
            error = LocalUpdateKit.Explain(exception).Code;
        }

        notices.Enqueue(() =>
        {
            if (running.Remove(download)) game.OnDownloadReturn(download.Task, download.File, error == 0, error);
        });
    }

    private sealed record Download(ulong Task, uint File, DownloadBatch Batch);
}
