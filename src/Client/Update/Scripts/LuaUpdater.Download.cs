using System.Collections;
using System.Text.Json;
using KX.Const;
using KX.Core;
using KX.Utility;
using Startup;
using Velmora.Manager;

namespace KX.Manager;

// Fetching the scripts that changed on the server.
public partial class LuaUpdater
{
    public const int MAX_DOWNLOAD_COUNT = 16;

    private const float ListPatience = 5;
    private const float FilePatience = 2;

    /// <summary>When one file has failed as often, the player is asked whether to go on.</summary>
    private const int MostFailures = 4;

    private readonly Queue<PatchRequest> patchRequestQueue = [];
    private readonly List<PatchRequest> downloadingList = [];
    private int downloadCount;
    private double downloadedSize;
    private bool hasFailed;

    /// <summary>Which scripts the server's list is of.</summary>
    private int publishedVersion;

    public bool newVersionAvailable { get; private set; }

    /// <summary>What has to be downloaded.</summary>
    public Dictionary<string, ResFilesInfo> luaPatchList { get; } = [];

    /// <summary>Compares the scripts with the server's, when it has other ones.</summary>
    public IEnumerator CheckLuaUpdate()
    {
        newVersionAvailable = false;
        luaPatchList.Clear();
        if (!updaterHandler.enableUpdater) yield break;
        if (!UpdaterHandler.UpdaterConfig.Current.isInside && PVersion.serverLuaVer == PVersion.luaVer && GameConst.tmpFlag is null) yield break;

        string address = $"{updaterHandler.pkgPatchLuaURL}/{ListName}?v={PVersion.serverLuaVer}";
        float patience = 0;
        Dictionary<string, ListedScript> server = [];
        var request = new ForceSuccessRequest();
        request.Init(
            // A slow server gets more time with every attempt.
            () => new PublishedListRequest(address, patience += ListPatience),
            static list => ((PublishedListRequest)list).IsGenuine,
            list => server = UpdateJson.Read<Dictionary<string, ListedScript>>(((PublishedListRequest)list).text),
            static list => list.Dispose());
        yield return Facade.GetManager<AsyncRequestManager>().StartRequest(request);
        Compare(server);
    }

    /// <summary>Fetches all that differs, and then puts it in place in one step.</summary>
    public IEnumerator LuaUpdateRoutine()
    {
        if (!updaterHandler.enableUpdater || luaPatchList.Count == 0) yield break;
        while (luaPatchList.Count > 0)
        {
            yield return Download();
            yield return hasFailed ? AskAndCompareAgain() : PutInPlace();
        }

        newVersionAvailable = false;
        updaterModel.message = "";
        updaterModel.ClearProcess();
        StepReports.Send(11);
    }

    public bool IsDone() => downloadingList.Count == 0 && patchRequestQueue.Count == 0;

    // ---- What differs ----------------------------------------------------------------------------------------

    private void Compare(Dictionary<string, ListedScript> server)
    {
        publishedVersion = server.Remove("", out var itself) ? itself.version : 0;
        if (publishedVersion < luaVer.luaVer)
        {
            // Somebody may have kept it, to bring back faults that were mended.
            GameLog.LogWarning($"The server's list is of the scripts {publishedVersion}. The newer ones that are installed, {luaVer.luaVer}, stay.");
            return;
        }

        foreach (var (name, info) in server)
        {
            if (localInfo.TryGetValue(name, out var known) && known.md5 == info.md5) continue;
            if (SafePath.TryCombine(LuaConst.luaScriptDir, name, out _)) luaPatchList.Add(name, info);
            else GameLog.LogError($"The list of scripts names {name}, which leads out of their folder. It is left out.");
        }

        newVersionAvailable = luaPatchList.Count > 0;
        GameLog.Log($"{LogTexts.ChangedScripts}{luaPatchList.Count}");
        if (!newVersionAvailable) SaveNewBuildVerToFile();
    }

    // ---- The download ----------------------------------------------------------------------------------------

    private IEnumerator Download()
    {
        QueueMissing();
        updaterModel.PushMessage(UpdaterMessage.StartDownload, luaPatchList.Values.Sum(static info => (double)info.size));
        updaterModel.message = Texts.ScriptsUpdated;
        while (!IsDone())
        {
            foreach (var arrived in downloadingList.FindAll(static one => one.request.isDone)) OnPatchAsyncLoaded(arrived);
            UpdateDownloadProgress();
            yield return null;
        }
    }

    /// <summary>The files may have failed because they are newer than the list, so a new one is fetched.</summary>
    private IEnumerator AskAndCompareAgain()
    {
        bool goesOn = false;
        ForceSuccessRequest.AskToReconnect(() => goesOn = true);
        while (!goesOn) yield return null;
        yield return CheckLuaUpdate();
    }

    private string PatchFile(string name) => SafePath.Combine(updaterHandler.luaPatchTempRoot, name);

    /// <summary>What an earlier run has fetched is there already.</summary>
    private void QueueMissing()
    {
        (downloadCount, downloadedSize, hasFailed) = (0, 0, false);
        Directory.CreateDirectory(updaterHandler.luaPatchTempRoot);
        foreach (var (name, info) in luaPatchList)
        {
            if (Digest.Matches(PatchFile(name), info.md5)) Count(info);
            else patchRequestQueue.Enqueue(new PatchRequest(CreateRequest(name, FilePatience), info) { Name = name });
        }
    }

    private WebRequest CreateRequest(string name, float patience) =>
        new($"{updaterHandler.pkgPatchLuaURL}{Kind}patch/{name}?v={PVersion.serverLuaVer}", patience);

    private void UpdateDownloadProgress()
    {
        for (int i = patchRequestQueue.Count; i > 0 && downloadingList.Count < MAX_DOWNLOAD_COUNT; i--)
        {
            var next = patchRequestQueue.Dequeue();
            if (next.NextTry > Time.RealTime)
            {
                patchRequestQueue.Enqueue(next);
                continue;
            }

            downloadingList.Add(next);
            next.request.Start();
        }

        double downloadingSize = downloadingList.Sum(static one => one.request.progress * (double)one.resFilesInfo.size);
        updaterModel.UpdateDownloadProgress(downloadedSize + downloadingSize, downloadCount, luaPatchList.Count);
    }

    private void OnPatchAsyncLoaded(PatchRequest patch)
    {
        downloadingList.Remove(patch);
        using var request = patch.request;
        byte[]? content = request.data;
        if (request.state == WebRequest.RequestState.Success && Digest.Matches(content, patch.resFilesInfo.md5))
        {
            SafeFile.Write(PatchFile(patch.Name), content);
            Count(patch.resFilesInfo);
            return;
        }

        GameLog.LogError($"OnPatchAsyncLoaded Fail:{patch.Name}==={(request.error.Length > 0 ? request.error : "it is not the file of the list")}");
        Postpone(patch);
    }

    private void Count(ResFilesInfo info)
    {
        downloadCount++;
        downloadedSize += info.size;
    }

    /// <summary>Tries a file again, each time later and with more patience. One that fails too often ends the download.</summary>
    private void Postpone(PatchRequest patch)
    {
        hasFailed |= ++patch.Failures == MostFailures;
        if (hasFailed)
        {
            patchRequestQueue.Clear();
            return;
        }

        patch.request = CreateRequest(patch.Name, FilePatience * (1 + patch.Failures));
        patch.NextTry = Time.RealTime + (0.25 * patch.Failures);
        patchRequestQueue.Enqueue(patch);
    }

    // ---- The exchange ----------------------------------------------------------------------------------------

    private IEnumerator PutInPlace()
    {
        yield return InBackground(Install);
        InitLuaLocalInfo();
        SaveNewBuildVerToFile();
        luaPatchList.Clear();
        Directory.Delete(updaterHandler.luaPatchTempRoot, recursive: true);
    }

    /// <summary>Puts together what stays and what is new, and lets it take the place of the scripts.</summary>
    private void Install()
    {
        var folder = ScriptFolder;
        folder.Begin();
        foreach (string file in Directory.EnumerateFiles(LuaConst.luaScriptDir, "*", SearchOption.AllDirectories))
            Copy(file, Path.GetRelativePath(LuaConst.luaScriptDir, file));

        var list = new Dictionary<string, ResFilesInfo>(localInfo);
        foreach (var (name, info) in luaPatchList)
        {
            Copy(PatchFile(name), name);
            list[name] = info;
        }

        UpdateJson.Save(Path.Combine(folder.Draft, ListName), list);
        folder.Commit();

        void Copy(string file, string name)
        {
            string target = SafePath.Combine(folder.Draft, name);
            Directory.CreateDirectory(Path.GetDirectoryName(target)!);
            File.Copy(file, target, overwrite: true);
        }
    }

    /// <summary>What the server's list says of one script. The entry without a name tells which version the list is of.</summary>
    private sealed class ListedScript : ResFilesInfo
    {
        public int version { get; init; }
    }
}
