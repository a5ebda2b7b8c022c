using System.Collections;
using KX.Core;
using KX.Utility;
using Startup;
using Velmora.Manager;

namespace KX.Manager;

/// <summary>Knows which bundles were downloaded and which came with the package, and fetches during play what a partial package lacks.</summary>
[Exposed]
public partial class TargetResourcesUpdater
{
    private const string NextGroupKey = "TargetPackcgeMaxIndex";
    private const string CommonFolder = "Common";

    static TargetResourcesUpdater() => Facade.Over += Forget;

    [Exposed] public static TargetResourcesUpdater Instance { get; private set; } = new();

    /// <summary>What was downloaded: for a try-out, for this version, and for all versions; and what came with the package.</summary>
    [Exposed] public TmpResourcesSaveInfo tmpResourcesSaveInfo { get; } = new();

    [Exposed] public OtherResourcesSaveInfo otherResourcesSaveInfo { get; } = new();

    [Exposed] public CommonResourcesSaveInfo commonResourcesSaveInfo { get; } = new();

    [Exposed] public SAResourcesSaveInfo saResourcesSaveInfo { get; } = new();

    /// <summary>The bundles that are the same for all versions.</summary>
    [Exposed] public Dictionary<string, ResFilesInfo> commonResInfo { get; private set; } = [];

    /// <summary>Where somebody tries bundles out.</summary>
    internal IBundleFolder TryOuts => field ??= new BundleFolder(FolderOf("TMP"), tmpResourcesSaveInfo.ContainsFile);

    internal IEnumerable<IBundleFolder> Folders => field ??=
    [
        new BundleFolder(FolderOf(ClientBuild.ResourceKind), otherResourcesSaveInfo.ContainsFile),
        new BundleFolder(FolderOf(CommonFolder), commonResourcesSaveInfo.ContainsFile),
    ];

    private static UpdateAddresses Addresses => LuaUpdater.instance?.updaterHandler.addresses ?? UpdateAddresses.None;

    private static string CommonList => $"{Engine.Platform.Folders.Lasting}/{CommonFolder}/res_files_diff_info.json";

    private bool isInit;

    /// <summary>The next game begins afresh.</summary>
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

    /// <summary>Reads the records of what is installed, once a run.</summary>
    public IEnumerator InitTargetResourcesUpdate()
    {
        if (isInit) yield break;
        isInit = true;
        ReadCommonList();
        foreach (var record in (ResourcesSaveInfo[])[otherResourcesSaveInfo, saResourcesSaveInfo, commonResourcesSaveInfo, tmpResourcesSaveInfo])
            yield return record.InitLocalInfoDic(true);
    }

    // ---- What is there ---------------------------------------------------------------------------------------

    /// <summary>Whether a file is there in this version. Another one that was downloaded is forgotten.</summary>
    [Exposed]
    public bool JudgeResourcesHadAndClearNull(string path, string md5) =>
        otherResourcesSaveInfo.HasOrForgets(path, md5) || commonResourcesSaveInfo.HasOrForgets(path, md5) || saResourcesSaveInfo.JudgeResFileInDic(path, md5);

    [Exposed]
    public bool JudgeIsCommonResources(string path, string md5) =>
        commonResInfo.TryGetValue(path, out var common) && common.md5 == md5
        && (!saResourcesSaveInfo.ContainsFile(path) || saResourcesSaveInfo.JudgeResFileInDic(path, md5));

    /// <summary>Where a file is put when it was downloaded.</summary>
    [Exposed]
    public string GetTargetSourceFolderABPath(string fileName, string md5) =>
        SafePath.Combine(FolderOf(JudgeIsCommonResources(fileName, md5) ? CommonFolder : ClientBuild.ResourceKind), fileName);

    [Exposed] public string GetTargetABPath(string fileName) => $"{Addresses.Bundle(fileName)}?v={Edition.Newest?.Version}";

    /// <summary>Records a file that has come.</summary>
    [Exposed]
    public void WriteTmpDownLoadFileInfo(string path, ResFilesInfo info) =>
        ((ResourcesSaveInfo)(JudgeIsCommonResources(path, info.md5) ? commonResourcesSaveInfo : otherResourcesSaveInfo)).WriteTmpInfo(path, info);

    [Exposed]
    public void SavaLocalInfoJson()
    {
        otherResourcesSaveInfo.SavaLocalInfoJson();
        commonResourcesSaveInfo.SavaLocalInfoJson();
    }

    /// <summary>Gives the files of a list that are missing or differ. Behind a digest may stand the number of a sub-package: what later ones bring is left out.</summary>
    [Exposed]
    public Dictionary<string, ResFilesInfo> ClearAndGetDifFile(Dictionary<string, ResFilesInfo> diff)
    {
        int finished = PrefsUtil.GetInt(NextGroupKey, 0);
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

    /// <summary>A new package may have newer bundles than those that were downloaded for the old one.</summary>
    internal void ForgetWhatThePackageHas()
    {
        otherResourcesSaveInfo.Forget(saResourcesSaveInfo.ContainsFile);
        commonResourcesSaveInfo.Forget(saResourcesSaveInfo.ContainsFile);
    }

    // ---- Which sub-packages are there ------------------------------------------------------------------------

    /// <summary>Goes on with the group at which the last run ended.</summary>
    internal void TakeUpWhereItWas() => targetABDownloadIndex = Math.Max(1, PrefsUtil.GetInt(NextGroupKey, targetABDownloadIndex));

    /// <summary>Forgets which sub-packages the last package had.</summary>
    [Exposed] public void ResetNewVersionState() => PrefsUtil.SetInt(NextGroupKey, 0);

    private static string FolderOf(string area) => $"{Engine.Platform.Folders.Lasting}/{area}/bundles";

    private void ReadCommonList()
    {
        string file = CommonList;
        if (!File.Exists(file) && !PackagedFiles.TryFind("res_files_diff_info.json", out file!)) return;
        commonResInfo = UpdateJson.ReadList(file);
        foreach (var info in commonResInfo.Values) info.md5 = info.md5.Split('|')[0];
    }
}
