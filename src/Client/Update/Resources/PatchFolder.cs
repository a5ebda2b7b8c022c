using Startup;

namespace KX.Manager;

/// <summary>A patch on its way. Its files are collected in a folder of its own, and moved to where bundles lie when all are there.</summary>
/// <remarks>From that moment on a mark says so, and what still lies in the folder is what remains to be done: the next start can finish it.</remarks>
internal sealed class PatchFolder(string root, ResPatchInfo info)
{
    private const string Mark = ".complete";

    private readonly string folder = SafePath.Combine(root, info.buildVer ?? "");

    public ResPatchInfo Info => info;

    /// <summary>What the patch changes. A file without a digest is to go.</summary>
    public Dictionary<string, ResFilesInfo> Files { get; set; } = [];

    /// <summary>The files that have to come.</summary>
    public IEnumerable<KeyValuePair<string, ResFilesInfo>> Wanted => Files.Where(static file => file.Value.md5.Length > 0);

    private string MarkFile => Path.Combine(folder, Mark);

    /// <summary>The patches that the last run did not bring to their end.</summary>
    public static IEnumerable<PatchFolder> FindComplete(string root)
    {
        if (!Directory.Exists(root)) yield break;
        foreach (string mark in Directory.GetFiles(root, Mark, SearchOption.AllDirectories))
        {
            var note = UpdateJson.Read<Journal>(File.ReadAllText(mark));
            yield return new PatchFolder(root, note.info) { Files = note.files };
        }
    }

    public string PathOf(string name) => SafePath.Combine(folder, name);

    /// <summary>Bytes that are still to come.</summary>
    public long CountMissing() => Wanted.Sum(file => new FileInfo(PathOf(file.Key)) is { Exists: true } there && there.Length == file.Value.size ? 0L : file.Value.size);

    /// <summary>Says that all files are there.</summary>
    public void Complete()
    {
        Directory.CreateDirectory(folder);
        AtomicFolder.FlushDisks();
        UpdateJson.Save(MarkFile, new Journal { info = info, files = Files });
    }

    /// <param name="targetOf">Where a file belongs.</param>
    public void MoveIntoPlace(Func<string, ResFilesInfo, string> targetOf)
    {
        foreach (var (name, file) in Files)
        {
            string source = PathOf(name), target = targetOf(name, file);
            Directory.CreateDirectory(Path.GetDirectoryName(target)!);
            if (file.md5.Length == 0) File.Delete(target);
            else if (File.Exists(source)) File.Move(source, target, overwrite: true);
        }
    }

    /// <summary>Nothing is left to be done.</summary>
    public void Delete()
    {
        File.Delete(MarkFile);
        Folders.Delete(folder);
    }

    private sealed class Journal
    {
        public ResPatchInfo info = new();
        public Dictionary<string, ResFilesInfo> files = [];
    }
}
