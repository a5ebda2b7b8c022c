using Startup;

namespace KX.Manager;

/// <summary>The local paths and server addresses of update files, and whether updates are enabled.</summary>
public interface IUpdaterHandler
{
    bool enableUpdater { get; }

    string pkgDownloadURL { get; }

    string pkgPatchURL { get; }

    string pkgVerFile { get; }

    string pkgVerBuildInFile { get; }

    string pkgVerURL { get; }

    string luaInfoFile { get; }

    string luaInfoBuildInFile { get; }

    string luaZipBuildInFile { get; }

    string luaPatchTempRoot { get; }

    string resPatchListURL { get; }

    string resInfoFile { get; }

    string resFilesBuildInFile { get; }

    string resInfoBuildInFile { get; }

    string resPatchTempRoot { get; }

    string resDiffFileName { get; }

    string serverListFile { get; }

    string serverListBuildInFile { get; }

    string serverListURL { get; }

    int serverListSwitch { get; }

    string pkgPatchLuaURL { get; }

    /// <summary>The addresses on the update server for this build.</summary>
    UpdateAddresses addresses { get; }

    /// <summary>Sets <see cref="addresses"/> for the build that the update configuration names, or for the installed one if it names none.</summary>
    void InitPackageVersion();

    /// <summary>
    /// Sets <see cref="Edition.Newest"/> to the edition on the server, or to null if that can't be installed. Throws an <see cref="IOException"/>
    /// when the download fails.
    /// </summary>
    /// <param name="timeout">Seconds without progress after which the request fails.</param>
    internal Task FindEdition(double timeout);

    string GetLuaPatchFileURL(LuaVersion ver);

    string GetResPatchFileURL(ResPatchInfo info);

    string GetPatchFileURL(ResPatchInfo info, string filePath);

    string GetTargetPatchFileURL(string filePath);
}
