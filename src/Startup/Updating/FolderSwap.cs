using System.Runtime.InteropServices;

namespace Startup;

/// <summary>Replaces a whole folder at once: whenever the program ends, the next start finds the old content or the new.</summary>
public sealed partial class FolderSwap
{
    private readonly string folder;
    private readonly string ready;
    private readonly string old;

    public FolderSwap(string folder)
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
        Delete(Draft);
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

    /// <summary>Puts the draft in the place of the folder.</summary>
    public void Commit()
    {
        CommitLater();
        Finish();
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
            Delete(old);
            if (Directory.Exists(folder)) Directory.Move(folder, old);
            Directory.Move(ready, folder);
        }

        Delete(old);
    }

    private static void Delete(string path)
    {
        if (Directory.Exists(path)) Directory.Delete(path, recursive: true);
    }

    /// <summary>Returns when all that was written is safe from a power cut.</summary>
    [LibraryImport("libc", EntryPoint = "sync")]
    public static partial void FlushDisks();
}
