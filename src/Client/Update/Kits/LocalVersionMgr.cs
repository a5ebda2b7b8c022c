using System.Collections.Concurrent;
using System.Text.Json.Nodes;
using QuivMobile;
using Startup;

namespace KX.Manager;

/// <summary>
/// A stand-in for the publisher's update kit. It compares the installed files with a signed list of the update server, and downloads those
/// that differ.
/// </summary>
internal sealed class LocalVersionMgr : IVersionMgr
{
    // The ids by which the patch core reports the steps of an update.
    private const int GettingVersion = 69, DownloadingProgram = 73, DownloadingSource = 94;

    private const string Program = "basic_diffupdata";
    private const double ListTimeout = 5;

    private readonly ConcurrentQueue<Action<IVersionCallBack>> notices = [];
    private readonly TaskCompletionSource<bool> answer = new(TaskCreationOptions.RunContinuationsAsynchronously);
    private IVersionCallBack game = null!;
    private JsonObject config = [];
    private volatile DownloadBatch? batch;
    private uint lastError;

    private bool IsProgram => config.ContainsKey(Program);

    private int Stage => IsProgram ? DownloadingProgram : DownloadingSource;

    public bool InitVersionMgr(IVersionCallBack callBack, byte[] config)
    {
        (game, this.config) = (callBack, JsonNode.Parse(config)!.AsObject());
        return true;
    }

    public bool CheckAppUpdate()
    {
        Task.Run(Update);
        return true;
    }

    public void PoolVersionManager()
    {
        if (batch is { } coming) game.OnProgress(Stage, coming.Size, coming.Received);
        while (notices.TryDequeue(out var notice)) notice(game);
    }

    public void SetNextStage(int goOn) => answer.TrySetResult(goOn != 0);

    public void CancelUpdate() => batch?.Stop();

    public void ReleaseVersionManager()
    {
        SetNextStage(0);
        CancelUpdate();
    }

    public uint GetVersionMgrLastError() => lastError;

    private async Task Update()
    {
        try
        {
            var (server, channel) = (Setting("m_server_url_list", isList: true), Setting("nimbrel_service_id"));
            string folder = $"{channel}/{(IsProgram ? "program" : "source")}";
            var list = await SignedList.Fetch(UpdateAddresses.Kit(server, folder), ListTimeout);
            var wanted = FindMissing(server, folder, list);
            notices.Enqueue(game => game.OnGetNewVersionInfo(Describe(list, wanted)));
            if (!await answer.Task || wanted.Length == 0) return;

            await Download(wanted);
            if (IsProgram) notices.Enqueue(game => game.OnNoticeInstallApk(wanted[0].Target));
            else notices.Enqueue(static game => game.OnSuccess());
        }
        catch (Exception exception)
        {
            Log.Warning($"The update with the kit has failed: {exception.Message}");
            lastError = LocalUpdateKit.Explain(exception).Code;
            notices.Enqueue(game => game.OnError(batch is null ? GettingVersion : Stage, lastError));
        }
    }

    /// <summary>Returns the files to download: the resources that differ from the installed ones, or a newer program.</summary>
    /// <param name="server">The address of the update server.</param>
    /// <param name="folder">The folder of the list on the server.</param>
    /// <param name="list">The server's list, or null. Ignored if it is older than the installed version.</param>
    private WantedFile[] FindMissing(string server, string folder, SignedList? list)
    {
        string current = Setting(IsProgram ? "m_cur_app_version_str" : "m_cur_src_version_str");
        if (list is null || list.Version < DataVersionOf(current) || (IsProgram && list.Version == DataVersionOf(current))) return [];
        string target = (string)(IsProgram ? config[Program]!["m_diff_temp_path"] : (config["full_diff"] ?? config["filelist_check"])!["m_ifs_save_path"])!;
        return
        [
            .. list.Files.Select(file => new WantedFile(
                file.Key, UpdateAddresses.Kit(server, folder, file.Key), SafePath.Combine(target, file.Key), file.Value.Digest, file.Value.Size))
               // A program that was downloaded before still has to be installed.
               .Where(file => IsProgram || !Digest.Matches(file.Target, file.Digest)),
        ];
    }

    private async Task Download(WantedFile[] files)
    {
        var coming = new DownloadBatch(maxConcurrent: 3) { MaxFailures = 4 };
        foreach (var file in files) coming.Add(file);
        batch = coming;
        if (!await coming.Run()) throw new IOException("The files can't be downloaded.");
    }

    /// <summary>Returns the result of the update check. A new program is optional, since it is large; data is mandatory.</summary>
    private VersionInfo Describe(SignedList? list, WantedFile[] missing) => new()
    {
        IsAppUpdating = IsProgram,
        IsNeedUpdating = missing.Length > 0,
        IsForcedUpdating = !IsProgram,
        Major = 1,
        Data = (ushort)(list?.Version ?? 0),
        DownloadSize = (ulong)missing.Sum(static file => file.Size),
        IsNormal = true,
    };

    /// <summary>Returns the data version: the last number of a version such as "1.0.0.25". 0 if it is not a number.</summary>
    private static int DataVersionOf(string version) => int.TryParse(version[(version.LastIndexOf('.') + 1)..], out int number) ? number : 0;

    private string Setting(string name, bool isList = false) => (isList ? config["basic_version"]![name]![0] : config["basic_version"]![name])!.ToString();
}
