using System.Collections;

namespace KX.Manager;

/// <summary>The step of the start that will fetch changed resources. So far they come with the package alone, and it finds none.</summary>
[Exposed]
public class ResourcesUpdater
{
    public static ResourcesUpdater instance { get; } = new();

    public IUpdaterHandler updaterHandler { get; set; } = null!;

    public UpdaterModel updaterModel { get; set; } = null!;

    public IResourcesManagerHandler managerHandler { get; set; } = null!;

    public bool newVersionAvailable { get; private set; }

    public int updateType { get; private set; }

    public IEnumerator Initialize()
    {
        if (updaterHandler.enableUpdater) yield return TargetResourcesUpdater.Instance.InitTargetResourcesUpdate();
    }

    public IEnumerator CheckResUpdate()
    {
        yield break;
    }

    public IEnumerator ResUpdateRoutine()
    {
        yield break;
    }

    public bool IsDone() => true;

    /// <summary>Bytes that an update would download.</summary>
    public long CalculateSUbPackageDownLoadSize() => 0;
}
