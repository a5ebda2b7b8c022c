using System.Collections;
using System.Text.Json;
using KX.Core;
using KX.Utility;

namespace KX.Manager;

/// <summary>The record of downloaded bundles that all kinds of release share.</summary>
[Exposed]
public sealed class CommonResourcesSaveInfo : ResourcesSaveInfo
{
    [Exposed]
    public override IEnumerator InitLocalInfoDic(bool needCover)
    {
        (downloadFilePath, tmpFilePath) = DownloadArea.RecordsOf("Common");
        Load(needCover: true);
        yield return null;
    }
}

/// <summary>The record of the downloaded bundles that are only for this build's <see cref="ClientBuild.ResourceKind"/>.</summary>
[Exposed]
public sealed class OtherResourcesSaveInfo : ResourcesSaveInfo
{
    [Exposed]
    public override IEnumerator InitLocalInfoDic(bool needCover)
    {
        (downloadFilePath, tmpFilePath) = DownloadArea.RecordsOf(ClientBuild.ResourceKind);
        Load(needCover: true);
        yield return null;
    }
}

/// <summary>The record of bundles that the download kit has installed in one of its folders.</summary>
[Exposed]
public sealed class TorrinResourcesSaveInfo : ResourcesSaveInfo
{
    [Exposed]
    public IEnumerator InitTorrinLocalInfoDic(string dirName, bool needCover)
    {
        Read(dirName, needCover);
        yield return null;
    }

    [Exposed]
    public override IEnumerator InitLocalInfoDic(bool needCover)
    {
        Load(needCover);
        yield return null;
    }

    internal void Read(string dirName, bool needCover)
    {
        (downloadFilePath, tmpFilePath) = DownloadArea.RecordsOf(dirName);
        Load(needCover);
    }
}

/// <summary>The record of the bundles that come with the program.</summary>
[Exposed]
public sealed class SAResourcesSaveInfo : ResourcesSaveInfo
{
    [Exposed]
    public override IEnumerator InitLocalInfoDic(bool needCover)
    {
        downloadFilePath = $"{PackagedFiles.Address}/res_files.json";
        Dictionary<string, ResFilesInfo> packaged = [];
        using var loader = new BuildInFileLoader(downloadFilePath);
        yield return Facade.GetManager<AsyncRequestManager>().StartRequest(loader);
        try
        {
            if (loader.state == BuildInFileLoader.RequestState.Success) packaged = UpdateJson.Read<Dictionary<string, ResFilesInfo>>(loader.text);
            else GameLog.LogError($"{downloadFilePath}\n{loader.error}");
        }
        catch (JsonException exception)
        {
            GameLog.LogError($"{downloadFilePath}\n{exception.Message}");
        }

        // Replaced as a whole: it may be read again during play, while other code uses it.
        localInfo = packaged;
    }
}

/// <summary>The bundles in the folder for manual tests. They have no stored record: the folder is searched at every start.</summary>
[Exposed]
public sealed class TmpResourcesSaveInfo : ResourcesSaveInfo
{
    private string tmpResource = "";

    [Exposed]
    public override IEnumerator InitLocalInfoDic(bool needCover)
    {
        tmpResource = $"{Folders.Lasting}/TMP/bundles/";
        localInfo.Clear();
        if (!Directory.Exists(tmpResource)) yield break;

        var unknown = new ResFilesInfo();
        foreach (string file in Directory.EnumerateFiles(tmpResource, "*", SearchOption.AllDirectories))
            localInfo.TryAdd(Path.GetRelativePath(tmpResource, file).Replace('\\', '/'), unknown);
        yield return null;
    }
}

internal static class DownloadArea
{
    /// <summary>Returns the paths of the two files that record the downloads in a subfolder of the data folder.</summary>
    public static (string Table, string Journal) RecordsOf(string area)
    {
        string folder = SafePath.Combine(Folders.Lasting, area);
        return ($"{folder}/downloadResFile.json", $"{folder}/tmpDownloadResFile.json");
    }
}
