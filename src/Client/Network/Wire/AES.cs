using System.Security.Cryptography;
using System.Text;

namespace KX.Network;

/// <summary>The cipher that a session key opens, in the form that the servers of this game speak. One thread may encrypt while another decrypts.</summary>
/// <remarks>It pads by itself, because the padding of the platform allocates for every message.</remarks>
internal sealed class AES
{
    /// <summary>Of the key and of each block, in bytes.</summary>
    public const int BlockSize = 16;

    private readonly ICryptoTransform encryptor;
    private readonly ICryptoTransform decryptor;

    /// <param name="key">See <see cref="IsKey"/>.</param>
    public AES(string key)
    {
        using var cipher = Aes.Create();
        (cipher.Mode, cipher.Padding, cipher.Key) = (CipherMode.ECB, PaddingMode.None, Encoding.UTF8.GetBytes(key));
        encryptor = cipher.CreateEncryptor();
        decryptor = cipher.CreateDecryptor();
    }

    /// <summary>A key is a text that makes sixteen bytes in UTF-8.</summary>
    public static bool IsKey(string text) => Encoding.UTF8.GetByteCount(text) == BlockSize;

    /// <summary>Encrypts in place, and gives the new size: up to one block more, for which there must be room.</summary>
    public int Encrypt(byte[] data, int offset, int count)
    {
        int padding = BlockSize - (count % BlockSize);
        data.AsSpan(offset + count, padding).Fill((byte)padding);
        return encryptor.TransformBlock(data, offset, count + padding, data, offset);
    }

    /// <summary>Decrypts in place, and gives the new size; -1 for what was not encrypted with this key.</summary>
    public int Decrypt(byte[] data, int offset, int count)
    {
        if (count == 0 || count % BlockSize != 0) return -1;
        decryptor.TransformBlock(data, offset, count, data, offset);
        int padding = data[offset + count - 1];
        bool isWhole = padding is > 0 and <= BlockSize && !data.AsSpan(offset + count - padding, padding).ContainsAnyExcept((byte)padding);
        return isWhole ? count - padding : -1;
    }
}
