using Startup;

namespace KX.Manager;

/// <summary>The temporary folder of a patch. Its files are downloaded to it, and moved to the installed bundles when all are complete.</summary>
/// <remarks>Before they are moved, a marker file is written. If the next start finds it, the move is completed.</remarks>
internal sealed class PatchFolder(string root, ResPatchInfo info)
{
    private const string Mark = ".complete";

    private readonly string folder = SafePath.Combine(root, info.buildVer ?? "");

    public ResPatchInfo Info => info;

    /// <summary>The files that the patch changes, by path. It deletes those without a digest, and adds or replaces the others.</summary>
    public Dictionary<string, ResFilesInfo> Files { get; set; } = [];

    /// <summary>The files that the patch adds or replaces, whether or not they are downloaded already.</summary>
    public IEnumerable<KeyValuePair<string, ResFilesInfo>> Wanted => Files.Where(static file => file.Value.md5.Length > 0);

    private string MarkFile => Path.Combine(folder, Mark);

    /// <summary>Returns the patches whose installation was interrupted.</summary>
    /// <param name="root">The folder with the temporary folders of all patches.</param>
    public static IEnumerable<PatchFolder> FindUninstalled(string root)
    {
        if (!Directory.Exists(root)) yield break;
        foreach (string mark in Directory.GetFiles(root, Mark, SearchOption.AllDirectories))
        {
            var note = UpdateJson.Read<Journal>(File.ReadAllText(mark));
            yield return new PatchFolder(root, note.info) { Files = note.files };
        }
    }

    public string PathOf(string name) => SafePath.Combine(folder, name);

    /// <summary>Returns how many bytes are still to be downloaded. A partly received file counts in full.</summary>
    public long CountMissingBytes() => Wanted.Sum(file => new FileInfo(PathOf(file.Key)) is { Exists: true } there && there.Length == file.Value.size ? 0L : file.Value.size);

    /// <summary>Writes the marker file, which says that all files are downloaded.</summary>
    public void MarkComplete()
    {
        Directory.CreateDirectory(folder);
        AtomicFolder.FlushDisks();
        UpdateJson.Save(MarkFile, new Journal { info = info, files = Files });
    }

    /// <summary>
    /// Moves the downloaded files to the installed bundles, and deletes bundles that the patch removes. Can be repeated after an
    /// interruption.
    /// </summary>
    /// <param name="targetOf">Returns the path at which a file is installed.</param>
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

    /// <summary>Deletes the temporary folder of an installed patch.</summary>
    public void Delete()
    {
        // First, so that the next start doesn't install the patch again if this is interrupted.
        File.Delete(MarkFile);
        Folders.Delete(folder);
    }

    private sealed class Journal
    {
        public ResPatchInfo info = new();
        public Dictionary<string, ResFilesInfo> files = [];
    }
}
