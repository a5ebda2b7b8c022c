using Startup;

namespace KX.Manager;

/// <summary>Which build of the package is installed.</summary>
public class PkgVersion
{
    private const string File = "version.json";

    public string? buildJob;
    public string? buildVer;

    /// <summary>Unique to each archive that was made for players. Empty in a game that runs from its build folder.</summary>
    public string packageId = "";

    /// <summary>The id of the history of editions that the package takes updates from; see <see cref="Edition.HistoryOf"/>.</summary>
    public string history = "";

    public int scriptVer;

    /// <summary>The version of the code in the package. What is published counts on from there.</summary>
    public int clientVer;

    public int cfgVer;
    public int msgVer;
    public string? patchPath;
    public string? flag;
    public string? bundleEncode;

    /// <summary>The package has all bundles, and takes patches. Any other fetches the rest during play.</summary>
    public bool isBase;

    public string? oldBuildVer;

    /// <summary>What players know it by, like "4.0.0".</summary>
    public string version = "";

    /// <summary>What the publisher's update kit calls the program.</summary>
    public string programVersion = "1.0.0.0";

    /// <summary>The one that the game runs from.</summary>
    public static PkgVersion ReadPackaged() => PackagedFiles.TryFind(File, out string? file) ? LenientJson.Read<PkgVersion>(System.IO.File.ReadAllText(file)) : new PkgVersion();

    /// <summary>Whether a newer package is offered, by the first three numbers. A version that is not given in full is no newer one.</summary>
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
