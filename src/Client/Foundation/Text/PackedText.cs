/*
 * Packing compresses the UTF-8 bytes of a text, masks them and encodes them; unpacking undoes
 * these steps in reverse order, so both need the same key.
 */
using System.IO.Compression;
using System.Text;

namespace KX.Utility;

/// <summary>Compresses strings, obfuscates them with a key (XOR, no encryption) and encodes them as Base64, and back.</summary>
internal static class PackedText
{
    public static string Pack(string text, string? key)
    {
        using var packed = new MemoryStream();
        using (var packer = new ZLibStream(packed, CompressionLevel.Optimal)) packer.Write(Encoding.UTF8.GetBytes(text));
        // Must come after the packer is disposed, which writes the last compressed data and the
        // checksum.
        byte[] bytes = packed.ToArray();
        Obfuscate(bytes, key);
        return Convert.ToBase64String(bytes);
    }

    public static string Unpack(string packed, string? key)
    {
        byte[] bytes = Convert.FromBase64String(packed);
        Obfuscate(bytes, key);
        using var unpacker = new StreamReader(new ZLibStream(new MemoryStream(bytes), CompressionMode.Decompress), Encoding.UTF8);
        return unpacker.ReadToEnd();
    }

    private static void Obfuscate(Span<byte> bytes, string? key)
    {
        if (string.IsNullOrEmpty(key)) return;
        byte[] mask = Encoding.UTF8.GetBytes(key);
        // The key repeats over the data. XOR with the same mask restores the bytes, so this serves
        // both directions.
        for (int i = 0; i < bytes.Length; i++) bytes[i] ^= mask[i % mask.Length];
    }
}
