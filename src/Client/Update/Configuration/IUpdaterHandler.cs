using Startup;

namespace KX.Manager;

/// <summary>Knows where the files of updates lie, here and on the server, and whether there are to be updates at all.</summary>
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

    /// <summary>Where the patches for this build lie.</summary>
    UpdateAddresses addresses { get; }

    /// <summary>Builds the addresses of the patches, once the build is known.</summary>
    void InitPackageVersion();

    /// <summary>Looks for the newest edition. Throws an <see cref="IOException"/> when nobody answers.</summary>
    /// <param name="patience">Seconds in which something has to come.</param>
    internal Task FindEdition(double patience);

    string GetLuaPatchFileURL(LuaVersion ver);

    string GetResPatchFileURL(ResPatchInfo info);

    string GetPatchFileURL(ResPatchInfo info, string filePath);

    string GetTargetPatchFileURL(string filePath);
}
