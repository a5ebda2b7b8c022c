using Nimbrel.Torrin;

namespace QuivMobile;

/// <summary>The publisher's patch core, which the update kit and the download kit are built on.</summary>
/// <remarks>Called on the main thread only. A manager sends its notifications there too, while it is polled.</remarks>
public interface IQuivLibrary
{
    /// <summary>The implementation of the patch core. Set before the kits start.</summary>
    static IQuivLibrary? Installed { get; set; }

    /// <summary>Creates a manager that checks for a new version and downloads it. Returns null on failure.</summary>
    IVersionMgr? CreateVersionManager();

    /// <summary>Creates a manager that downloads single files.</summary>
    ITorrinMgr CreateTorrinManager();

    /// <summary>Lets the operating system install a package. Returns 0 for success.</summary>
    int installAPK(string path);

    /// <summary>Returns the path of the running package, or "error".</summary>
    string GetApkAbsPath();
}
