using Startup;

namespace KX.Manager;

/// <summary>The version of an installed package, from its file version.json.</summary>
public class PkgVersion
{
    private const string File = "version.json";

    public string? buildJob;
    public string? buildVer;

    /// <summary>The id of the package, unique to each archive made for players. Empty in a game that runs from its build folder.</summary>
    public string packageId = "";

    /// <summary>The id of the sequence of editions from which the package takes updates; see <see cref="Edition.HistoryOf"/>.</summary>
    public string history = "";

    public int scriptVer;

    /// <summary>The version of the packaged code. Code updates continue its numbering.</summary>
    public int clientVer;

    public int cfgVer;
    public int msgVer;
    public string? patchPath;
    public string? flag;
    public string? bundleEncode;

    /// <summary>Whether the package has all bundles, and is updated by patches. Smaller packages download the missing bundles during play.</summary>
    public bool isBase;

    public string? oldBuildVer;

    /// <summary>The version that players see, like "4.0.0".</summary>
    public string version = "";

    /// <summary>The version of the program, as numbered by the publisher's update kit.</summary>
    public string programVersion = "1.0.0.0";

    /// <summary>Reads the version of the package that the game runs from.</summary>
    public static PkgVersion ReadPackaged() => PackagedFiles.TryFind(File, out string? file) ? LenientJson.Read<PkgVersion>(System.IO.File.ReadAllText(file)) : new PkgVersion();

    /// <summary>
    /// Whether the installed version, like "4.0.0", is older than the offered one. Compares only as many numbers as the installed one has. False if
    /// the offered one has fewer, or if a compared number is invalid.
    /// </summary>
    public static bool IsOlder(string installed, string offered)
    {
        string[] remote = offered.Split('.'), local = installed.Split('.');
        if (remote.Length < local.Length) return false;
        for (int i = 0; i < local.Length; i++)
        {
            if (!int.TryParse(remote[i], out int theirs) || !int.TryParse(local[i], out int ours)) return false;
            if (theirs != ours) return theirs > ours;
        }

        return false;
    }
}
