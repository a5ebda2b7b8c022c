using Nimbrel.Torrin;

namespace QuivMobile;

/// <summary>The publisher's patch core, which the update kit and the download kit are built on.</summary>
/// <remarks>All calls come from the main thread. What a manager has to tell, it tells there while it is polled.</remarks>
public interface IQuivLibrary
{
    /// <summary>What answers for the patch core. It is set before the kits start.</summary>
    static IQuivLibrary? Installed { get; set; }

    /// <summary>Makes what looks for a new version and brings it. Null when that fails.</summary>
    IVersionMgr? CreateVersionManager();

    /// <summary>Makes what brings single files.</summary>
    ITorrinMgr CreateTorrinManager();

    /// <summary>Has the system install a package. 0 is success.</summary>
    int installAPK(string path);

    /// <summary>Where the running package lies, or "error".</summary>
    string GetApkAbsPath();
}
