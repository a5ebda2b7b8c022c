using System.IO.Compression;
using System.Text;
using Engine.Assets;

namespace Engine.Tests.Assets;

/// <summary>Writes small bundles into a folder of their own, and closes and removes them after the test.</summary>
internal sealed class TestBundles : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("bundles").FullName;

    public string PathOf(string name) => Path.Combine(folder, name);

    public string Write(string name, params PackedAsset[] assets)
    {
        using var file = File.Create(PathOf(name.Replace('/', '-')));
        BundleWriter.Write(file, name, assets);
        return file.Name;
    }

    public static PackedAsset Text(string name, string text)
    {
        var data = new DataWriter();
        data.WriteText(text);
        return PackedAsset.Create(name, "text", data.Written);
    }

    public static PackedAsset Template(GameObject root, params AssetLink[] links) => Pack(root.Name, "template", [root], links);

    public static PackedAsset Scene(string name, params GameObject[] roots) => Pack(name, "scene", roots, []);

    public static PackedAsset Data(string name, DataAsset asset, params AssetLink[] links)
    {
        var values = new ValueWriter();
        values.WriteShape(asset.GetType());
        values.WriteValues(asset.GetType(), TypeModel.Of(asset.GetType()).Members.Select(member => KeyValuePair.Create(member, member.GetValue(asset))));
        return PackedAsset.Create(name, "data", values.Finish().Written, links, StoredTypeNames.Of(asset.GetType()));
    }

    public void Dispose()
    {
        foreach (var bundle in AssetStore.OpenBundles.ToArray())
            while (bundle) bundle.Unload(withAssets: true);
        Directory.Delete(folder, recursive: true);
    }

    private static PackedAsset Pack(string name, string kind, GameObject[] roots, AssetLink[] links)
    {
        var values = new ValueWriter();
        TreeWriter.Write(roots.Select(StoredObject.Of), values);
        return PackedAsset.Create(name, kind, values.Finish().Written, links);
    }
}

internal static class PackedAssetExtensions
{
    /// <summary>Exchanges a word for one of the same length, as if the code had changed since the asset was packed.</summary>
    public static PackedAsset Rename(this PackedAsset asset, string word, string other)
    {
        byte[] bytes = asset.Packed.ToArray();
        if (bytes.Length < asset.Length)
        {
            using var unpacking = new DeflateStream(new MemoryStream(bytes), CompressionMode.Decompress);
            bytes = new byte[asset.Length];
            unpacking.ReadExactly(bytes);
        }

        int at = bytes.AsSpan().IndexOf(Encoding.UTF8.GetBytes(word));
        Encoding.UTF8.GetBytes(other).CopyTo(bytes, at);
        return asset with { Packed = bytes };
    }
}
