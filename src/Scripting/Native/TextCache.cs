using System.Numerics;
using System.Runtime.InteropServices;
using System.Text;

namespace Scripting.Native;

/// <summary>Caches short C# strings by their UTF-8 bytes. This avoids allocations for names and keys that scripts pass in each frame.</summary>
internal static class TextCache
{
    private const int LongestKept = 40;

    /// <summary>The number of entries in a bucket. With only one, two names in the same bucket would keep replacing each other.</summary>
    private const int BucketSize = 4;

    private static readonly string?[] kept = new string?[4096];

    public static string Get(ReadOnlySpan<byte> utf8)
    {
        if (utf8.IsEmpty) return "";
        if (utf8.Length > LongestKept) return Encoding.UTF8.GetString(utf8);

        int place = (int)(Hash(utf8) % (uint)(kept.Length / BucketSize));
        var texts = kept.AsSpan(place * BucketSize, BucketSize);
        foreach (string? text in texts)
            if (text is not null && Ascii.Equals(utf8, text)) return text;
        return Decode(utf8, texts);
    }

    /// <summary>Decodes a string and caches it in place of the oldest entry of its bucket.</summary>
    private static string Decode(ReadOnlySpan<byte> utf8, Span<string?> texts)
    {
        Span<char> decoded = stackalloc char[LongestKept];
        decoded = decoded[..Encoding.UTF8.GetChars(utf8, decoded)];
        // Text that isn't ASCII may be cached already: Get doesn't find it.
        foreach (string? text in texts)
            if (text is not null && decoded.SequenceEqual(text)) return text;

        texts[..^1].CopyTo(texts[1..]);
        return texts[0] = new string(decoded);
    }

    private static uint Hash(ReadOnlySpan<byte> bytes)
    {
        uint hash = (uint)bytes.Length;
        var words = MemoryMarshal.Cast<byte, uint>(bytes);
        foreach (uint word in words) hash = BitOperations.Crc32C(hash, word);
        foreach (byte rest in bytes[(words.Length * 4)..]) hash = BitOperations.Crc32C(hash, rest);
        return hash;
    }
}
