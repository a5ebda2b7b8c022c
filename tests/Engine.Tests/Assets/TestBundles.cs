/*
 * Turns test objects into bundle files that the engine can open. The static methods encode an
 * object with the engine's own writers and return a PackedAsset; Write stores such assets in one
 * bundle and returns the path for AssetStore.OpenBundle. Rename can alter an asset in between.
 * Dispose goes through the global AssetStore, so it also closes bundles opened from elsewhere.
 */
using System.IO.Compression;
using System.Text;
using Engine.Assets;
using Engine.Graphics;

namespace Engine.Tests.Assets;

/// <summary>Writes small asset bundles into a temporary folder, and closes and deletes them after the test.</summary>
internal sealed class TestBundles : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("bundles").FullName;

    public string PathOf(string name) => Path.Combine(folder, name);

    public string Write(string name, params PackedAsset[] assets)
    {
        // A slash would need a subfolder, so "level/town" becomes the file level-town, while the
        // bundle itself keeps its name.
        using var file = File.Create(PathOf(name.Replace('/', '-')));
        BundleWriter.Write(file, name, assets);
        return file.Name;
    }

    public static PackedAsset Text(string name, string text) => Pack(name, "text", new TextAsset(Encoding.UTF8.GetBytes(text)));

    public static PackedAsset Template(GameObject root, params AssetLink[] links) => Pack(root.Name, "template", root, links);

    public static PackedAsset Data(string name, DataAsset asset, params AssetLink[] links) => Pack(name, "data", asset, links);

    public static PackedAsset Material(Material material) => Pack(material.Name, "material", material);

    public static PackedAsset Mesh(Mesh mesh) => Pack(mesh.Name, "mesh", mesh);

    public static PackedAsset Scene(string name, params GameObject[] roots)
    {
        var packed = new AssetWriter();
        TreeWriter.Write(roots.Select(StoredObject.Of), packed);
        return PackedAsset.Create(name, "scene", packed.Data.Written);
    }

    public void Dispose()
    {
        // Loops over a copy, so that unloading may change the list, and repeats Unload until the
        // bundle counts as gone. Only then is the folder deleted.
        foreach (var bundle in AssetStore.OpenBundles.ToArray())
            while (bundle) bundle.Unload(withAssets: true);
        TemporaryFolder.Delete(folder);
    }

    private static PackedAsset Pack(string name, string kind, EngineObject asset, params AssetLink[] links)
    {
        var packed = new AssetWriter();
        AssetKinds.Find(kind)!.EncodeAny(asset, packed);
        return PackedAsset.Create(name, kind, packed.Data.Written, links, asset is DataAsset ? StoredTypeNames.Of(asset.GetType()) : "");
    }
}

internal static class PackedAssetExtensions
{
    /// <summary>Replaces the first occurrence of a word in the packed data, as if the code had changed since the asset was packed.</summary>
    /// <param name="other">The new word, of the same length.</param>
    public static PackedAsset Rename(this PackedAsset asset, string word, string other)
    {
        byte[] bytes = asset.Packed.ToArray();
        // Fewer bytes than Length mean compressed data, in which the word could not be found.
        if (bytes.Length < asset.Length)
        {
            using var unpacking = new DeflateStream(new MemoryStream(bytes), CompressionMode.Decompress);
            bytes = new byte[asset.Length];
            unpacking.ReadExactly(bytes);
        }

        // A missing word gives -1, on which CopyTo throws, so no test goes on with unchanged data.
        int at = bytes.AsSpan().IndexOf(Encoding.UTF8.GetBytes(word));
        Encoding.UTF8.GetBytes(other).CopyTo(bytes, at);
        // The data stays unpacked: having as many bytes as Length marks it as uncompressed.
        return asset with { Packed = bytes };
    }
}
