using System.Collections;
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

    private const float FilePatience = 2;

    /// <summary>When one file has failed as often, the player is asked whether to go on.</summary>
    private const int MostFailures = 4;

    private DownloadBatch? batch;

    /// <summary>What the scripts are to become.</summary>
    private SignedList? published;

    public bool newVersionAvailable { get; private set; }

    /// <summary>What has to be downloaded.</summary>
    public Dictionary<string, ResFilesInfo> luaPatchList { get; } = [];

    public long DownloadSize => luaPatchList.Values.Sum(static info => (long)info.size);

    /// <summary>Compares the scripts with the server's, when it has other ones.</summary>
    public IEnumerator CheckLuaUpdate()
    {
        newVersionAvailable = false;
        luaPatchList.Clear();
        if (!updaterHandler.enableUpdater) yield break;
        if (!UpdaterHandler.UpdaterConfig.Current.isInside && PVersion.serverLuaVer == luaVer.luaVer && GameConst.tmpFlag is null) yield break;

        string address = $"{updaterHandler.addresses.ScriptList(InstalledScripts.Kind)}?v={PVersion.serverLuaVer}";
        yield return FetchList(address, mayBeMissing: false, list => published = list);
        Compare(published!);
    }

    /// <summary>Fetches all that differs, and then puts it in place in one step.</summary>
    public IEnumerator LuaUpdateRoutine()
    {
        if (!updaterHandler.enableUpdater) yield break;
        while (newVersionAvailable)
        {
            var download = Fetch();
            yield return Watch(batch!, download);
            yield return download.GetAwaiter().GetResult() ? PutInPlace(published!) : AskAndCompareAgain();
        }

        batch = null;
        updaterModel.message = "";
        updaterModel.ClearProcess();
        StepReports.Send(11);
    }

    public bool IsDone() => batch is null;

    /// <summary>The names in a list that lead to a place for scripts.</summary>
    private static IEnumerable<string> NamesIn(SignedList list) => list.Files.Keys.Where(static name => SafePath.TryCombine(LuaConst.luaScriptDir, name, out _));

    private string Downloaded(string name) => SafePath.Combine(updaterHandler.luaPatchTempRoot, name);

    private void Compare(SignedList server)
    {
        if (server.Version < luaVer.luaVer)
        {
            // Somebody may have kept it, to bring back faults that were mended.
            GameLog.LogWarning($"The server's list is of the scripts {server.Version}. The newer ones that are installed, {luaVer.luaVer}, stay.");
            return;
        }

        string[] names = [.. NamesIn(server)];
        if (names.Length < server.Files.Count) GameLog.LogError("The list of scripts names some that lead out of their folder. They are left out.");
        foreach (string name in names)
        {
            var file = server.Files[name];
            if (!localInfo.TryGetValue(name, out var known) || known.md5 != file.Digest) luaPatchList.Add(name, new ResFilesInfo(file.Digest, (int)file.Size));
        }

        newVersionAvailable = luaPatchList.Count > 0 || localInfo.Count > names.Length;
        GameLog.Log($"{LogTexts.ChangedScripts}{luaPatchList.Count}");
        if (!newVersionAvailable) SaveNewBuildVerToFile(server.Version);
    }

    private Task<bool> Fetch()
    {
        Directory.CreateDirectory(updaterHandler.luaPatchTempRoot);
        batch = new DownloadBatch(MAX_DOWNLOAD_COUNT) { Patience = FilePatience, MostFailures = MostFailures };
        foreach (var (name, info) in luaPatchList)
        {
            string address = $"{updaterHandler.addresses.Script(InstalledScripts.Kind, name)}?v={PVersion.serverLuaVer}";
            batch.Add(new WantedFile(name, address, Downloaded(name), info.md5, info.size));
        }

        updaterModel.message = Texts.ScriptsUpdated;
        return batch.Run();
    }

    /// <summary>The files may have failed because they are newer than the list, so a new one is fetched.</summary>
    private IEnumerator AskAndCompareAgain()
    {
        yield return AskToReconnect();
        yield return CheckLuaUpdate();
    }

    private IEnumerator PutInPlace(SignedList list)
    {
        yield return InBackground(() =>
        {
            scripts.Replace(list, NamesIn(list).Select(name => (name, luaPatchList.ContainsKey(name) ? Downloaded(name) : LuaConst.luaScriptDir + name)));
            Directory.Delete(updaterHandler.luaPatchTempRoot, recursive: true);
        });
        localInfo = UpdateJson.ReadList(scripts.ListFile);
        SaveNewBuildVerToFile(list.Version);
        luaPatchList.Clear();
        newVersionAvailable = false;
    }
}
