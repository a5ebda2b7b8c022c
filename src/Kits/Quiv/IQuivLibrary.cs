using Nimbrel.Torrin;

namespace QuivMobile;

/// <summary>The publisher's patch core: the basis of the update kit and the download kit.</summary>
/// <remarks>Called on the main thread only. Notifications arrive there, too, while a manager is updated.</remarks>
public interface IQuivLibrary
{
    /// <summary>The implementation, set before the kits start; null if there is none.</summary>
    static IQuivLibrary? Installed { get; set; }

    /// <summary>Creates a manager that checks for a new version and downloads it. Returns null on failure.</summary>
    IVersionMgr? CreateVersionManager();

    /// <summary>Creates a manager that downloads single files.</summary>
    ITorrinMgr CreateTorrinManager();

    /// <summary>Lets the operating system install a package. Returns 0 for success.</summary>
    int installAPK(string path);

    /// <summary>Returns the path of the running package; "error" if it is unknown.</summary>
    string GetApkAbsPath();
}
