using System.Security.Cryptography;

namespace KX.Network;

/// <summary>RSA encryption of data of any length, block by block.</summary>
internal static class RsaBlocks
{
    /// <summary>The bytes of each block that the PKCS #1 padding takes.</summary>
    private const int PaddingSize = 11;

    public static byte[] Encrypt(RSA key, ReadOnlySpan<byte> bytes) =>
        ForEach(bytes, (key.KeySize / 8) - PaddingSize, block => key.Encrypt(block, RSAEncryptionPadding.Pkcs1));

    public static byte[] Decrypt(RSA key, ReadOnlySpan<byte> bytes) =>
        ForEach(bytes, key.KeySize / 8, block => key.Decrypt(block, RSAEncryptionPadding.Pkcs1));

    private static byte[] ForEach(ReadOnlySpan<byte> bytes, int blockSize, Func<ReadOnlySpan<byte>, byte[]> transform)
    {
        using var result = new MemoryStream();
        for (; !bytes.IsEmpty; bytes = bytes[Math.Min(blockSize, bytes.Length)..]) result.Write(transform(bytes[..Math.Min(blockSize, bytes.Length)]));
        return result.ToArray();
    }
}
