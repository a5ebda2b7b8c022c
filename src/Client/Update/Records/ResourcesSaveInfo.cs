using System.Collections;
using System.Text.Json;
using KX.Utility;
using Startup;

namespace KX.Manager;

/// <summary>The record of the complete files in one folder. It is stored as a table, and a journal of the files that were added later.</summary>
/// <remarks>Locked, since downloads end on background threads.</remarks>
[Exposed]
public class ResourcesSaveInfo
{
    protected readonly Lock lockWriteObject = new();

    /// <summary>The entries of the installed files, by their paths in the server's lists.</summary>
    protected Dictionary<string, ResFilesInfo> localInfo = [];

    protected string tmpFilePath = "";
    protected string downloadFilePath = "";

    // ---- Reading ---------------------------------------------------------------------------------------------

    /// <summary>Loads the record of installed files. Does nothing here: derived classes implement it.</summary>
    /// <param name="needCover">Whether journal entries override those of the table. Only <see cref="TorrinResourcesSaveInfo"/> uses it.</param>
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

    /// <summary>Returns the entry of a file; null when there is none.</summary>
    internal ResFilesInfo? Find(string key)
    {
        lock (lockWriteObject) return localInfo.GetValueOrDefault(key);
    }

    [Exposed]
    public bool JudgeResFileInDic(string key, string md5)
    {
        lock (lockWriteObject) return localInfo.TryGetValue(key, out var known) && known.md5 == md5;
    }

    /// <summary>
    /// Returns whether the record has a file with this digest. An entry with another digest is removed, since the old file would override the
    /// packaged one.
    /// </summary>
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

    /// <summary>Adds a downloaded file to the record and its journal.</summary>
    /// <param name="path">Its path in the server's list.</param>
    public void WriteTmpInfo(string path, ResFilesInfo info)
    {
        lock (lockWriteObject)
        {
            localInfo[path] = new ResFilesInfo(info.md5, info.size);
            Directory.CreateDirectory(Path.GetDirectoryName(tmpFilePath)!);
            File.AppendAllText(tmpFilePath, $"{JsonSerializer.Serialize(path)}:{UpdateJson.Write(info)},\n");
        }
    }

    /// <summary>Removes a file's entry from the loaded record. On the disk it stays until the record is saved.</summary>
    [Exposed]
    public void RemoveLocalInfo(string key)
    {
        lock (lockWriteObject) localInfo.Remove(key);
    }

    /// <summary>Removes the entries of unwanted files, and saves the record. False when there were none.</summary>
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

    /// <summary>Adds the files in the journal to the table on the disk, and clears the journal.</summary>
    /// <param name="needCover">Whether entries of the journal replace those of the table.</param>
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
        // Files that were deleted from the disk are downloaded again.
        string folder = Path.Combine(Path.GetDirectoryName(downloadFilePath)!, "bundles");
        if (Forget(name => !localInfo[name].IsIn(folder, name))) Edition.RecordLoss();
    }

    /// <summary>Writes the table of installed files, and only then clears the journal: no entry is lost if the program ends in between.</summary>
    private void Save(Dictionary<string, ResFilesInfo> table)
    {
        // The packaged bundles and those for manual tests have no journal, and their tables are not written here.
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
                // The last line is incomplete if the program ended while it was written.
                GameLog.LogError($"MergeDownloadResFile ResourcesSaveInfo tmp falil {exception.Message}");
            }
        }

        return found;
    }
}
