namespace Startup;

/// <summary>Downloads and installs the code of an edition. Files that are already on the disk are not downloaded again.</summary>
public sealed class CodeDownload
{
    private readonly Edition edition;
    private readonly SignedList list;
    private readonly List<(string Name, string File)> sources = [];

    private CodeDownload(Edition edition, SignedList list)
    {
        (this.edition, this.list) = (edition, list);
        foreach (var (name, file) in list.Files)
        {
            string fresh = SafePath.Combine(Drafts, name);
            string? known = Array.Find([SafePath.Combine(GameCode.Downloaded, name), SafePath.Combine(GameCode.Packaged, name)], one => Digest.Matches(one, file.Digest));
            sources.Add((name, known ?? fresh));
            if (known is null) Batch.Add(new WantedFile(name, $"{edition.Addresses.CodeFile(name)}?v={list.Version}", fresh, file.Digest, file.Size));
        }
    }

    public DownloadBatch Batch { get; } = new(maxConcurrent: 8) { Timeout = 5, MaxFailures = 4 };

    private static string Drafts => Path.Combine(Folders.Lasting, "patch/code");

    /// <summary>
    /// Prepares the download of an edition's code. Null when the code was built for another version of the program; the edition is excluded then.
    /// </summary>
    /// <param name="timeout">Seconds without progress after which the request fails.</param>
    public static async Task<CodeDownload?> Prepare(Edition edition, double timeout)
    {
        var list = await edition.Fetch(edition.Addresses.Code, timeout) ?? throw new IOException($"Edition {edition.Version} has no code.");
        if (GameCode.FitsProgram(list)) return new CodeDownload(edition, list);
        Log.Warning($"Edition {edition.Version} of the game needs a newer program than this one.");
        edition.Exclude();
        return null;
    }

    /// <summary>Installs the downloaded code. The game uses it when its code is loaded the next time.</summary>
    public void Install()
    {
        var folder = new AtomicFolder(GameCode.Downloaded);
        folder.Begin(sources);
        list.Save(Path.Combine(folder.Draft, GameCode.List));
        // Scripts and resources of the edition are still missing.
        edition.RecordInstalled(isWhole: false);
        folder.CommitLater();
        Folders.Delete(Drafts);
        Log.Info($"Version {list.Version} of the game's code is installed.");
    }
}
