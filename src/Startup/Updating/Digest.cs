using System.Security.Cryptography;

namespace Startup;

/// <summary>Compares content with the digests of the update lists: hexadecimal digits of MD5 or SHA-256, in any letter case.</summary>
public static class Digest
{
    /// <summary>Whether a file exists and has the expected digest.</summary>
    public static bool Matches(string path, string expected)
    {
        if (!File.Exists(path)) return false;
        using var file = File.OpenRead(path);
        return IsSame(IsSha256(expected) ? SHA256.HashData(file) : MD5.HashData(file), expected);
    }

    public static bool Matches(ReadOnlySpan<byte> content, string expected) =>
        IsSame(IsSha256(expected) ? SHA256.HashData(content) : MD5.HashData(content), expected);

    private static bool IsSha256(string expected) => expected.Length == SHA256.HashSizeInBytes * 2;

    private static bool IsSame(byte[] actual, string expected) => Convert.ToHexString(actual).Equals(expected, StringComparison.OrdinalIgnoreCase);
}
