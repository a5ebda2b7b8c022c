using System.IO.Compression;

namespace Engine.Assets;

/// <summary>A serialized asset, compressed if that is worthwhile, ready to be written to a bundle.</summary>
/// <param name="TypeName">The class of a data asset; empty for kinds with only one class.</param>
/// <param name="Length">The uncompressed length in bytes.</param>
/// <param name="Checksum">The CRC-32 of the uncompressed data.</param>
internal sealed record PackedAsset(string Name, string Kind, string TypeName, ReadOnlyMemory<byte> Packed, int Length, uint Checksum, AssetLink[] Links)
{
    /// <summary>Creates a packed asset. Its data is compressed only if that saves more than an eighth.</summary>
    public static PackedAsset Create(string name, string kind, ReadOnlyMemory<byte> bytes, AssetLink[]? links = null, string typeName = "")
    {
        using var packed = new MemoryStream();
        using (var packing = new DeflateStream(packed, CompressionLevel.Optimal, leaveOpen: true)) packing.Write(bytes.Span);
        bool smaller = packed.Length < bytes.Length / 8 * 7;
        return new PackedAsset(name, kind, typeName, smaller ? packed.ToArray() : bytes, bytes.Length, ZipFormat.Checksum(bytes.Span), links ?? []);
    }
}
