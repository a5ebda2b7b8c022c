using System.Collections;
using System.Text.Json;
using KX.Utility;
using Startup;

namespace KX.Manager;

/// <summary>The files of one area that are known to be whole: a table, and a journal of what came since the table was written.</summary>
/// <remarks>Downloads end on threads of their own, so every access takes the lock.</remarks>
[Exposed]
public class ResourcesSaveInfo
{
    protected readonly Lock lockWriteObject = new();

    /// <summary>By their paths in the lists.</summary>
    protected Dictionary<string, ResFilesInfo> localInfo = [];

    protected string tmpFilePath = "";
    protected string downloadFilePath = "";

    // ---- Reading ---------------------------------------------------------------------------------------------

    /// <summary>Reads what is recorded. Where the journal tells otherwise than the table, it wins if it may cover the table.</summary>
    [Exposed]
    public virtual IEnumerator InitLocalInfoDic(bool needCover)
    {
        yield return null;
    }

    [Exposed]
    public bool ContainsFile(string key)
    {
        lock (lockWriteObject) return localInfo.ContainsKey(key);
    }

    [Exposed]
    public bool JudgeResFileInDic(string key, string md5)
    {
        lock (lockWriteObject) return localInfo.TryGetValue(key, out var known) && known.md5 == md5;
    }

    /// <summary>Whether a file is there in this version. Another one is forgotten, since it would hide the one of the package.</summary>
    internal bool HasOrForgets(string key, string md5)
    {
        lock (lockWriteObject)
        {
            if (localInfo.TryGetValue(key, out var known) && known.md5 == md5) return true;
            localInfo.Remove(key);
            return false;
        }
    }

    // ---- Writing ---------------------------------------------------------------------------------------------

    /// <summary>Records a file that has just come.</summary>
    public void WriteTmpInfo(string path, ResFilesInfo info)
    {
        lock (lockWriteObject)
        {
            localInfo[path] = new ResFilesInfo(info.md5, info.size);
            Directory.CreateDirectory(Path.GetDirectoryName(tmpFilePath)!);
            File.AppendAllText(tmpFilePath, $"{JsonSerializer.Serialize(path)}:{UpdateJson.Write(info)},\n");
        }
    }

    /// <summary>Forgets a file until the records are read again.</summary>
    [Exposed]
    public void RemoveLocalInfo(string key)
    {
        lock (lockWriteObject) localInfo.Remove(key);
    }

    /// <summary>Forgets files for good. False when there were none of the kind.</summary>
    internal bool Forget(Predicate<string> isUnwanted)
    {
        lock (lockWriteObject)
        {
            string[] unwanted = [.. localInfo.Keys.Where(name => isUnwanted(name))];
            foreach (string name in unwanted) localInfo.Remove(name);
            if (unwanted.Length > 0) Save(localInfo);
            return unwanted.Length > 0;
        }
    }

    [Exposed]
    public void SavaLocalInfoJson()
    {
        lock (lockWriteObject) Save(localInfo);
    }

    /// <summary>Takes the journal of a run that ended too early into the table.</summary>
    [Exposed]
    public void MergeDownloadResFile(bool needCover)
    {
        lock (lockWriteObject)
        {
            if (!File.Exists(tmpFilePath) || new FileInfo(tmpFilePath).Length == 0) return;
            var late = ReadJournal();
            var table = UpdateJson.ReadList(downloadFilePath);
            foreach (var (path, info) in late)
                if (needCover || !table.ContainsKey(path)) table[path] = info;
            Save(table);
        }
    }

    protected void Load(bool needCover)
    {
        MergeDownloadResFile(needCover);
        lock (lockWriteObject) localInfo = UpdateJson.ReadList(downloadFilePath);
        // What somebody has cleared away comes again.
        string folder = Path.Combine(Path.GetDirectoryName(downloadFilePath)!, "bundles");
        if (Forget(name => !localInfo[name].IsIn(folder, name))) Edition.NoteLoss();
    }

    /// <summary>The journal goes last: with the table written, it only says the same once more.</summary>
    private void Save(Dictionary<string, ResFilesInfo> table)
    {
        // The package and the try-outs have no journal, and no table of ours.
        if (tmpFilePath.Length == 0) return;
        UpdateJson.Save(downloadFilePath, table);
        File.WriteAllText(tmpFilePath, "");
    }

    private Dictionary<string, ResFilesInfo> ReadJournal()
    {
        Dictionary<string, ResFilesInfo> found = [];
        foreach (string line in File.ReadLines(tmpFilePath).Where(static line => line.Length > 0))
        {
            try
            {
                foreach (var (path, info) in UpdateJson.Read<Dictionary<string, ResFilesInfo>>($"{{{line.TrimEnd(',')}}}")) found[path] = info;
            }
            catch (JsonException exception)
            {
                // The line that was being written when the program ended.
                GameLog.LogError($"MergeDownloadResFile ResourcesSaveInfo tmp falil {exception.Message}");
            }
        }

        return found;
    }
}
