using System.Collections;
using KX.Manager;

namespace Velmora.Manager;

/// <summary>Reads what package is installed and what the update server says of it.</summary>
public class UpdaterHandler : IUpdaterHandler
{
    public bool enableUpdater { get; private set; }

    public PkgVersion pkgVer { get; private set; } = new();

    public IEnumerator Initialize(InitSceneUIManager initSceneUIManager)
    {
        yield break;
    }

    public IEnumerator Initialize_Torrin(InitSceneUIManager initSceneUIManager)
    {
        yield break;
    }

    public IEnumerator PreLoadBuildInPkgInfoForTorrin()
    {
        yield break;
    }
}
