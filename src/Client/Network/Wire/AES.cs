using System.Security.Cryptography;
using System.Text;

namespace KX.Network;

/// <summary>The AES encryption of a session, in the format of the game servers. One thread may encrypt while another decrypts.</summary>
/// <remarks>It pads the data itself, since the padding of .NET allocates memory for every message.</remarks>
internal sealed class AES
{
    /// <summary>The size of the key and of each block, in bytes.</summary>
    public const int BlockSize = 16;

    private readonly ICryptoTransform encryptor;
    private readonly ICryptoTransform decryptor;

    /// <summary>Creates an AES cipher for the key of a session.</summary>
    /// <param name="key">A text that is valid according to <see cref="IsValidKey"/>.</param>
    public AES(string key)
    {
        using var cipher = Aes.Create();
        (cipher.Mode, cipher.Padding, cipher.Key) = (CipherMode.ECB, PaddingMode.None, Encoding.UTF8.GetBytes(key));
        encryptor = cipher.CreateEncryptor();
        decryptor = cipher.CreateDecryptor();
    }

    /// <summary>Whether a text is a valid key: sixteen bytes in UTF-8.</summary>
    public static bool IsValidKey(string text) => Encoding.UTF8.GetByteCount(text) == BlockSize;

    /// <summary>Encrypts a part of an array in place. Returns its new size, up to one block larger, for which the array needs room.</summary>
    public int Encrypt(byte[] data, int offset, int count)
    {
        int padding = BlockSize - (count % BlockSize);
        data.AsSpan(offset + count, padding).Fill((byte)padding);
        return encryptor.TransformBlock(data, offset, count + padding, data, offset);
    }

    /// <summary>Decrypts a part of an array in place and returns the new size; -1 for invalid data, and usually for a wrong key.</summary>
    public int Decrypt(byte[] data, int offset, int count)
    {
        if (count == 0 || count % BlockSize != 0) return -1;
        decryptor.TransformBlock(data, offset, count, data, offset);
        int padding = data[offset + count - 1];
        bool isWhole = padding is > 0 and <= BlockSize && !data.AsSpan(offset + count - padding, padding).ContainsAnyExcept((byte)padding);
        return isWhole ? count - padding : -1;
    }
}
