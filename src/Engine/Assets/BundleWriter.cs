/*
 * Writes a bundle as a zip stream: the index entry first, then the assets in list order, then the
 * zip directory. The index must be complete before anything is written, so the first loop only
 * computes offsets and the second one writes.
 */
namespace Engine.Assets;

/// <summary>Writes bundle files.</summary>
internal static class BundleWriter
{
    private const string IndexName = "index";

    /// <param name="name">The name under which other bundles refer to this one.</param>
    public static void Write(Stream to, string name, IReadOnlyList<PackedAsset> assets)
    {
        var entries = new List<ZipEntry>();
        var items = new BundleItem[assets.Count];
        uint offset = 0;
        for (int i = 0; i < items.Length; i++)
        {
            var asset = assets[i];
            var entry = new ZipEntry($"{asset.Name}.{asset.Kind}", asset.Packed, asset.Length, asset.Checksum);
            entries.Add(entry);
            // Skips the entry's own header, so the offset points at the packed data. With headers
            // of 40 bytes and 100 packed bytes each, the offsets are 40 and 180.
            offset += (uint)ZipFormat.HeaderLengthOf(entry.Name);
            items[i] = new BundleItem(asset.Name, asset.Kind, asset.TypeName, offset, asset.Packed.Length, asset.Length, asset.Links);
            offset += (uint)asset.Packed.Length;
        }

        var index = new DataWriter();
        new BundleIndex(name, items).Write(index);
        entries.Insert(0, new ZipEntry(IndexName, index.Written, index.Length, ZipFormat.Checksum(index.Written.Span)));
        for (int i = 0; i < entries.Count; i++)
        {
            // The directory needs each entry's start, so it is noted before writing moves the
            // position.
            entries[i] = entries[i] with { Start = to.Position };
            ZipFormat.WriteEntry(to, entries[i]);
        }

        ZipFormat.WriteDirectory(to, entries);
    }
}
