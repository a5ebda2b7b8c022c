using System.Collections;
using System.IO.Compression;
using System.Security.Cryptography;
using System.Text.Json;
using KX.Const;
using KX.Core;
using KX.Utility;
using Startup;

namespace KX.Manager;

/// <summary>Puts the scripts of the package where they run from, and keeps them up to date.</summary>
/// <remarks>
/// The folder that they run from only ever changes as a whole: whatever is new is collected elsewhere first. A start that was
/// cut off therefore finds the old scripts or the new ones.
/// </remarks>
public partial class LuaUpdater
{
    private const int EntriesPerFrame = 50;

    /// <summary>Remembers in the folder which archive it came from.</summary>
    private const string Mark = ".unpacked";

    /// <summary>The scripts that are installed, by their paths.</summary>
    private Dictionary<string, ResFilesInfo> localInfo = [];

    public static LuaUpdater instance { get; } = new();

    public IUpdaterHandler updaterHandler { get; set; } = null!;

    public UpdaterUIModel updaterModel { get; set; } = null!;

    public LuaVersion luaVer { get; private set; } = new();

    private static FolderSwap ScriptFolder => new(LuaConst.luaScriptDir);

    /// <summary>Names the kind of scripts that this machine runs, in files and addresses.</summary>
    internal static string Kind { get; } = nint.Size == 4 ? "lua" : "lua64";

    private static string ListName => $"{Kind}_files.json";

    private static string downloadedLuaFilePath => LuaConst.luaScriptDir + ListName;

    // ---- The scripts of the package --------------------------------------------------------------------------

    /// <summary>Unpacks the scripts of the package, unless that was done with this very package before.</summary>
    public IEnumerator PreUnZipLua()
    {
        ScriptFolder.Finish();
        using var archive = new BuildInFileLoader(updaterHandler.luaZipBuildInFile);
        yield return Facade.GetManager<AsyncRequestManager>().StartRequest(archive);
        if (archive.state != BuildInFileLoader.RequestState.Success) throw new FileNotFoundException($"The game lacks its scripts. Install it anew. ({archive.error})");

        byte[] content = archive.data!;
        string digest = Convert.ToHexString(SHA256.HashData(content));
        string mark = LuaConst.luaScriptDir + Mark;
        if (File.Exists(mark) && File.ReadAllText(mark) == digest) yield break;

        GameLog.Log($"{LogTexts.FileIsMissing}{downloadedLuaFilePath}{LogTexts.UnpackingScripts}");
        yield return LoadBuildInLuaInfo();
        yield return ExtractZipMemory(content);
        File.WriteAllText(Path.Combine(ScriptFolder.Draft, Mark), digest);
        // The number of the old scripts must never stand beside the new ones.
        File.Delete(updaterHandler.luaInfoFile);
        yield return InBackground(ScriptFolder.Commit);
        UpdateJson.Save(updaterHandler.luaInfoFile, luaVer);
    }

    /// <summary>Disks can take their time, and the picture should not stand still meanwhile.</summary>
    private static IEnumerator InBackground(Action work)
    {
        var task = Task.Run(work);
        while (!task.IsCompleted) yield return null;
        task.GetAwaiter().GetResult();
    }

    public IEnumerator PreUnZipLua_SurgelTorrin() => PreUnZipLua();

    /// <summary>Unpacks an archive into the draft of the scripts, some files a frame.</summary>
    private IEnumerator ExtractZipMemory(byte[] bytes)
    {
        var folder = ScriptFolder;
        folder.Begin();
        using var zip = new ZipArchive(new MemoryStream(bytes));
        int total = zip.Entries.Count, current = 0;
        updaterModel.UpdateLoadingProgress(0, total, Texts.Unpacking);
        foreach (var entry in zip.Entries)
        {
            string file = SafePath.Combine(folder.Draft, entry.FullName);
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            if (entry.Name.Length > 0) entry.ExtractToFile(file, overwrite: true);
            if (++current % EntriesPerFrame != 0 && current != total) continue;
            updaterModel.UpdateLoadingProgress(current, total, Texts.Unpacking);
            yield return null;
        }
    }

    private IEnumerator LoadBuildInLuaInfo()
    {
        string path = updaterHandler.luaInfoBuildInFile;
        using var loader = new BuildInFileLoader(path);
        yield return Facade.GetManager<AsyncRequestManager>().StartRequest(loader);
        luaVer = new LuaVersion();
        if (loader.state == BuildInFileLoader.RequestState.Success) ReadVersion(path, loader.text);
        else updaterModel.ReportError(UpdaterErrorType.WebRequestError, path, loader.error);
    }

    private void ReadVersion(string path, string? text)
    {
        try
        {
            luaVer = UpdateJson.Read<LuaVersion>(text);
        }
        catch (JsonException exception)
        {
            updaterModel.ReportError(UpdaterErrorType.ParseException, path, exception.Message);
        }
    }

    // ---- What is installed -----------------------------------------------------------------------------------

    public IEnumerator Initialize()
    {
        string file = updaterHandler.luaInfoFile;
        if (File.Exists(file))
        {
            ReadVersion(file, File.ReadAllText(file));
        }
        else
        {
            GameLog.Log($"{LogTexts.FileIsMissing}{file}{LogTexts.UnpackingScriptVersion}");
            yield return LoadBuildInLuaInfo();
            UpdateJson.Save(file, luaVer);
        }

        InitLuaLocalInfo();
        GameLog.Log($"{LogTexts.ScriptVersion}{luaVer.luaVer}{LogTexts.ScriptCount}{localInfo.Count}");
        PVersion.InitLuaVersion(luaVer);
    }

    private void InitLuaLocalInfo() => localInfo = UpdateJson.ReadList(downloadedLuaFilePath);

    private void SaveNewBuildVerToFile()
    {
        GameLog.Log($"SaveNewBuildLuaVerToFile oldLuaVer:{luaVer.luaVer} newLuaVer:{publishedVersion}");
        luaVer.luaVer = publishedVersion;
        UpdateJson.Save(updaterHandler.luaInfoFile, luaVer);
    }
}
