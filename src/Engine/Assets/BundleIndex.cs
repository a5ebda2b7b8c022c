namespace Engine.Assets;

/// <summary>The index of a bundle, stored in its first entry.</summary>
/// <param name="Name">The name under which other bundles refer to this one.</param>
internal sealed record BundleIndex(string Name, BundleItem[] Items)
{
    /// <summary>The format version. Increase it when older readers can't read newer bundles.</summary>
    private const byte Version = 1;

    public static BundleIndex Read(DataReader data)
    {
        if (data.ReadByte() is var version && version != Version)
            throw new InvalidDataException($"It has format version {version}, but version {Version} is required.");

        string name = data.ReadText();
        var items = new BundleItem[data.ReadLength()];
        for (int i = 0; i < items.Length; i++)
        {
            items[i] = new BundleItem(data.ReadText(), data.ReadText(), data.ReadText(),
                data.Read<uint>(), data.ReadCount(), data.ReadCount(), new AssetLink[data.ReadLength()]);
            foreach (ref var link in items[i].Links.AsSpan()) link = new AssetLink(data.ReadText(), data.ReadText(), data.ReadText());
        }

        return new BundleIndex(name, items);
    }

    public void Write(DataWriter data)
    {
        data.Write(Version);
        data.WriteText(Name);
        data.WriteCount(Items.Length);
        foreach (var item in Items)
        {
            data.WriteText(item.Name);
            data.WriteText(item.Kind);
            data.WriteText(item.TypeName);
            data.Write(item.Offset);
            data.WriteCount(item.PackedLength);
            data.WriteCount(item.Length);
            data.WriteCount(item.Links.Length);
            foreach (var (bundle, asset, kind) in item.Links)
            {
                data.WriteText(bundle);
                data.WriteText(asset);
                data.WriteText(kind);
            }
        }
    }
}

/// <summary>The index entry of an asset. The offset of its data counts from the end of the index.</summary>
/// <param name="TypeName">The class of a data asset; empty for kinds with only one class.</param>
/// <param name="PackedLength">The compressed length; equal to the length if the data is stored uncompressed.</param>
internal readonly record struct BundleItem(
    string Name, string Kind, string TypeName, uint Offset, int PackedLength, int Length, AssetLink[] Links);

/// <summary>A reference from one asset to another. An empty bundle name stands for the bundle that contains the reference.</summary>
internal readonly record struct AssetLink(string Bundle, string Asset, string Kind);
