using System.Collections;
using KX.Const;
using KX.Core;
using KX.Utility;
using Startup;

namespace KX.Manager;

// The download of scripts that changed on the server.
public partial class LuaUpdater
{
    public const int MAX_DOWNLOAD_COUNT = 16;

    private const float FileTimeout = 2;

    /// <summary>Failed attempts for one file after which the player is asked to retry.</summary>
    private const int MaxFailures = 4;

    private DownloadBatch? batch;

    /// <summary>The list of scripts in the newest edition.</summary>
    private SignedList? published;

    public bool newVersionAvailable { get; private set; }

    /// <summary>The scripts to download.</summary>
    public Dictionary<string, ResFilesInfo> luaPatchList { get; } = [];

    internal long DownloadSize => luaPatchList.Values.Sum(static info => (long)info.size);

    /// <summary>
    /// Compares the installed scripts with those of the newest edition, and sets <see cref="newVersionAvailable"/> and <see cref="luaPatchList"/>.
    /// </summary>
    public IEnumerator CheckLuaUpdate()
    {
        newVersionAvailable = false;
        luaPatchList.Clear();
        if (Edition.Newest is null) yield break;
        yield return FetchList(updaterHandler.addresses.ScriptList(ScriptInstallation.Kind), list => published = list);
        if (published is not null) Compare(published);
    }

    /// <summary>
    /// Downloads and installs the changed scripts. If <see cref="newVersionAvailable"/> is still true afterwards, the download has failed. Before
    /// the next attempt, call <see cref="CheckLuaUpdate"/>, since there may be newer scripts.
    /// </summary>
    public IEnumerator LuaUpdateRoutine()
    {
        if (!newVersionAvailable) yield break;
        var download = Fetch();
        yield return Watch(batch!, download);
        yield return download.GetAwaiter().GetResult() ? PutInPlace(published!) : AskToReconnect();
        batch = null;
        updaterModel.message = "";
        updaterModel.ClearProcess();
        StartupTelemetry.Send(11);
    }

    public bool IsDone() => batch is null;

    /// <summary>Returns the names in a list that stay within the folder for scripts.</summary>
    private static IEnumerable<string> NamesIn(SignedList list) => list.Files.Keys.Where(static name => SafePath.TryCombine(LuaConst.luaScriptDir, name, out _));

    private string Downloaded(string name) => SafePath.Combine(updaterHandler.luaPatchTempRoot, name);

    private void Compare(SignedList server)
    {
        string[] names = [.. NamesIn(server)];
        if (names.Length < server.Files.Count) GameLog.LogError("The list of scripts has paths outside the script folder. They are ignored.");
        foreach (string name in names)
        {
            var file = server.Files[name];
            if (!localInfo.TryGetValue(name, out var known) || known.md5 != file.Digest) luaPatchList.Add(name, new ResFilesInfo(file.Digest, (int)file.Size));
        }

        newVersionAvailable = luaPatchList.Count > 0 || localInfo.Count > names.Length;
        GameLog.Log($"{LogTexts.ChangedScripts}{luaPatchList.Count}");
        if (!newVersionAvailable && server.Version != luaVer.luaVer) SaveNewBuildVerToFile(server.Version);
    }

    private Task<bool> Fetch()
    {
        Directory.CreateDirectory(updaterHandler.luaPatchTempRoot);
        batch = new DownloadBatch(MAX_DOWNLOAD_COUNT) { Timeout = FileTimeout, MaxFailures = MaxFailures };
        foreach (var (name, info) in luaPatchList)
        {
            string address = $"{updaterHandler.addresses.Script(ScriptInstallation.Kind, name)}?v={published!.Version}";
            batch.Add(new WantedFile(name, address, Downloaded(name), info.md5, info.size));
        }

        updaterModel.message = Texts.ScriptsUpdated;
        return batch.Run();
    }

    private IEnumerator PutInPlace(SignedList list)
    {
        yield return InBackground(() =>
        {
            Edition.Newest?.RecordInstalled(isWhole: false);
            scripts.Replace(list, NamesIn(list).Select(name => (name, luaPatchList.ContainsKey(name) ? Downloaded(name) : LuaConst.luaScriptDir + name)));
            Directory.Delete(updaterHandler.luaPatchTempRoot, recursive: true);
        });
        localInfo = UpdateJson.ReadList(scripts.ListFile);
        SaveNewBuildVerToFile(list.Version);
        luaPatchList.Clear();
        newVersionAvailable = false;
    }
}
