using System.Collections;
using System.Text.Json;
using KX.Core;
using KX.Utility;
using Startup;

namespace KX.Manager;

/// <summary>Updates the asset bundles: before the login those that the game always needs, during play the others.</summary>
/// <remarks>A complete package is updated by patches. For a small one, all files are compared, and those that differ are downloaded.</remarks>
[Exposed]
public partial class ResourcesUpdater(IUpdaterHandler updaterHandler, UpdaterUIModel updaterModel, IResourcesManagerHandler managerHandler) : Updater(updaterHandler, updaterModel)
{
    private const int MAX_DOWNLOAD_COUNT = 8;
    private const float FileTimeout = 5;

    /// <summary>Failed attempts for one file after which the player is asked to retry. During play, downloads are retried without asking.</summary>
    private const int MaxFailures = 4;

    private readonly Dictionary<ResPatchInfo, PatchFolder> folders = [];
    private DownloadBatch? batch;

    /// <summary>The instance that the running program uses.</summary>
    [Exposed] public static ResourcesUpdater instance { get; set; } = null!;

    public ResVersion resVer { get; private set; } = new();

    [Exposed] public DownloadStage downloadStage { get; private set; } = DownloadStage.NotStart;

    // ---- Published patches -----------------------------------------------------------------------------------

    /// <summary>Patches that are needed before the login.</summary>
    [Exposed] public List<ResPatchInfo> activePatchList { get; } = [];

    /// <summary>Patches that were downloaded before their release, and are released now.</summary>
    [Exposed] public List<ResPatchInfo> preloadedPatchList { get; } = [];

    /// <summary>Unreleased patches, which are downloaded in advance.</summary>
    [Exposed] public List<ResPatchInfo> preloadPatchList { get; } = [];

    /// <summary>Patches that can be downloaded during play.</summary>
    [Exposed] public List<ResPatchInfo> exPatchList { get; } = [];

    public bool newVersionAvailable { get; private set; }

    /// <summary>Bytes to download before the login.</summary>
    internal double DownloadSize => activePatchList.Concat(preloadedPatchList).Sum(static patch => patch.size) + CalculateSUbPackageDownLoadSize();

    [Exposed] public bool needPreDownload => preloadPatchList.Count > 0;

    /// <summary><see cref="PatchUpdateType.Confirm"/> if the player may decline the update. Each of its patches has to allow this.</summary>
    public PatchUpdateType updateType =>
        activePatchList.Concat(preloadedPatchList).Select(static patch => patch.updateType).Distinct().ToArray() is [PatchUpdateType.Confirm] ? PatchUpdateType.Confirm : PatchUpdateType.Slience;

    private static TargetResourcesUpdater Downloads => TargetResourcesUpdater.Instance;

    // ---- What is installed -----------------------------------------------------------------------------------

    /// <summary>
    /// Reads which resources are installed, and completes an interrupted installation. If files of a patch are missing, goes back to the packaged
    /// resources.
    /// </summary>
    public IEnumerator Initialize()
    {
        yield return Downloads.InitTargetResourcesUpdate();
        if (!TryReadRecord()) yield return BeginWithPackage();
        foreach (var patch in PatchFolder.FindUninstalled(updaterHandler.resPatchTempRoot)) yield return Install(patch);
        if (HasMissingFiles(managerHandler.patchedBundleRoot, resVer.patchFiles) || HasMissingFiles(managerHandler.exBundleRoot, resVer.exFiles))
        {
            Edition.RecordLoss();
            // Deletes all patches, since it is not known which one had the file.
            yield return BeginWithPackage();
        }

        PVersion.InitResVersion(resVer);
        managerHandler.downloads =
        [
            Downloads.TestBundles,
            new BundleFolder(managerHandler.patchedBundleRoot, name => resVer.patchFiles.GetValueOrDefault(name), SaveRecord),
            new BundleFolder(managerHandler.exBundleRoot, name => resVer.exFiles.GetValueOrDefault(name), SaveRecord),
            .. Downloads.Folders,
        ];
        RemendoManager.DetectPatches(managerHandler.downloads);
    }

    /// <summary>Deletes all patches, and forgets downloaded bundles that are also packaged, so that the packaged ones are used again.</summary>
    public void ClearWorkSpace()
    {
        foreach (string folder in (string[])[updaterHandler.resPatchTempRoot, managerHandler.patchedBundleRoot, managerHandler.exBundleRoot])
            Folders.Delete(folder);
        File.Delete(updaterHandler.resInfoFile);
        Downloads.ForgetPackagedBundles();
    }

    public bool IsDone() => downloadStage is DownloadStage.NotStart;

    /// <summary>Whether a bundle is packaged or installed by an update. True for every name until the installed updates are known.</summary>
    [Exposed]
    public bool ExistBundle(string bundleName) =>
        managerHandler.downloads.Count == 0 || managerHandler.downloads.Any(folder => folder.TryFind(bundleName, out _)) || Downloads.saResourcesSaveInfo.ContainsFile(bundleName);

    private IEnumerator BeginWithPackage()
    {
        ClearWorkSpace();
        yield return LoadBuildInResInfo(updaterHandler.resInfoBuildInFile, updaterHandler.resInfoFile);
        TryReadRecord();
    }

    /// <summary>Whether a folder lacks any of the given files, or has an incomplete one.</summary>
    private static bool HasMissingFiles(string folder, Dictionary<string, ResFilesInfo> files) => files.Any(file => !file.Value.IsIn(folder, file.Key));

    private bool TryReadRecord()
    {
        string file = updaterHandler.resInfoFile;
        if (!File.Exists(file)) return false;
        try
        {
            resVer = UpdateJson.Read<ResVersion>(File.ReadAllText(file));
            return true;
        }
        catch (JsonException exception)
        {
            updaterModel.ReportError(UpdaterErrorType.ParseException, file, exception.Message);
            return false;
        }
    }

    private IEnumerator LoadBuildInResInfo(string srcPath, string outPath)
    {
        using var loader = new BuildInFileLoader(srcPath);
        yield return Facade.GetManager<AsyncRequestManager>().StartRequest(loader);
        if (loader.state == BuildInFileLoader.RequestState.Success) SafeFile.Write(outPath, loader.data!);
        else updaterModel.ReportError(UpdaterErrorType.WebRequestError, srcPath, loader.error);
    }

    // ---- What is new -----------------------------------------------------------------------------------------

    public IEnumerator CheckResUpdate()
    {
        newVersionAvailable = false;
        if (PVersion.isBase) Downloads.SetSubPackageLists([]);
        yield return PVersion.isBase ? CheckPatches() : ChecSubkResUpdate();
        newVersionAvailable = activePatchList.Count + preloadedPatchList.Count + subPackagePatchList.Count > 0;
        GameLog.Log(
            $"7.isbase:{PVersion.isBase},resVer:{resVer.resVer},configUrl:,_activePatchList.Count:{activePatchList.Count},_preloadedPatchList.Count:{preloadedPatchList.Count},"
            + $"_preloadPatchList.Count:{preloadPatchList.Count},_subPackagePatchList.Count:{subPackagePatchList.Count}");
    }

    /// <summary>Downloads the file lists of patches, and sets the size of each patch to the bytes that are still to be downloaded.</summary>
    /// <param name="isInPlay">Whether failed downloads are retried without asking the player.</param>
    public IEnumerator InitPatchDiff(List<ResPatchInfo> patchList, bool isInPlay = false)
    {
        yield return Fetch(patchList.Select(patch => Wanted(patch, updaterHandler.resDiffFileName, patch.md5 ?? "", 0)), isInPlay);
        foreach (var patch in patchList) FolderOf(patch).Files = UpdateJson.ReadList(FolderOf(patch).PathOf(updaterHandler.resDiffFileName));
        CalculateDownLoadSize(patchList);
    }

    public void CalculateDownLoadSize(List<ResPatchInfo> patchList)
    {
        foreach (var patch in patchList) patch.size = FolderOf(patch).CountMissingBytes();
    }

    private IEnumerator CheckPatches()
    {
        SignedList? published = null;
        if (Edition.Newest is not null) yield return FetchList(updaterHandler.resPatchListURL, list => published = list);
        foreach (var list in (List<ResPatchInfo>[])[activePatchList, preloadedPatchList, preloadPatchList, exPatchList]) list.Clear();
        if (published is null) yield break;
        foreach (var patch in UpdateJson.Read<List<ResPatchInfo>>(System.Text.Encoding.UTF8.GetString(published.Text))) Sort(patch);
        // Scripts request the size of these patches before they start the download.
        if (exPatchList.Count > 0) yield return InitPatchDiff(exPatchList);
    }

    private void Sort(ResPatchInfo patch)
    {
        var known = resVer.patchList.Find(one => one.buildVer == patch.buildVer);
        if (known is not null)
        {
            if (known.patchType == PatchType.Pre && patch.patchType != PatchType.Pre) preloadedPatchList.Add(patch);
            return;
        }

        var list = patch.patchType switch
        {
            PatchType.Base => activePatchList,
            PatchType.Pre => preloadPatchList,
            PatchType.Ex => exPatchList,
            _ => null,
        };
        list?.Add(patch);
    }

    // ---- The update before the login -------------------------------------------------------------------------

    public IEnumerator ResUpdateRoutine()
    {
        if (!updaterHandler.enableUpdater) yield break;
        if (PVersion.isBase)
        {
            // The files of preloaded patches are already there.
            List<ResPatchInfo> released = [.. preloadedPatchList, .. activePatchList];
            released.Sort(static (one, other) => one.resVer.CompareTo(other.resVer));
            yield return DownloadPatchFile(released, PatchType.Base);
            Edition.Newest?.RecordInstalled(isWhole: false);
            yield return ApplyPatchFile(released);
        }
        else
        {
            yield return DownloadSubPackageFile();
            if (subPackagePatchList.Count > 0) yield break;
        }

        newVersionAvailable = false;
        StartupTelemetry.Send(12);
    }

    public IEnumerator ResPreloadRoutine()
    {
        if (!updaterHandler.enableUpdater) yield break;
        yield return DownloadPatchFile(preloadPatchList, PatchType.Pre);
        yield return ApplyPatchFile(preloadPatchList);
    }

    public IEnumerator DownloadPatchFile(List<ResPatchInfo> patchList, PatchType patchType)
    {
        downloadStage = DownloadStage.Downloading;
        bool isInPlay = patchType != PatchType.Base;
        if (patchList.Exists(patch => FolderOf(patch).Files.Count == 0)) yield return InitPatchDiff(patchList, isInPlay);
        yield return Fetch(patchList.SelectMany(patch => FolderOf(patch).Wanted.Select(file => Wanted(patch, file.Key, file.Value.md5, file.Value.size))), isInPlay);
        downloadStage = DownloadStage.NotStart;
        updaterModel.ClearProcess();
        var then = afterDownload;
        afterDownload = null;
        then?.Invoke(patchList, patchType);
    }

    /// <summary>
    /// Installs downloaded patches. Unreleased ones (<see cref="PatchType.Pre"/>) are only recorded as downloaded. Notifies scripts if a patch is
    /// of type <see cref="PatchType.Ex"/>.
    /// </summary>
    public IEnumerator ApplyPatchFile(List<ResPatchInfo> patchList)
    {
        downloadStage = DownloadStage.Applying;
        try
        {
            foreach (var patch in patchList)
            {
                updaterModel.PushMessage(UpdaterMessage.StartPatch, patch.buildVer);
                if (patch.patchType == PatchType.Pre)
                {
                    UpdateResourcesVersion(patch, []);
                    continue;
                }

                yield return InBackground(FolderOf(patch).MarkComplete);
                yield return Install(FolderOf(patch));
            }
        }
        finally
        {
            downloadStage = DownloadStage.NotStart;
        }

        ResPatchInfo[] applied = [.. patchList];
        exPatchList.RemoveAll(applied.Contains);
        preloadPatchList.RemoveAll(applied.Contains);
        if (Array.Exists(applied, static patch => patch.patchType == PatchType.Ex)) Facade.instance?.SendMessageCommand("APPLY_EX_PATCH_SUC");
        var next = inGameAfterApply;
        inGameAfterApply = null;
        next?.Invoke();
    }

    private PatchFolder FolderOf(ResPatchInfo patch)
    {
        if (!folders.TryGetValue(patch, out var folder)) folders[patch] = folder = new PatchFolder(updaterHandler.resPatchTempRoot, patch);
        return folder;
    }

    private WantedFile Wanted(ResPatchInfo patch, string name, string digest, int size) =>
        new(name, updaterHandler.GetPatchFileURL(patch, name), FolderOf(patch).PathOf(name), digest, size);

    /// <summary>Downloads files of patches until all have arrived. Except during play, asks the player to retry after several failures.</summary>
    private IEnumerator Fetch(IEnumerable<WantedFile> files, bool isInPlay)
    {
        WantedFile[] wanted = [.. files];
        // The files of a patch never change on the server, so a retry needs no new list.
        for (bool isThere = false; !isThere;)
        {
            batch = new DownloadBatch(MAX_DOWNLOAD_COUNT)
            {
                Timeout = FileTimeout,
                MaxFailures = isInPlay ? int.MaxValue : MaxFailures,
                // Scripts may have paused the download while the file list was fetched.
                IsPaused = downloadStage == DownloadStage.Pause,
            };
            foreach (var file in wanted) batch.Add(file);
            var download = batch.Run();
            yield return Watch(batch, download);
            isThere = download.GetAwaiter().GetResult();
            if (!isThere) yield return AskToReconnect();
        }
    }

    // ---- Installation ----------------------------------------------------------------------------------------

    private IEnumerator Install(PatchFolder patch)
    {
        yield return InBackground(() => patch.MoveIntoPlace((name, file) => TargetOf(patch.Info.patchType, name, file)));
        if (patch.Info.patchType == PatchType.None) Downloads.Record(patch.Files);
        else UpdateResourcesVersion(patch.Info, patch.Files);
        RemendoManager.DetectPatches(managerHandler.downloads);
        yield return InBackground(patch.Delete);
    }

    private string TargetOf(PatchType type, string name, ResFilesInfo file) => type switch
    {
        PatchType.None => Downloads.GetTargetSourceFolderABPath(name, file.md5),
        PatchType.Ex => SafePath.Combine(managerHandler.exBundleRoot, name),
        _ => SafePath.Combine(managerHandler.patchedBundleRoot, name),
    };

    /// <summary>Records a patch, its version and its installed files, so that it is not downloaded again.</summary>
    private void UpdateResourcesVersion(ResPatchInfo patch, Dictionary<string, ResFilesInfo> files)
    {
        (resVer.buildJob, resVer.buildVer, resVer.resVer) = (patch.buildJob, patch.buildVer, patch.resVer);
        (resVer.restempVer, resVer.buildResTemp) = (patch.restempVer, patch.buildResTemp);
        if (resVer.patchList.Find(one => one.buildVer == patch.buildVer) is { } known) known.patchType = patch.patchType;
        else resVer.patchList.Add(patch);

        var placed = patch.patchType == PatchType.Ex ? resVer.exFiles : resVer.patchFiles;
        foreach (var (name, file) in files)
        {
            if (file.md5.Length == 0) placed.Remove(name);
            else placed[name] = file;
        }

        SaveRecord();
        PVersion.InitResVersion(resVer);
    }

    private void SaveRecord() => UpdateJson.Save(updaterHandler.resInfoFile, resVer);
}
