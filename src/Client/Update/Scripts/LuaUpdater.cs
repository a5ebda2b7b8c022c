/*
 * Brings the packaged scripts onto the disk and keeps in memory which scripts, and which version
 * of them, are installed. PreUnZipLua has to finish before Initialize, because it can replace both
 * the list and the version file that Initialize reads. CheckLuaUpdate then compares the server's
 * list with localInfo, so it needs Initialize first. These routines run over several frames and
 * hand the slow disk checks to a background thread.
 */
using System.Collections;
using System.IO.Compression;
using System.Text.Json;
using KX.Core;
using KX.Utility;
using Startup;

namespace KX.Manager;

/// <summary>Installs the packaged scripts, and updates them from the server.</summary>
public partial class LuaUpdater(IUpdaterHandler updaterHandler, UpdaterUIModel updaterModel) : Updater(updaterHandler, updaterModel)
{
    private const int EntriesPerFrame = 50;

    private readonly ScriptInstallation scripts = new();

    /// <summary>The scripts that are installed, by their paths.</summary>
    private Dictionary<string, ResFilesInfo> localInfo = [];

    /// <summary>The updater that was created at this start of the game; null if there is none.</summary>
    public static LuaUpdater? instance { get; set; }

    public LuaVersion luaVer { get; private set; } = new();

    // ---- The scripts of the package --------------------------------------------------------------------------

    /// <summary>Unpacks the packaged scripts, unless these or newer ones are installed and unmodified.</summary>
    public IEnumerator PreUnZipLua()
    {
        using var archive = new BuildInFileLoader(updaterHandler.luaZipBuildInFile);
        yield return Facade.GetManager<AsyncRequestManager>().StartRequest(archive);
        if (archive.state != BuildInFileLoader.RequestState.Success) throw new FileNotFoundException($"The game lacks its scripts. Install it anew. ({archive.error})");

        byte[] content = archive.data!;
        bool areUnmodified = false;
        // Also completes an interrupted update, so this has to run before anything else reads the
        // script folder. An exception of the check surfaces here and ends the routine.
        yield return InBackground(() => areUnmodified = scripts.AreUnmodified(content));
        if (areUnmodified) yield break;

        Edition.RecordLoss();
        GameLog.Log($"{LogTexts.FileIsMissing}{scripts.ListFile}{LogTexts.UnpackingScripts}");
        yield return LoadBuildInLuaInfo();
        yield return ExtractZipMemory(content);
        // The version of the old scripts must never be recorded for the new ones.
        File.Delete(updaterHandler.luaInfoFile);
        // Until this commit the new scripts exist only in the draft folder. If the game ends
        // between here and the save below, the version file is missing, and Initialize takes the
        // version from the package again.
        yield return InBackground(scripts.EndUnpacking);
        UpdateJson.Save(updaterHandler.luaInfoFile, luaVer);
    }

    public IEnumerator PreUnZipLua_SurgelTorrin() => PreUnZipLua();

    private IEnumerator ExtractZipMemory(byte[] bytes)
    {
        string folder = scripts.BeginUnpacking(bytes);
        using var zip = new ZipArchive(new MemoryStream(bytes));
        int total = zip.Entries.Count, current = 0;
        updaterModel.UpdateLoadingProgress(0, total, Texts.Unpacking);
        foreach (var entry in zip.Entries)
        {
            string file = SafePath.Combine(folder, entry.FullName);
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            // The entry of a folder has an empty Name and no content to extract.
            if (entry.Name.Length > 0) entry.ExtractToFile(file, overwrite: true);
            // Shows progress and gives up the frame only after each full batch and after the last
            // entry: with 120 entries, at 50, 100 and 120.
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
        // If the packaged file can't be loaded or parsed, this empty version with luaVer 0 stays
        // in place, and the routine goes on.
        luaVer = new LuaVersion();
        if (loader.state == BuildInFileLoader.RequestState.Success) ReadVersion(path, loader.text);
        else updaterModel.ReportError(UpdaterErrorType.WebRequestError, path, loader.error);
    }

    private void ReadVersion(string path, string? text)
    {
        try
        {
            // When parsing throws, the assignment is skipped and luaVer keeps its previous value.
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

        // Compare decides by the digests in this list which scripts to download; the version
        // number alone triggers no download.
        localInfo = UpdateJson.ReadList(scripts.ListFile);
        GameLog.Log($"{LogTexts.ScriptVersion}{luaVer.luaVer}{LogTexts.ScriptCount}{localInfo.Count}");
        PVersion.InitLuaVersion(luaVer);
    }

    private void SaveNewBuildVerToFile(int version)
    {
        GameLog.Log($"SaveNewBuildLuaVerToFile oldLuaVer:{luaVer.luaVer} newLuaVer:{version}");
        // Changes only the number; the build fields keep what was read before.
        luaVer.luaVer = version;
        UpdateJson.Save(updaterHandler.luaInfoFile, luaVer);
    }
}
