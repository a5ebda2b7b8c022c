using System.IO.Compression;

namespace Packer.Packing;

/// <summary>Turns the sources of the game into the files that it loads, as far as they have changed since the last run.</summary>
internal sealed class ContentPacker
{
    private const string BundleFolder = "bundles";
    private const string ManifestFile = "bundles/bundles";

    private readonly string outputFolder;
    private readonly string recordPath;
    private readonly FileStamp[] code;
    private readonly Lazy<CodeTypes> types;
    private readonly GameFolder folder;
    private readonly PackRecord last;
    private readonly PackRecord next = new();
    private int written;

    /// <param name="sourceFolder">The sources of the game.</param>
    /// <param name="outputFolder">Where the packed files go. Nothing else belongs there.</param>
    /// <param name="codeFolder">Where the game's assemblies were built.</param>
    public ContentPacker(string sourceFolder, string outputFolder, string codeFolder)
    {
        this.outputFolder = Path.GetFullPath(outputFolder);
        recordPath = this.outputFolder + ".record";
        code = [.. CodeTypes.FilesIn(codeFolder).Select(static file => new FileInfo(file)).Select(static file => new FileStamp(file.Length, file.LastWriteTimeUtc.Ticks))];
        types = new Lazy<CodeTypes>(() => new CodeTypes(codeFolder));
        folder = new GameFolder(sourceFolder);
        last = PackRecord.Load(recordPath);
    }

    public Mistakes Mistakes { get; } = new();

    /// <summary>How many files this run has written.</summary>
    public int Written => written;

    /// <summary>Packs what has changed. False when there are mistakes; what has none is packed all the same.</summary>
    public bool Run()
    {
        next.Tools = DigestTools();
        next.Code = code;
        if (NothingHasChanged()) return true;

        foreach (var (path, seen) in folder.Stamps.AsParallel().Select(file => (file.Key, LookAt(file.Key, file.Value)))) next.Files.Add(path, seen);

        var rules = BundleRules.Read(folder, Mistakes);
        var placements = folder.Stamps.Keys.ToDictionary(static path => path, rules.PlaceOf);
        PackBundles(placements, new Workshop(folder, rules, types, Mistakes));
        PackOthers(placements);
        CheckLinks();
        WriteManifest();
        DeleteOldFiles();

        next.IsSound = Mistakes.Count == 0;
        next.Save(recordPath);
        return next.IsSound;
    }

    // ---- What has changed ------------------------------------------------------------------------------------

    private bool NothingHasChanged() =>
        last.IsSound && last.Tools == next.Tools && last.Code.AsSpan().SequenceEqual(code) && last.Files.Count == folder.Stamps.Count
        && folder.Stamps.All(file => last.Files.TryGetValue(file.Key, out var known) && known.Stamp == file.Value)
        && last.Bundles.Keys.Select(PathOfBundle).Concat(last.Others.Keys.Select(PathOf)).All(File.Exists);

    private (FileStamp Stamp, ulong Digest) LookAt(string path, FileStamp stamp) =>
        last.Files.TryGetValue(path, out var known) && known.Stamp == stamp ? known : (stamp, folder.DigestOf(path));

    /// <summary>The packer itself, and the two files that decide about all others.</summary>
    private ulong DigestTools()
    {
        string versions = $"{typeof(ContentPacker).Module.ModuleVersionId} {typeof(EngineObject).Module.ModuleVersionId}";
        foreach (string name in (ReadOnlySpan<string>)[BundleRules.FileName, LayerNames.FileName])
            if (folder.Find(name) is { } file) versions += $" {folder.DigestOf(file)}";
        return NamedDigest.Of("", versions).Digest;
    }

    private bool IsStillRight(string name, string[] files, BundleRecord record) =>
        last.Tools == next.Tools && record.Files.AsSpan().SequenceEqual(files) && File.Exists(PathOfBundle(name))
        && record.Inputs.All(input => next.Files.TryGetValue(input, out var now) && last.Files.TryGetValue(input, out var then) && now.Digest == then.Digest)
        && record.Searches.All(search => BundleDraft.Search(folder, search.Name) == search)
        && (last.Code.AsSpan().SequenceEqual(code) || record.Types.All(IsStillRight));

    private bool IsStillRight(NamedDigest type)
    {
        _ = types.Value;
        return StoredTypeNames.Find(type.Name) is { } found && TypeDigest.Of(found) == type;
    }

    // ---- Bundles ---------------------------------------------------------------------------------------------

    private void PackBundles(Dictionary<string, Placement> placements, Workshop shop)
    {
        var bundles = placements.Where(static file => file.Value.Destination == Destination.Bundle)
            .GroupBy(static file => file.Value.Target, static file => file.Key);
        Parallel.ForEach(bundles, bundle =>
        {
            string[] files = [.. bundle.Order(StringComparer.Ordinal)];
            if (last.Bundles.TryGetValue(bundle.Key, out var record) && IsStillRight(bundle.Key, files, record)) next.Bundles[bundle.Key] = record;
            else PackBundle(bundle.Key, files, shop);
        });
    }

    private void PackBundle(string name, string[] files, Workshop shop)
    {
        var draft = new BundleDraft(shop, name);
        foreach (string file in files) draft.Pack(file);
        if (!draft.IsSound)
        {
            next.Bundles[name] = BundleRecord.Failed;
            return;
        }

        using var packed = new MemoryStream();
        BundleWriter.Write(packed, name, draft.Assets);
        Write(PathOfBundle(name), packed.GetBuffer().AsMemory(0, (int)packed.Length));
        next.Bundles[name] = draft.CreateRecord(files);
    }

    private void CheckLinks()
    {
        foreach (var link in next.Bundles.Values.SelectMany(static bundle => bundle.Links))
        {
            // What a bundle with mistakes would hold is not known, and its mistakes are reported already.
            var target = next.Bundles[link.Link.Bundle];
            if (target == BundleRecord.Failed || target.Assets.Any(asset => asset.Kind == link.Link.Kind && asset.Asset.Equals(link.Link.Asset, StringComparison.OrdinalIgnoreCase))) continue;
            var others = target.Assets.Where(asset => asset.Kind == link.Link.Kind).Select(static asset => asset.Asset);
            Mistakes.Add(link.File, link.Place, $"{link.Link.Bundle} has no {link.Link.Kind} called {link.Link.Asset}{NearestName.Hint(link.Link.Asset, others)}");
        }
    }

    /// <summary>Lists all bundles with those that each of them needs.</summary>
    private void WriteManifest()
    {
        var needed = next.Bundles.Where(static bundle => bundle.Key != AssetStore.BuiltInName).ToDictionary(
            static bundle => bundle.Key,
            static bundle => bundle.Value.Links.Select(static link => link.Link.Bundle).Distinct()
                .Where(other => other != bundle.Key && other != AssetStore.BuiltInName).Order(StringComparer.Ordinal).ToArray());
        var manifest = new AssetWriter();
        AssetKinds.Find("manifest")!.EncodeAny(new BundleManifest(needed), manifest);
        using var packed = new MemoryStream();
        BundleWriter.Write(packed, "bundles", [PackedAsset.Create("assetbundlemanifest", "manifest", manifest.Data.Written)]);
        Write(PathOf(ManifestFile), packed.ToArray());
        next.Others[ManifestFile] = [];
    }

    // ---- Other files -----------------------------------------------------------------------------------------

    private void PackOthers(Dictionary<string, Placement> placements)
    {
        foreach (var (path, placement) in placements)
        {
            if (placement.Destination != Destination.Copy) continue;
            next.Others.Add(path, [path]);
            if (!IsStillRight(path, [path])) Write(PathOf(path), folder.Read(path));
        }

        foreach (var archive in placements.Where(static file => file.Value.Destination == Destination.Archive).GroupBy(static file => file.Value.Target))
        {
            string[] files = [.. archive.Select(static file => file.Key).Order(StringComparer.Ordinal)];
            next.Others.Add(archive.Key, files);
            if (!IsStillRight(archive.Key, files)) WriteArchive(archive.Key, files, placements);
        }
    }

    private bool IsStillRight(string name, string[] files) =>
        last.Tools == next.Tools && last.Others.TryGetValue(name, out string[]? before) && before.AsSpan().SequenceEqual(files) && File.Exists(PathOf(name))
        && files.All(file => last.Files.TryGetValue(file, out var then) && then.Digest == next.Files[file].Digest);

    private void WriteArchive(string name, string[] files, Dictionary<string, Placement> placements)
    {
        using var packed = new MemoryStream();
        using (var zip = new ZipArchive(packed, ZipArchiveMode.Create, leaveOpen: true))
        {
            foreach (string file in files)
            {
                var entry = zip.CreateEntry(placements[file].AssetName, CompressionLevel.Optimal);
                entry.LastWriteTime = new DateTimeOffset(1980, 1, 1, 0, 0, 0, TimeSpan.Zero);
                using var content = entry.Open();
                content.Write(folder.Read(file));
            }
        }

        Write(PathOf(name), packed.ToArray());
    }

    private string PathOf(string name) => Path.Combine(outputFolder, name);

    private string PathOfBundle(string name) => PathOf(name == AssetStore.BuiltInName ? name : $"{BundleFolder}/{name}");

    private void Write(string path, ReadOnlyMemory<byte> content)
    {
        SafeFile.Write(path, stream => stream.WriteAsync(content).AsTask()).GetAwaiter().GetResult();
        Interlocked.Increment(ref written);
    }

    private void DeleteOldFiles()
    {
        var old = last.Bundles.Keys.Except(next.Bundles.Keys).Select(PathOfBundle).Concat(last.Others.Keys.Except(next.Others.Keys).Select(PathOf));
        // What had mistakes was never written, and neither was its folder.
        foreach (string file in old.Where(File.Exists)) File.Delete(file);
    }
}
