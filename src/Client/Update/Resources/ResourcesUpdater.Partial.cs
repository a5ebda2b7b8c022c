using System.Collections;
using KX.Const;
using KX.Core;
using KX.Utility;
using Startup;
using Velmora.Manager;

namespace KX.Manager;

// A package that is not whole. It has no patches, but compares all files.
public partial class ResourcesUpdater
{
    /// <summary>The folder in which the files are collected, like those of a patch.</summary>
    private const string PartialUpdate = "files";

    /// <summary>The version that the files of the server are of.</summary>
    private int publishedVersion;

    /// <summary>What is missing, or there in another version. What a later sub-package brings is not among it.</summary>
    public Dictionary<string, ResFilesInfo> subPackagePatchList { get; private set; } = [];

    /// <summary>Bytes to download.</summary>
    public long CalculateSUbPackageDownLoadSize() => subPackagePatchList.Values.Sum(static file => (long)file.size);

    private IEnumerator ChecSubkResUpdate()
    {
        subPackagePatchList.Clear();
        bool mayDiffer = UpdaterHandler.UpdaterConfig.Current.isInside || PVersion.serverResVer != resVer.resVer
            || GameConst.tmpFlag is not null || PackageUpdater.instance.checkServerBuildVersionIsNew;
        if (!mayDiffer) yield break;

        SignedList? published = null;
        yield return FetchList($"{updaterHandler.addresses.AllBundles}?v={PVersion.serverResVer}", mayBeMissing: true, list => published = list);
        if (published is null || published.Version < resVer.resVer) yield break;
        publishedVersion = published.Version;
        subPackagePatchList = Downloads.ClearAndGetDifFile(ResFilesInfo.Of(published));
        if (subPackagePatchList.Count == 0) SaveNewBuildVerToFile();
    }

    private IEnumerator DownloadSubPackageFile()
    {
        downloadStage = DownloadStage.Downloading;
        var patch = new PatchFolder(updaterHandler.resPatchTempRoot, new ResPatchInfo { buildVer = PartialUpdate }) { Files = subPackagePatchList };
        var wanted = patch.Files.Select(file => new WantedFile(
            file.Key, Downloads.GetTargetABPath(file.Key), patch.PathOf(file.Key), file.Value.md5, file.Value.size));
        yield return Fetch(wanted, isInPlay: false, missing: file =>
        {
            GameLog.LogError($"UpdateResource DownLoadCompleted{LogTexts.NotOnTheServer}{file.Address}");
            lock (patch) patch.Files.Remove(file.Name);
        });
        yield return InBackground(patch.Complete);
        yield return Install(patch);
        SaveNewBuildVerToFile();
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
