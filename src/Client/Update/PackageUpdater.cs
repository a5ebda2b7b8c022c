using System.Collections;

namespace KX.Manager;

/// <summary>Notices when another package was installed, and clears what belonged to the old one.</summary>
public class PackageUpdater
{
    public static PackageUpdater instance { get; } = new();

    public IUpdaterHandler updaterHandler { get; set; } = null!;

    public UpdaterModel updaterModel { get; set; } = null!;

    public IEnumerator Initialize(PkgVersion pkgVer)
    {
        yield break;
    }
}
