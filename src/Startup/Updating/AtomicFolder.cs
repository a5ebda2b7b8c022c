using System.Runtime.InteropServices;

namespace Startup;

/// <summary>Replaces a whole folder at once: whenever the program ends, the next start finds the old content or the new.</summary>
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

    /// <summary>Where the new content is collected. Nobody reads it there.</summary>
    public string Draft { get; }

    /// <summary>Gives an empty draft.</summary>
    public void Begin()
    {
        Folders.Delete(Draft);
        Directory.CreateDirectory(Draft);
    }

    /// <summary>Gives a draft with copies of files, by the names that they get in the folder.</summary>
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

    /// <summary>Gives a draft with all that the folder has now. Files in it may be replaced, but never written into: where the disk can, the folder shares them.</summary>
    public void BeginWithSame()
    {
        Finish();
        Begin();
        if (!Directory.Exists(folder)) return;
        foreach (string file in Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories)) Share(file, Path.Combine(Draft, Path.GetRelativePath(folder, file)));
    }

    /// <summary>Gives a file one more name, or a copy where the disk has no links.</summary>
    public static void Share(string file, string target)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(target)!);
        if (Link(file, target) != 0) File.Copy(file, target);
    }

    /// <summary>Puts the draft in the place of the folder. Who reads there meanwhile finds one or the other, where the disk can exchange two folders.</summary>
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

    /// <summary>Decides that the draft is the content from now on, but leaves the folder as it is until somebody calls <see cref="Finish"/>.</summary>
    public void CommitLater()
    {
        Finish();
        // After a power cut, the names must not be there without the content.
        FlushDisks();
        // This one step decides: before it the old content counts, after it the new.
        Directory.Move(Draft, ready);
    }

    /// <summary>Ends an exchange that the last run began. To be called before the folder is read.</summary>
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

    /// <summary>Lets go of a draft.</summary>
    public void Cancel() => Folders.Delete(Draft);

    /// <summary>Returns when all that was written is safe from a power cut.</summary>
    [LibraryImport("libc", EntryPoint = "sync")]
    public static partial void FlushDisks();

    [LibraryImport("libc", EntryPoint = "link", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int Link(string file, string name);

    [LibraryImport("libc", EntryPoint = "renameat2", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int Exchange(int from, string path, int to, string otherPath, uint how);
}
