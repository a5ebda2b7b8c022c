using System.Text;

namespace Packer.Packing;

/// <summary>The output folder of the packed files, locked for one packer at a time. Thread-safe.</summary>
/// <remarks>A journal next to it lists the files that the current run writes. After an interruption, the next run packs these again.</remarks>
internal sealed class PackedFolder : IDisposable
{
    private const string Bundles = "bundles";

    private readonly string root;
    private readonly FileStream journal;
    private int written;

    /// <summary>Locks the folder. Waits while another packer uses it.</summary>
    public PackedFolder(string root)
    {
        this.root = root;
        journal = OpenJournal();
        using var reader = new StreamReader(journal, leaveOpen: true);
        Unfinished = reader.ReadToEnd().Split('\n', StringSplitOptions.RemoveEmptyEntries).Select(PathOf).ToHashSet();
        foreach (string file in Unfinished.Where(file => Directory.Exists(Path.GetDirectoryName(file))))
            foreach (string draft in Directory.GetFiles(Path.GetDirectoryName(file)!, Path.GetFileName(file) + ".*.new")) File.Delete(draft);
    }

    /// <summary>The paths of the files that an interrupted run was writing. They may not match the record of the last run.</summary>
    public IReadOnlySet<string> Unfinished { get; }

    /// <summary>The file with the record of the last packing run. Next to the output folder, since the files in the folder are shipped.</summary>
    public string RecordPath => root + ".record";

    /// <summary>The file with the errors of the last run. Exists only if there were any, so that a faulty folder isn't published.</summary>
    private string ErrorsPath => root + ".mistakes";

    /// <summary>The number of files that were written.</summary>
    public int Written => written;

    public string PathOf(string file) => Path.Combine(root, file);

    public string PathOfBundle(string name) => PathOf(name == AssetStore.BuiltInName ? name : $"{Bundles}/{name}");

    /// <summary>Whether a packed file exists and is complete. False for the files of an interrupted run.</summary>
    /// <param name="path">From <see cref="PathOf"/> or <see cref="PathOfBundle"/>.</param>
    public bool Has(string path) => File.Exists(path) && !Unfinished.Contains(path);

    public void WriteErrors(IEnumerable<string> errors)
    {
        string[] lines = [.. errors];
        if (lines.Length > 0) File.WriteAllLines(ErrorsPath, lines);
        else File.Delete(ErrorsPath);
    }

    /// <summary>Writes a file atomically.</summary>
    /// <param name="path">From <see cref="PathOf"/> or <see cref="PathOfBundle"/>.</param>
    public void Write(string path, ReadOnlyMemory<byte> content)
    {
        lock (journal) journal.Write(Encoding.UTF8.GetBytes(Path.GetRelativePath(root, path) + '\n'));
        SafeFile.Write(path, stream => stream.WriteAsync(content).AsTask()).GetAwaiter().GetResult();
        Interlocked.Increment(ref written);
    }

    /// <summary>Clears the journal. Call it after the record of the run is saved.</summary>
    public void EndRun() => journal.SetLength(0);

    public void Dispose() => journal.Dispose();

    private FileStream OpenJournal()
    {
        Directory.CreateDirectory(Path.GetDirectoryName(root)!);
        while (true)
        {
            try
            {
                return new FileStream(root + ".journal", FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None, bufferSize: 0);
            }
            catch (IOException exception) when (FileProblem.IsBusy(exception))
            {
                Thread.Sleep(50);
            }
        }
    }
}
