using System.Collections;
using KX.Core;
using KX.Utility;
using Startup;
using Velmora.Manager;

namespace KX.Manager;

/// <summary>Downloads the bundles that a small package lacks, during play. Records which bundles are downloaded and which are packaged.</summary>
[Exposed]
public partial class TargetResourcesUpdater
{
    private const string LastCompleteGroupKey = "TargetPackcgeMaxIndex";
    private const string CommonFolder = "Common";

    static TargetResourcesUpdater() => Facade.Over += Forget;

    [Exposed] public static TargetResourcesUpdater Instance { get; private set; } = new();

    /// <summary>The list of the bundles in the folder for manual tests.</summary>
    [Exposed] public TmpResourcesSaveInfo tmpResourcesSaveInfo { get; } = new();

    /// <summary>The record of the downloaded bundles that are only for this <see cref="ClientBuild.ResourceKind"/>.</summary>
    [Exposed] public OtherResourcesSaveInfo otherResourcesSaveInfo { get; } = new();

    /// <summary>The record of the downloaded bundles that all kinds of release share.</summary>
    [Exposed] public CommonResourcesSaveInfo commonResourcesSaveInfo { get; } = new();

    /// <summary>The record of the bundles that come with the program.</summary>
    [Exposed] public SAResourcesSaveInfo saResourcesSaveInfo { get; } = new();

    /// <summary>The list of all bundles that the kinds of release share, downloaded or not.</summary>
    [Exposed] public Dictionary<string, ResFilesInfo> commonResInfo { get; private set; } = [];

    /// <summary>The folder of bundles for manual tests.</summary>
    internal IBundleFolder TestBundles => field ??= FolderOf("TMP", tmpResourcesSaveInfo);

    internal IEnumerable<IBundleFolder> Folders => field ??=
    [
        FolderOf(ClientBuild.ResourceKind, otherResourcesSaveInfo),
        FolderOf(CommonFolder, commonResourcesSaveInfo),
    ];

    private static UpdateAddresses Addresses => LuaUpdater.instance?.updaterHandler.addresses ?? UpdateAddresses.None;

    private static string CommonList => $"{Engine.Platform.Folders.Lasting}/{CommonFolder}/res_files_diff_info.json";

    private bool isInit;

    /// <summary>Cancels the download and discards the instance when the game ends.</summary>
    internal static void Forget()
    {
        Instance.OnDestroy();
        Instance = new TargetResourcesUpdater();
    }

    public IEnumerator Init()
    {
        Directory.CreateDirectory(FolderOf(ClientBuild.ResourceKind));
        Directory.CreateDirectory(FolderOf(CommonFolder));
        yield return null;
    }

    /// <summary>Loads the records of the installed bundles, once per run.</summary>
    public IEnumerator InitTargetResourcesUpdate()
    {
        if (isInit) yield break;
        isInit = true;
        ReadCommonList();
        foreach (var record in (ResourcesSaveInfo[])[otherResourcesSaveInfo, saResourcesSaveInfo, commonResourcesSaveInfo, tmpResourcesSaveInfo])
            yield return record.InitLocalInfoDic(true);
    }

    // ---- Installed files -------------------------------------------------------------------------------------

    /// <summary>Whether a bundle with this digest is downloaded or packaged. The record of a download with another digest is removed.</summary>
    [Exposed]
    public bool JudgeResourcesHadAndClearNull(string path, string md5) =>
        otherResourcesSaveInfo.HasOrForgets(path, md5) || commonResourcesSaveInfo.HasOrForgets(path, md5) || saResourcesSaveInfo.JudgeResFileInDic(path, md5);

    [Exposed]
    public bool JudgeIsCommonResources(string path, string md5) =>
        commonResInfo.TryGetValue(path, out var common) && common.md5 == md5
        && (!saResourcesSaveInfo.ContainsFile(path) || saResourcesSaveInfo.JudgeResFileInDic(path, md5));

    /// <summary>
    /// Returns the path at which a downloaded bundle is installed: in the folder for all kinds of release if <see cref="JudgeIsCommonResources"/>,
    /// otherwise in the folder for <see cref="ClientBuild.ResourceKind"/>.
    /// </summary>
    [Exposed]
    public string GetTargetSourceFolderABPath(string fileName, string md5) =>
        SafePath.Combine(FolderOf(JudgeIsCommonResources(fileName, md5) ? CommonFolder : ClientBuild.ResourceKind), fileName);

    [Exposed] public string GetTargetABPath(string fileName) => $"{Addresses.Bundle(fileName)}?v={Edition.Newest?.Version}";

    /// <summary>Records a downloaded bundle as installed.</summary>
    /// <param name="path">Its path in the server's list.</param>
    [Exposed]
    public void WriteTmpDownLoadFileInfo(string path, ResFilesInfo info) =>
        ((ResourcesSaveInfo)(JudgeIsCommonResources(path, info.md5) ? commonResourcesSaveInfo : otherResourcesSaveInfo)).WriteTmpInfo(path, info);

    [Exposed]
    public void SavaLocalInfoJson()
    {
        otherResourcesSaveInfo.SavaLocalInfoJson();
        commonResourcesSaveInfo.SavaLocalInfoJson();
    }

    /// <summary>
    /// Returns the missing and outdated files of a list, and clears outdated records. Omits sub-packages that are downloaded later, during play.
    /// </summary>
    /// <param name="diff">The list. A digest may be followed by "|" and the number of the file's sub-package.</param>
    [Exposed]
    public Dictionary<string, ResFilesInfo> ClearAndGetDifFile(Dictionary<string, ResFilesInfo> diff)
    {
        int finished = PrefsUtil.GetInt(LastCompleteGroupKey, 0);
        Dictionary<string, ResFilesInfo> missing = [];
        foreach (var (name, info) in diff)
        {
            string[] parts = info.md5.Split('|');
            if (parts.Length > 1 && int.TryParse(parts[1], out int group) && group > finished) continue;
            if (!JudgeResourcesHadAndClearNull(name, parts[0])) missing[name] = new ResFilesInfo(parts[0], info.size);
        }

        GameLog.Log($"TargetResourcesUpdater ClearAndGetDifFile subIndex:{finished} dic.count:{missing.Count}");
        return missing;
    }

    internal void Record(Dictionary<string, ResFilesInfo> files)
    {
        foreach (var (name, info) in files) WriteTmpDownLoadFileInfo(name, info);
        SavaLocalInfoJson();
    }

    /// <summary>Removes packaged bundles from the records of downloads, since a new package may contain newer versions of them.</summary>
    internal void ForgetPackagedBundles()
    {
        otherResourcesSaveInfo.Forget(saResourcesSaveInfo.ContainsFile);
        commonResourcesSaveInfo.Forget(saResourcesSaveInfo.ContainsFile);
    }

    // ---- Installed sub-packages ------------------------------------------------------------------------------

    /// <summary>Sets the current sub-package to the last complete one, to check its files again. Without one, starts with the first.</summary>
    internal void RestoreCurrentSubPackage() => targetABDownloadIndex = Math.Max(1, PrefsUtil.GetInt(LastCompleteGroupKey, targetABDownloadIndex));

    /// <summary>Records that no sub-package (a group of bundles that is downloaded during play) is complete.</summary>
    [Exposed] public void ResetNewVersionState() => PrefsUtil.SetInt(LastCompleteGroupKey, 0);

    private static BundleFolder FolderOf(string area, ResourcesSaveInfo record) => new(FolderOf(area), record.Find, record.SavaLocalInfoJson);

    private static string FolderOf(string area) => $"{Engine.Platform.Folders.Lasting}/{area}/bundles";

    private void ReadCommonList()
    {
        string file = CommonList;
        if (!File.Exists(file) && !PackagedFiles.TryFind("res_files_diff_info.json", out file!)) return;
        commonResInfo = UpdateJson.ReadList(file);
        foreach (var info in commonResInfo.Values) info.md5 = info.md5.Split('|')[0];
    }
}
