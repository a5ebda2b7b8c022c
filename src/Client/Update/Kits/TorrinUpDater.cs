using System.Collections;
using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using System.Text.Json;
using KX.Const;
using KX.Core;
using KX.Utility;
using Nimbrel.Torrin;
using Startup;
using Velmora.Manager;
using static KX.Manager.TorrinManager;

namespace KX.Manager;

/// <summary>
/// Updates the game's code, scripts and bundles with the publisher's download kit, and finds the bundles that the kit has installed.
/// </summary>
public sealed partial class TorrinUpDater : IBundleFolder
{
    /// <summary>The path of the update configuration, relative to the data folder. The update kit downloads it.</summary>
    public const string gameConfigPath = $"{ClientBuild.ResourceKind}/STAB.json";

    private const string CommonFolder = "Common";
    private const string VersionFile = "TorrinVersion.json";
    private const string CodeFolder = $"{ClientBuild.ResourceKind}/Velmora", Code = $"{CodeFolder}/newvelmoraandroid";
    private const string ScriptFolder = $"{ClientBuild.ResourceKind}/lua/", ScriptList = "lua_files.json";

    // Keys of the player's settings: the folder of this player's resources, their version, and the number of complete sub-packages.
    private const string FolderKey = "VersionType", VersionKey = "curTorrinVersion", FinishedKey = "hasDownloadBundleIndex";

    /// <summary>The id of this distribution channel in the download kit.</summary>
    public static uint torrinChannelId;

    /// <summary>The address of the download kit's server. Empty when the game has no such kit.</summary>
    public static string torrinServerUrl = "";

    private static TorrinUpDater? instance;

    static TorrinUpDater() => Facade.Over += Forget;

    private readonly Dictionary<string, TorrinResourcesSaveInfo> records = [];
    private Dictionary<string, string> servers = [];
    private string version = "";

    /// <summary>The version of the newest edition on the download kit's server.</summary>
    private int edition;

    /// <summary>The id of the sequence of editions that <see cref="edition"/> belongs to; see <see cref="Edition.HistoryOf"/>.</summary>
    private string history = "";

    /// <summary>The latest update, in progress or complete. Only one runs at a time.</summary>
    private Routine? running;

    private bool wantsSubPackages, isInPlay;

    private TorrinUpDater()
    {
    }

    public static TorrinUpDater Instance => instance ??= new TorrinUpDater();

    /// <summary>Called when an update started with <see cref="Run"/> is complete.</summary>
    public Action? DownloadCallBack { get; set; }

    public torrinStage Stage
    {
        get;
        private set
        {
            if (field != value) GameLog.Log("torrinLog", $"{LogTexts.StageIs}{value}");
            field = value;
        }
    } = torrinStage.finish;

    private static SAResourcesSaveInfo Packaged => TargetResourcesUpdater.Instance.saResourcesSaveInfo;

    private static int SubPackages => UpdaterHandler.UpdaterConfig.Current.smallPkgCount;

    private bool IsExcluded => !Edition.IsForThisPackage(history) || Edition.IsExcluded(edition);

    private static int Finished => PrefsUtil.GetInt(FinishedKey, 0);

    /// <summary>Cancels all downloads, and discards the instance, when the game ends.</summary>
    internal static void Forget()
    {
        instance?.Stop();
        instance = null;
    }

    // ---- Which resources this player gets --------------------------------------------------------------------

    /// <summary>Returns the name of the folder with the resources for the player's game server. Most servers share one.</summary>
    public string GetGrayName() => RemendoManager.getResourceVersionType();

    public string SetGrayInfo(int serverId)
    {
        string folder = servers.FirstOrDefault(entry => entry.Value.Split('|').Contains($"{serverId}")).Key ?? ClientBuild.ResourceKind;
        PrefsUtil.SetString(FolderKey, folder);
        return folder;
    }

    public bool TryFind(string bundle, [NotNullWhen(true)] out string? path) =>
        FolderOf(GetGrayName()).TryFind(bundle, out path) || FolderOf(CommonFolder).TryFind(bundle, out path);

    public void CheckFile(string path)
    {
        FolderOf(GetGrayName()).CheckFile(path);
        FolderOf(CommonFolder).CheckFile(path);
    }

    private BundleFolder FolderOf(string name) => new($"{Folders.Lasting}/{name}/bundles", RecordOf(name).Find, RecordOf(name).SavaLocalInfoJson);

    // ---- Before the game -------------------------------------------------------------------------------------

    /// <summary>Downloads newer game code, if there is any, and asks the player to restart. In that case the routine never ends.</summary>
    internal IEnumerator UpdateCode()
    {
        const string offered = $"{CodeFolder}/newfiles.txt";
        yield return ReadVersion();
        Stage = torrinStage.get_Dllmd5;
        // The file only exists if the code on the server is newer than that of the package.
        if (IsExcluded || kit!.GetFileId(offered) == ITorrinMgr.NoFile) yield break;
        yield return Fetch([offered]);
        int code = int.Parse(File.ReadAllText(InData(offered)).Split('|')[1], CultureInfo.InvariantCulture);
        if (code == GameCode.Running) yield break;

        Stage = torrinStage.get_Dll;
        progressText = Texts.DownloadingCode;
        yield return Fetch([Code]);
        Edition.RecordInstalled(edition, code, isWhole: false);
        GameCode.UnpackAtNextStart(InData(Code));
        GameLog.Log(LogTexts.CodeUpdateFinished);
        RemendoManager.AskForRestart(Texts.Notice, Texts.RestartForCode);
        while (true) yield return null;
    }

    /// <summary>Downloads what the game needs before it starts: scripts, bundles, and updates of the installed sub-packages.</summary>
    internal IEnumerator UpdateGame()
    {
        yield return ReadVersion();
        if (!IsExcluded)
        {
            bool isThere = Edition.Installed is { IsWhole: true } installed && installed.Version == edition;
            if (!isThere) Edition.RecordInstalled(edition, GameCode.Running, isWhole: false);
            yield return UpdateScripts();
            if (PrefsUtil.GetString(VersionKey, "") != version || !isThere)
            {
                yield return DownloadBundles(GetGrayName(), 0);
                for (int group = 1; group <= Finished; group++) yield return DownloadSubPackage(group);
                PrefsUtil.SetString(VersionKey, version);
            }

            Edition.RecordInstalled(edition, GameCode.Running, isWhole: true);
        }
        else
        {
            TargetResourcesUpdater.Instance.isForNextStart = Finished < SubPackages;
        }

        RemendoManager.DetectPatches([this]);
        Finish(Finished);
        // These bytes don't count for the next sub-package.
        TotalSize = arrivedSize = sizeBefore = 0;
    }

    /// <summary>Downloads the bundles from the folder for the player's game server. Most servers share one.</summary>
    internal IEnumerator UpdateGray()
    {
        yield return ReadVersion();
        for (int group = 0; group <= Finished; group++) yield return DownloadBundles(GetGrayName(), group);
        Stage = torrinStage.finish;
    }

    // ---- During play -----------------------------------------------------------------------------------------

    /// <summary>Starts or resumes the download of the sub-packages, one after the other.</summary>
    internal void UpdateInGame()
    {
        IsPaused = false;
        wantsSubPackages = true;
        if (running is null or { IsDone: true }) Start(DownloadSubPackages());
    }

    /// <summary>Runs an update that a script has requested. A download of sub-packages is interrupted, and continues afterwards.</summary>
    internal void Run(IEnumerator update)
    {
        running?.Stop();
        Stop();
        IsPaused = isInPlay = false;
        Start(Steps());

        IEnumerator Steps()
        {
            yield return update;
            DownloadCallBack?.Invoke();
            if (wantsSubPackages) yield return DownloadSubPackages();
        }
    }

    private void Start(IEnumerator steps)
    {
        if (torrinServerUrl.Length > 0) running = Facade.GetManager<AsyncRequestManager>().StartRoutine(steps);
        else GameLog.LogError("torrinLog", "This game has no download kit. Use TargetResourcesUpdater to download the bundles that a small package lacks.");
    }

    private IEnumerator DownloadSubPackages()
    {
        isInPlay = true;
        for (int group = Finished + 1; group <= SubPackages && !TargetResourcesUpdater.Instance.isForNextStart; group++)
        {
            yield return DownloadSubPackage(group);
            Finish(group);
            yield return Updater.InBackground(static () => LastWorkingVersion.BackUp(hasMore: true));
            GameLog.Log($"{LogTexts.SubPackage}{group}{LogTexts.IsComplete}");
        }
    }

    private void Finish(int group)
    {
        Stage = torrinStage.finish;
        PrefsUtil.SetInt(FinishedKey, group);
        var later = TargetResourcesUpdater.Instance;
        (later.targetABDownloadIndex, later.isSmallABDownloadFinished) = (group + 1, group >= SubPackages);
    }

    // ---- The steps -------------------------------------------------------------------------------------------

    /// <summary>Starts the download kit, fetches the version of the newest resources, and reads the records of the installed ones.</summary>
    private IEnumerator ReadVersion()
    {
        Stage = torrinStage.get_Ver;
        yield return StartKit();
        yield return Fetch([VersionFile]);
        using (var file = JsonDocument.Parse(File.ReadAllText(InData(VersionFile))))
        {
            version = file.RootElement.GetProperty("Version").ToString();
            edition = file.RootElement.TryGetProperty("Edition", out var number) ? number.GetInt32() : 1;
            history = file.RootElement.TryGetProperty("History", out var id) ? $"{id}" : "";
            servers = file.RootElement.GetProperty("SP_SERVER").EnumerateObject()
                .Where(static server => SafePath.IsPlainName(server.Name))
                .ToDictionary(static server => server.Name, static server => server.Value.ToString());
        }

        yield return Packaged.InitLocalInfoDic(true);
        // This detects deleted files, which has to happen before the edition is checked for completeness.
        foreach (string folder in (string[])[GetGrayName(), CommonFolder]) RecordOf(folder);
    }

    /// <summary>
    /// Returns the record of the installed files in a folder. It is loaded on demand, since scripts may select another folder at any time.
    /// </summary>
    private TorrinResourcesSaveInfo RecordOf(string folder)
    {
        if (!records.TryGetValue(folder, out var record)) (records[folder] = record = new TorrinResourcesSaveInfo()).Read(folder, needCover: true);
        return record;
    }

    /// <summary>Downloads the scripts that differ from those on the server. Deletes unknown ones, since the game could run them.</summary>
    private IEnumerator UpdateScripts()
    {
        Stage = torrinStage.get_First_ResInfo;
        yield return Fetch([ScriptFolder + ScriptList]);
        var wanted = ReadList(ScriptFolder + ScriptList);
        if (wanted.Count == 0) yield break;

        progressText = Texts.DownloadingGame;
        string[] different = [];
        yield return Updater.InBackground(() =>
        {
            ScriptInstallation.KeepOnly([.. wanted.Keys, ScriptList]);
            different = [.. wanted.Keys.Where(name => !Digest.Matches(SafePath.Combine(LuaConst.luaScriptDir, name), wanted[name].md5))];
        });
        Stage = torrinStage.get_First_Res;
        yield return Download(ScriptFolder, wanted, different, static _ => { });
    }

    private IEnumerator DownloadSubPackage(int group)
    {
        yield return DownloadBundles(CommonFolder, group);
        yield return DownloadBundles(GetGrayName(), group);
    }

    /// <summary>Downloads the bundles of a sub-package that are neither installed nor packaged.</summary>
    /// <param name="folder">The folder of the player's resources, or <see cref="CommonFolder"/>.</param>
    /// <param name="group">The number of the sub-package; 0 for the bundles that the game needs to start.</param>
    private IEnumerator DownloadBundles(string folder, int group)
    {
        string list = $"{folder}/res_files_{group}.json";
        var (listed, brought) = group == 0 ? (torrinStage.get_First_ResInfo, torrinStage.get_First_Res)
            : folder == CommonFolder ? (torrinStage.get_Common_ResInfo, torrinStage.get_Common_Res)
            : (torrinStage.get_Gray_ResInfo, torrinStage.get_Gray_Res);
        Stage = listed;
        yield return Fetch([list]);
        var wanted = ReadList(list);
        progressText = group == 0 ? Texts.DownloadingGame : Texts.DownloadingSubPackage;
        Stage = brought;
        string[] missing = [.. wanted.Keys.Where(name => !IsInstalled(name, wanted[name].md5))];
        yield return Download($"{folder}/bundles/", wanted, missing, name => RecordOf(folder).WriteTmpInfo(name, wanted[name]));
        RecordOf(folder).SavaLocalInfoJson();
    }

    private IEnumerator Download(string folder, Dictionary<string, ResFilesInfo> wanted, string[] missing, Action<string> onArrival)
    {
        TotalSize = wanted.Values.Sum(static file => (long)file.size);
        arrivedSize = sizeBefore = TotalSize - missing.Sum(name => (long)wanted[name].size);
        yield return Fetch(missing.Select(name => folder + name), file =>
        {
            string name = file[folder.Length..];
            arrivedSize += wanted[name].size;
            onArrival(name);
        });
    }

    private bool IsInstalled(string name, string md5) =>
        RecordOf(GetGrayName()).HasOrForgets(name, md5) || RecordOf(CommonFolder).HasOrForgets(name, md5) || Packaged.JudgeResFileInDic(name, md5);

    // ---- Its files -------------------------------------------------------------------------------------------

    private static string InData(string name) => SafePath.Combine(Folders.Lasting, name);

    /// <summary>Reads a list of files that the download kit has fetched. Empty when the list is missing or contains only "[]".</summary>
    private static Dictionary<string, ResFilesInfo> ReadList(string name) =>
        File.Exists(InData(name)) && File.ReadAllText(InData(name)).Trim() != "[]" ? UpdateJson.ReadList(InData(name)) : [];
}
