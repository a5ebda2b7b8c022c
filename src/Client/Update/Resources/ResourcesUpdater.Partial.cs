using System.Collections;
using KX.Const;
using KX.Core;
using KX.Utility;
using Startup;
using Velmora.Manager;

namespace KX.Manager;

// The update of a small package. It has no patches: all files are compared with the server.
public partial class ResourcesUpdater
{
    /// <summary>The temporary folder for the update of a small package. Those of patches are named by the patch's id.</summary>
    private const string PartialUpdate = "files";

    /// <summary>The version of the bundles on the server.</summary>
    private int publishedVersion;

    /// <summary>The missing and outdated bundles of a small package, except for sub-packages still to be downloaded during play.</summary>
    public Dictionary<string, ResFilesInfo> subPackagePatchList { get; private set; } = [];

    /// <summary>Returns the size of the files in <see cref="subPackagePatchList"/> in bytes.</summary>
    public long CalculateSUbPackageDownLoadSize() => subPackagePatchList.Values.Sum(static file => (long)file.size);

    private IEnumerator ChecSubkResUpdate()
    {
        subPackagePatchList.Clear();
        SignedList? published = null;
        if (Edition.Newest is not null) yield return FetchList(updaterHandler.addresses.AllBundles, list => published = list);
        if (published is not null)
        {
            publishedVersion = published.Version;
            subPackagePatchList = Downloads.ClearAndGetDifFile(ResFilesInfo.Of(published));
            if (subPackagePatchList.Count == 0 && resVer.resVer != publishedVersion) SaveNewBuildVerToFile();
        }

        yield return FetchSubPackageLists();
    }

    /// <summary>
    /// Fetches the file lists of all sub-packages, which are downloaded during play. By then, the server may only have those of a newer edition.
    /// </summary>
    private IEnumerator FetchSubPackageLists()
    {
        var addresses = updaterHandler.addresses;
        var later = new List<SignedList>();
        bool isKnown = Edition.Newest is not null;
        for (int number = 1; number <= Edition.Newest?.SubPackages; number++)
        {
            yield return FetchList(addresses.SubPackage(number), list =>
            {
                if (list is not null) later.Add(list);
            });
        }

        // A run that installs no updates uses the lists of the last update.
        if (!isKnown)
            while (Edition.FindLast(addresses, addresses.SubPackage(later.Count + 1)) is { } kept) later.Add(kept);
        Downloads.SetSubPackageLists(isKnown || later.Count > 0 ? later : null);
    }

    private IEnumerator DownloadSubPackageFile()
    {
        downloadStage = DownloadStage.Downloading;
        var patch = new PatchFolder(updaterHandler.resPatchTempRoot, new ResPatchInfo { buildVer = PartialUpdate }) { Files = subPackagePatchList };
        WantedFile[] wanted =
        [
            .. patch.Files.Select(file => new WantedFile(file.Key, Downloads.GetTargetABPath(file.Key), patch.PathOf(file.Key), file.Value.md5, file.Value.size)),
        ];
        batch = new DownloadBatch(MAX_DOWNLOAD_COUNT) { Timeout = FileTimeout, MaxFailures = MaxFailures };
        batch.Missing += file =>
        {
            GameLog.LogError($"UpdateResource DownLoadCompleted{LogTexts.NotOnTheServer}{file.Address}");
            lock (patch) patch.Files.Remove(file.Name);
        };
        foreach (var file in wanted) batch.Add(file);
        var download = batch.Run();
        yield return Watch(batch, download);
        if (!download.GetAwaiter().GetResult())
        {
            // These files change with every edition, so there may be newer ones by now.
            downloadStage = DownloadStage.NotStart;
            yield return AskToReconnect();
            yield break;
        }

        Edition.Newest?.RecordInstalled(isWhole: false);
        yield return InBackground(patch.MarkComplete);
        yield return Install(patch);
        SaveNewBuildVerToFile();
        subPackagePatchList.Clear();
        downloadStage = DownloadStage.NotStart;
        updaterModel.ClearProcess();
    }

    private void SaveNewBuildVerToFile()
    {
        Downloads.SavaLocalInfoJson();
        GameLog.Log($"SaveNewBuildVerToFile oldresver:{resVer.resVer} newresver:{publishedVersion}");
        resVer.resVer = publishedVersion;
        UpdateJson.Save(updaterHandler.resInfoFile, resVer);
        if (PVersion.localPkgVersion is not { } local || string.IsNullOrEmpty(PVersion.serverBuildVer)) return;
        GameLog.Log($"SaveNewBuildVerToFile oldbuildVer:{local.buildVer} newbuildver:{PVersion.serverBuildVer}");
        local.buildVer = PVersion.serverBuildVer;
        UpdateJson.Save(updaterHandler.pkgVerFile, local);
    }
}
