using System.Security.Cryptography;

namespace Startup;

/// <summary>Digests of files as the update lists write them: lower-case hexadecimal digits.</summary>
public static class Digest
{
    public static string Md5(string path)
    {
        using var file = File.OpenRead(path);
        return Convert.ToHexStringLower(MD5.HashData(file));
    }

    public static string Sha256(string path)
    {
        using var file = File.OpenRead(path);
        return Convert.ToHexStringLower(SHA256.HashData(file));
    }

    /// <summary>Compares a file with the digest of a list, of either kind and in any letter case. A missing file never matches.</summary>
    public static bool Matches(string path, string expected)
    {
        if (!File.Exists(path)) return false;
        string actual = expected.Length == SHA256.HashSizeInBytes * 2 ? Sha256(path) : Md5(path);
        return actual.Equals(expected, StringComparison.OrdinalIgnoreCase);
    }
}
