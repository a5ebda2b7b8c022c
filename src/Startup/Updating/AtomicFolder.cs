using System.Runtime.InteropServices;

namespace Startup;

/// <summary>Replaces a folder atomically. If the program is interrupted, the next start finds the complete old or the complete new content.</summary>
public sealed partial class AtomicFolder
{
    private const int AtPath = -100;
    private const uint BothStay = 2;

    private readonly string folder;
    private readonly string ready;
    private readonly string old;

    public AtomicFolder(string folder)
    {
        this.folder = Path.TrimEndingDirectorySeparator(folder);
        Draft = $"{this.folder}.new";
        ready = $"{this.folder}.ready";
        old = $"{this.folder}.old";
    }

    /// <summary>The folder in which the new content is collected until the commit.</summary>
    public string Draft { get; }

    /// <summary>Creates an empty draft, in place of an earlier one that was not committed.</summary>
    public void Begin()
    {
        Folders.Delete(Draft);
        Directory.CreateDirectory(Draft);
    }

    /// <summary>Creates a draft with copies of files.</summary>
    /// <param name="sources">The relative path of each file in the folder, and the path of the file to copy.</param>
    public void Begin(IEnumerable<(string Name, string File)> sources)
    {
        Begin();
        foreach (var (name, file) in sources)
        {
            string target = SafePath.Combine(Draft, name);
            Directory.CreateDirectory(Path.GetDirectoryName(target)!);
            File.Copy(file, target);
        }
    }

    /// <summary>
    /// Creates a draft with all files of the current folder. Replace files there, but never modify them: they may be hard links to the current
    /// ones.
    /// </summary>
    public void BeginWithCurrent()
    {
        Finish();
        Begin();
        if (!Directory.Exists(folder)) return;
        foreach (string file in Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories)) LinkOrCopy(file, Path.Combine(Draft, Path.GetRelativePath(folder, file)));
    }

    /// <summary>Creates a hard link to a file, or a copy where the file system has no links.</summary>
    public static void LinkOrCopy(string file, string target)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(target)!);
        if (Link(file, target) != 0) File.Copy(file, target);
    }

    /// <summary>
    /// Replaces the folder by the draft. The folder is missing for a moment if the file system can't exchange two folders in one step.
    /// </summary>
    public void Commit()
    {
        Finish();
        FlushDisks();
        if (Exchange(AtPath, Draft, AtPath, folder, BothStay) != 0)
        {
            Directory.Move(Draft, ready);
            Finish();
        }

        Folders.Delete(Draft);
    }

    /// <summary>Commits the draft, but keeps the current folder in place until the next call of <see cref="Finish"/>.</summary>
    public void CommitLater()
    {
        Finish();
        // After a power cut, the names must not be there without the content.
        FlushDisks();
        // This rename is the commit: before it the old content is valid, after it the new.
        Directory.Move(Draft, ready);
    }

    /// <summary>Completes a deferred or interrupted commit. Has to be called before the folder is read.</summary>
    public void Finish()
    {
        if (Directory.Exists(ready))
        {
            Folders.Delete(old);
            if (Directory.Exists(folder)) Directory.Move(folder, old);
            Directory.Move(ready, folder);
        }

        Folders.Delete(old);
    }

    /// <summary>Deletes the draft.</summary>
    public void Cancel() => Folders.Delete(Draft);

    /// <summary>Flushes the disk caches. Returns when everything that was written is safe from a power cut.</summary>
    [LibraryImport("libc", EntryPoint = "sync")]
    public static partial void FlushDisks();

    [LibraryImport("libc", EntryPoint = "link", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int Link(string file, string name);

    [LibraryImport("libc", EntryPoint = "renameat2", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int Exchange(int from, string path, int to, string otherPath, uint how);
}
