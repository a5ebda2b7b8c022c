using System.Security.Cryptography;
using System.Text;
using KX.Network;

namespace KX.Utility;

// Hashes, keys and ciphers. Keys and the data they protect are never logged.
public static partial class Utils
{
    /// <summary>Returns the MD5 hash in lower-case hexadecimal digits.</summary>
    [Exposed] public static string GetMD5(byte[] bytes) => Convert.ToHexStringLower(MD5.HashData(bytes));

    public static string GetMD5(string text) => GetMD5(StringToBytes(text));

    /// <summary>Returns the MD5 hash of a file; null and a message in the log when it can't be read.</summary>
    [Exposed] public static string? GetFileMD5(string path) => LoadBytesFromFile(ScriptPath.ToRead(path)) is { } bytes ? GetMD5(bytes) : null;

    // ---- Encryption for the game server ----------------------------------------------------------------------

    /// <summary>Reads a public key (SubjectPublicKeyInfo) in base64, with or without the PEM header and footer.</summary>
    public static RSA GetRSAPublicKey(string text)
    {
        var key = RSA.Create();
        key.ImportSubjectPublicKeyInfo(ReadKey(text), out _);
        return key;
    }

    /// <summary>Reads a private key (PKCS #8) in base64, with or without the PEM header and footer.</summary>
    public static RSA GetRSAPrivateKey(string text)
    {
        var key = RSA.Create();
        key.ImportPkcs8PrivateKey(ReadKey(text), out _);
        return key;
    }

    /// <summary>Encrypts the bytes from an offset to the end, and returns only those.</summary>
    /// <param name="publicKeyText">A SubjectPublicKeyInfo in base64 or PEM.</param>
    public static byte[] RsaEncrypt(byte[] bytes, string publicKeyText, int offset)
    {
        using var key = GetRSAPublicKey(publicKeyText);
        return RsaBlocks.Encrypt(key, bytes.AsSpan(offset));
    }

    /// <summary>Decrypts the bytes from an offset to the end, and returns only those.</summary>
    /// <param name="privateKeyText">A PKCS #8 key in base64 or PEM.</param>
    public static byte[] RsaDecrypt(byte[] bytes, string privateKeyText, int offset)
    {
        using var key = GetRSAPrivateKey(privateKeyText);
        return RsaBlocks.Decrypt(key, bytes.AsSpan(offset));
    }

    public static byte[] AesEncrypt(byte[] bytes, string key)
    {
        using var cipher = CreateAes(key);
        return cipher.EncryptEcb(bytes, PaddingMode.PKCS7);
    }

    /// <summary>Decrypts bytes; null and a message in the log for invalid data, and usually for a wrong key.</summary>
    public static byte[]? AesDecrypt(byte[] bytes, string key)
    {
        using var cipher = CreateAes(key);
        try
        {
            return cipher.DecryptEcb(bytes, PaddingMode.PKCS7);
        }
        catch (CryptographicException exception)
        {
            GameLog.LogError(exception.Message);
            return null;
        }
    }

    // ---- Texts -----------------------------------------------------------------------------------------------

    /// <summary>Encrypts a text with AES-CBC and encodes it as base64; null for an empty text.</summary>
    /// <param name="key">16, 24 or 32 bytes in UTF-8.</param>
    /// <param name="iv">The initialization vector: 16 bytes in UTF-8.</param>
    [Exposed]
    public static string? AESEncrypt_WithIv(string? text, string key, string iv)
    {
        if (string.IsNullOrEmpty(text)) return null;
        using var cipher = CreateAes(key);
        return Convert.ToBase64String(cipher.EncryptCbc(StringToBytes(text), StringToBytes(iv)));
    }

    /// <summary>Decrypts the result of <see cref="AESEncrypt_WithIv"/> with the same key and initialization vector; null for an empty text.</summary>
    [Exposed]
    public static string? AESDecrypt_WithIv(string? text, string key, string iv)
    {
        if (string.IsNullOrEmpty(text)) return null;
        using var cipher = CreateAes(key);
        return BytesToString(cipher.DecryptCbc(Convert.FromBase64String(text), StringToBytes(iv)));
    }

    private static Aes CreateAes(string key)
    {
        var cipher = Aes.Create();
        cipher.Key = StringToBytes(key);
        return cipher;
    }

    private static byte[] ReadKey(string text) =>
        Convert.FromBase64String(string.Concat(text.Split('\n').Select(static line => line.Split("--")[0])));
}
