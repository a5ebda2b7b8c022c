using System.Collections.Concurrent;

namespace Packer.Packing;

/// <summary>Packs the bundles that aren't up to date, in parallel, and writes the manifest and the list of bundles.</summary>
/// <param name="last">The record of the last run.</param>
/// <param name="next">The record of this run, to be filled.</param>
internal sealed class BundlePacker(PackingContext context, PackedFolder output, PackRecord last, PackRecord next)
{
    private const string ManifestFile = "bundles/bundles";
    private const string ListFile = "res_files.json";

    private readonly ConcurrentDictionary<string, bool> typeChecks = new();

    public void Pack(IReadOnlyDictionary<string, Placement> placements)
    {
        var bundles = placements.Where(static file => file.Value.Destination == Destination.Bundle)
            .ToLookup(static file => file.Value.Target, static file => file.Key);
        Parallel.ForEach(bundles, bundle =>
        {
            string[] files = [.. bundle.Order(StringComparer.Ordinal)];
            var record = last.Bundles.GetValueOrDefault(bundle.Key, BundleRecord.NeverPacked);
            next.Bundles[bundle.Key] = IsUpToDate(bundle.Key, files, record, bundles) ? record : Pack(bundle.Key, files) ?? record.AsFailed();
        });
        foreach (string file in next.Bundles.Values.SelectMany(static bundle => bundle.PlainFiles)) next.Others[file] = [];
        CheckLinks();
        CheckSounds();
        WriteList(WriteManifest());
    }

    /// <summary>Whether a packed bundle is up to date.</summary>
    /// <param name="files">The current source files of the bundle.</param>
    /// <param name="bundles">The source files of all current bundles by name, to notice when a referenced bundle no longer exists.</param>
    private bool IsUpToDate(string name, string[] files, BundleRecord record, ILookup<string, string> bundles) =>
        last.Tools == next.Tools && record.Files.AsSpan().SequenceEqual(files) && record.PlainFiles.Select(output.PathOf).Prepend(output.PathOfBundle(name)).All(output.Has)
        && record.Inputs.All(input => next.Files.TryGetValue(input, out var now) && last.Files.TryGetValue(input, out var then) && now.Digest == then.Digest)
        && (last.Recipes == next.Recipes || record.Recipes.All(recipe => context.Recipes.DigestOf(recipe.Name) == recipe))
        && record.Links.All(link => bundles.Contains(link.Link.Bundle))
        && record.Searches.All(search => BundleDraft.DigestMatches(context.Folder, search.Name) == search)
        && (last.Code.AsSpan().SequenceEqual(next.Code) || record.Types.All(type => typeChecks.GetOrAdd(type.Name, _ => context.Types.StillStores(type))));

    /// <summary>Packs a bundle. Null when its sources have errors; then nothing is written.</summary>
    private BundleRecord? Pack(string name, string[] files)
    {
        var draft = new BundleDraft(context, name);
        foreach (string file in files) draft.Pack(file);
        if (!draft.IsSound) return null;

        using var packed = new MemoryStream();
        BundleWriter.Write(packed, name, draft.Assets);
        var content = packed.GetBuffer().AsMemory(0, (int)packed.Length);
        output.Write(output.PathOfBundle(name), content);
        foreach (var (file, plain) in draft.PlainFiles) output.Write(output.PathOf(file), plain);
        return draft.CreateRecord(files, ListedFile.Of(content.Span));
    }

    private void CheckLinks()
    {
        foreach (var (link, file, place) in next.Bundles.Values.Where(static bundle => !bundle.HasFailed).SelectMany(static bundle => bundle.Links))
        {
            // The content of a bundle with errors is unknown, and its errors are reported already.
            var target = next.Bundles[link.Bundle];
            if (target.HasFailed || target.Assets.Any(asset => asset.Kind == link.Kind && asset.Asset.Equals(link.Asset, StringComparison.OrdinalIgnoreCase))) continue;
            var others = target.Assets.Where(asset => asset.Kind == link.Kind).Select(static asset => asset.Asset);
            context.Errors.Add(file, place, $"{link.Bundle} has no {link.Kind} called {link.Asset}{NearestName.Hint(link.Asset, others)}");
        }
    }

    private void CheckSounds()
    {
        // The banks in a bundle with errors are unknown, and its errors are reported already.
        if (next.Bundles.Values.Any(static bundle => bundle.HasFailed)) return;
        var known = next.Bundles.Values.SelectMany(static bundle => bundle.SoundEvents).ToHashSet(StringComparer.OrdinalIgnoreCase);
        foreach (var (sound, file, clip) in next.Bundles.Values.SelectMany(static bundle => bundle.Sounds))
            if (!known.Contains(sound)) context.Errors.Add(file, clip, $"there is no sound event {sound}{NearestName.Hint(sound, known)}");
    }

    /// <summary>Writes the manifest: all bundles except the built-in one, each with those that it depends on.</summary>
    private ListedFile WriteManifest()
    {
        var needed = next.Bundles.Where(static bundle => bundle.Key != AssetStore.BuiltInName).OrderBy(static bundle => bundle.Key, StringComparer.Ordinal).ToDictionary(
            static bundle => bundle.Key,
            bundle => bundle.Value.Links.Select(static link => link.Link.Bundle).Distinct()
                .Where(other => other != bundle.Key && other != AssetStore.BuiltInName && next.Bundles.ContainsKey(other)).Order(StringComparer.Ordinal).ToArray());
        var manifest = new AssetWriter();
        AssetKinds.Find("manifest")!.EncodeAny(new BundleManifest(needed), manifest);
        using var packed = new MemoryStream();
        BundleWriter.Write(packed, "bundles", [PackedAsset.Create("assetbundlemanifest", "manifest", manifest.Data.Written)]);
        byte[] content = packed.ToArray();
        WriteOther(ManifestFile, content);
        return ListedFile.Of(content);
    }

    /// <summary>
    /// Writes the list of the shipped bundles with their digests, for updates. It
    /// includes the manifest, by which clients learn of new bundles.
    /// </summary>
    private void WriteList(ListedFile manifest)
    {
        var list = new FileList();
        list.Add(Path.GetFileName(ManifestFile), manifest);
        foreach (var (name, record) in next.Bundles)
            if (name != AssetStore.BuiltInName && record.Packed.Size > 0) list.Add(name, record.Packed);
        WriteOther(ListFile, list.ToJson());
    }

    private void WriteOther(string file, byte[] content)
    {
        next.Others[file] = [];
        output.Write(output.PathOf(file), content);
    }
}
