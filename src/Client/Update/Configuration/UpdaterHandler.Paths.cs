using KX.Const;
using KX.Core;
using KX.Manager;
using KX.Utility;
using Startup;

namespace Velmora.Manager;

// The paths and addresses of update files: in the package, in the player's folders, on the update server.
public partial class UpdaterHandler
{
    // ---- In the package --------------------------------------------------------------------------------------

    public string pkgVerBuildInFile { get; } = $"{PackagedFiles.Address}/version.json";

    public string luaInfoBuildInFile { get; } = $"{PackagedFiles.Address}/lua_info.json";

    public string luaZipBuildInFile { get; } = $"{PackagedFiles.Address}/{ScriptInstallation.Kind}.zip";

    public string resInfoBuildInFile { get; } = $"{PackagedFiles.Address}/res_info.json";

    public string resFilesBuildInFile { get; } = $"{PackagedFiles.Address}/res_files.json";

    public string serverListBuildInFile { get; } = $"{PackagedFiles.Address}/server_list_info.json";

    private readonly string surgelTorrinChannelFile = $"{PackagedFiles.Address}/surgel_torrin_config.json";

    // ---- In the player's folders -----------------------------------------------------------------------------

    public string pkgVerFile { get; } = $"{RecordFolder}/version.json";

    public string luaInfoFile { get; } = $"{RecordFolder}/lua_info.json";

    public string resInfoFile { get; } = $"{RecordFolder}/res_info.json";

    public string serverListFile { get; } = $"{Folders.Lasting}/server_list_info.json";

    /// <summary>
    /// The folder for scripts that are being downloaded. It is not in the cache: a second client may share that, and would delete the scripts.
    /// </summary>
    public string luaPatchTempRoot { get; } = $"{Folders.Lasting}/patch/{ScriptInstallation.Kind}/";

    public string resPatchTempRoot { get; } = $"{Folders.Lasting}/patch/res/";

    public string resDiffFileName => "diff_info.json";

    private static string RecordFolder => $"{Folders.Lasting}/{ClientBuild.ResourceKind}";

    // ---- On the server ---------------------------------------------------------------------------------------

    public string pkgDownloadURL => "";

    public UpdateAddresses addresses { get; private set; } = UpdateAddresses.None;

    private bool hasFailedToFindEdition;

    public string pkgPatchURL => addresses.Patches;

    public string pkgPatchLuaURL => addresses.Scripts;

    public string resPatchListURL => addresses.PatchList;

    public string pkgVerURL => $"{config?.androidMainUrl}{RemoteFolder()}/_new_velmora.json";

    public void InitPackageVersion()
    {
        string? build = new[] { PVersion.serverBuildVer, PVersion.localBuildVer, PVersion.pkgBuildVer }.FirstOrDefault(static one => !string.IsNullOrEmpty(one));
        addresses = new UpdateAddresses(config?.androidMainUrl ?? "", RemoteFolder(), build);
        GameLog.Log($"{LogTexts.UpdateBegins}pkgPatchURL:{pkgPatchURL} pkgPatchLuaURL:{pkgPatchLuaURL}");
    }

    async Task IUpdaterHandler.FindEdition(double timeout)
    {
        var beside = addresses with { Root = server };
        try
        {
            await Edition.FetchNewest(addresses, timeout);
            hasFailedToFindEdition = false;
        }
        catch (IOException exception) when (hasFailedToFindEdition && beside.Edition != addresses.Edition)
        {
            // Publishers write this address by hand, too, and may have mistyped it.
            Log.Warning($"The update address in the configuration does not work, so the server of the configuration is used instead. {exception.Message}");
            if (!await Edition.FetchNewest(beside, timeout)) throw;
            addresses = beside;
        }
        catch (IOException)
        {
            // The first failure may be temporary, and the edition beside the configuration could be older.
            hasFailedToFindEdition = true;
            throw;
        }
    }

    public string GetLuaPatchFileURL(LuaVersion ver) => $"{pkgPatchURL}/{ver.buildVer}.lua.zip";

    public string GetResPatchFileURL(ResPatchInfo info) => $"{pkgPatchURL}/{info.buildVer}.res.zip";

    public string GetPatchFileURL(ResPatchInfo info, string filePath) => addresses.PatchFile(info.buildVer, filePath);

    public string GetTargetPatchFileURL(string filePath) => addresses.Bundle(filePath);

    /// <summary>Returns the server folder with the updates: the one in the player's settings, or else <see cref="ServerFolder"/>.</summary>
    private static string RemoteFolder()
    {
        string folder = PrefsUtil.GetString(ChosenFolderKey, ServerFolder);
        GameLog.Log($"---getResourceVersionType_Remote----={folder},default_folder={ServerFolder}");
        return folder;
    }

    /// <summary>The name of the distribution channel in the addresses of update configurations.</summary>
    private string Channel => "android" + (GameConst.tmpFlag ?? pkgVer.flag);
}
