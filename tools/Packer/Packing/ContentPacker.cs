using System.Security.Cryptography;

namespace Packer.Packing;

/// <summary>Packs the game's source files into the files that the game loads. Incremental: only what has changed since the last run.</summary>
internal sealed class ContentPacker : IDisposable
{
    private readonly GameFolder folder;
    private readonly PackedFolder output;
    private readonly Lazy<CodeTypes> types;
    private readonly string recipes;
    private readonly ScriptCheck scripts;
    private readonly PackRecord last;
    private readonly PackRecord next = new();

    /// <summary>Prepares to pack a game's source files, and loads the record of the last run.</summary>
    /// <param name="sourceFolder">The game's source files.</param>
    /// <param name="outputFolder">The folder for the packed files. It is shipped as a whole, so it must not contain anything else.</param>
    /// <param name="codeFolder">The folder of the game's built assemblies.</param>
    /// <param name="recipes">The assembly with the game's recipes. May be missing.</param>
    public ContentPacker(string sourceFolder, string outputFolder, string codeFolder, string recipes)
    {
        this.recipes = recipes;
        // Waits while another packer uses the output folder, so the source files are searched after that.
        output = new PackedFolder(Path.TrimEndingDirectorySeparator(Path.GetFullPath(outputFolder)));
        folder = new GameFolder(sourceFolder);
        types = new Lazy<CodeTypes>(() => new CodeTypes(codeFolder));
        scripts = new ScriptCheck(folder, codeFolder, Errors);
        last = PackRecord.Load(output.RecordPath);
        next.Tools = DigestTools();
        next.Recipes = File.Exists(recipes) ? NamedDigest.Of("", Convert.ToHexString(SHA256.HashData(File.ReadAllBytes(recipes)))).Digest : 0;
        next.Code = [.. CodeTypes.FilesIn(codeFolder).Select(static file => new FileInfo(file)).Select(static file => new FileStamp(file.Length, file.LastWriteTimeUtc.Ticks))];
    }

    public ContentErrors Errors { get; } = new();

    /// <summary>The number of files that this run has written.</summary>
    public int Written => output.Written;

    /// <summary>
    /// Packs what has changed, and deletes packed files that no longer have a source. False when there are errors. The last packed files of sources
    /// with errors are kept.
    /// </summary>
    public bool Run()
    {
        if (NothingHasChanged())
        {
            output.WriteErrors([]);
            return true;
        }

        // Replaced at the end. Prevents the publication of a folder that is only partly packed.
        output.WriteErrors(["The last run of the packer was interrupted. Pack the game again."]);
        foreach (var (path, seen) in folder.Stamps.AsParallel().Select(file => (file.Key, LookAt(file.Key, file.Value)))) next.Files.Add(path, seen);
        var rules = BundleRules.Read(folder, Errors);
        // Keeps all packed files: with an error in the rules, it is unknown which of them belong to which sources.
        if (Errors.Count > 0) return Finish(last);

        var placements = folder.Stamps.Keys.ToDictionary(static path => path, rules.PlaceOf);
        new BundlePacker(new PackingContext(folder, rules, types, recipes, Errors), output, last, next).Pack(placements);
        int known = Errors.Count;
        scripts.Run(placements.Where(static file => file.Value.Destination == Destination.Archive).Select(static file => file.Key));
        new PlainFilePacker(folder, output, last, next, Errors).Pack(placements, areScriptsSound: Errors.Count == known);
        DeleteOldFiles();
        bool isSound = Finish(next);
        output.EndRun();
        return isSound;
    }

    public void Dispose() => output.Dispose();

    /// <summary>Saves the errors and the record of this run. False when there are errors.</summary>
    private bool Finish(PackRecord record)
    {
        // Marks source files that have changed during the run, so that the next run packs them again.
        foreach (string path in folder.Stamps.Keys.Where(folder.HasChanged)) record.Files[path] = default;
        record.IsSound = Errors.Count == 0;
        output.WriteErrors(Errors.Sorted());
        record.Save(output.RecordPath);
        return record.IsSound;
    }

    private bool NothingHasChanged() =>
        last.IsSound && last.Tools == next.Tools && last.Recipes == next.Recipes && last.Code.AsSpan().SequenceEqual(next.Code) && last.Files.Count == folder.Stamps.Count
        && folder.Stamps.All(file => last.Files.TryGetValue(file.Key, out var known) && known.Stamp == file.Value)
        && output.Unfinished.Count == 0 && FilesOf(last).All(File.Exists);

    private (FileStamp Stamp, ulong Digest) LookAt(string path, FileStamp stamp) =>
        last.Files.TryGetValue(path, out var known) && known.Stamp == stamp ? known : (stamp, folder.DigestOf(path));

    /// <summary>Returns a digest of the packer, the engine, the library for recipes, and the two settings files that affect all bundles.</summary>
    private ulong DigestTools()
    {
        string versions = $"{typeof(ContentPacker).Module.ModuleVersionId} {typeof(Recipe).Module.ModuleVersionId} {typeof(EngineObject).Module.ModuleVersionId}";
        foreach (string name in (ReadOnlySpan<string>)[BundleRules.FileName, LayerNames.FileName])
            if (folder.Find(name) is { } file) versions += $" {folder.DigestOf(file)}";
        return NamedDigest.Of("", versions).Digest;
    }

    private void DeleteOldFiles()
    {
        var current = FilesOf(next).ToHashSet();

        // A file whose sources have always had errors was never written, and perhaps not even its folder.
        foreach (string file in FilesOf(last).Concat(output.Unfinished).Where(file => !current.Contains(file) && File.Exists(file))) File.Delete(file);
    }

    private IEnumerable<string> FilesOf(PackRecord record) => record.Bundles.Keys.Select(output.PathOfBundle).Concat(record.Others.Keys.Select(output.PathOf));
}
