namespace KX.Network;

/// <summary>Decompresses Snappy blocks, which consist of literals and copies of earlier bytes.</summary>
/// <remarks>The library that compresses them allocates for every message it decompresses, and is many times slower for short ones.</remarks>
internal static class SnappyBlock
{
    /// <summary>Reads and removes the decompressed length at the start of a block. Returns false when it is invalid.</summary>
    public static bool TryReadLength(ref ReadOnlySpan<byte> block, out uint length)
    {
        length = 0;
        for (int i = 0; i < 5 && i < block.Length; i++)
        {
            length |= (uint)(block[i] & 0x7F) << (i * 7);
            if (block[i] >= 0x80) continue;
            block = block[(i + 1)..];
            return true;
        }

        return false;
    }

    /// <summary>
    /// Decompresses a block from which <see cref="TryReadLength"/> has removed the length. Returns false when the block is invalid or doesn't fill
    /// the output exactly.
    /// </summary>
    public static bool TryUnpack(ReadOnlySpan<byte> block, Span<byte> unpacked)
    {
        int at = 0;
        while (!block.IsEmpty)
        {
            int tag = block[0];
            block = block[1..];
            int count = (tag & 3) == 0 ? CopyLiteral(tag, ref block, unpacked[at..]) : CopyEarlier(tag, ref block, unpacked, at);
            if (count == 0) return false;
            at += count;
        }

        return at == unpacked.Length;
    }

    /// <summary>Copies a literal to the output. Returns its length, or 0 if it is invalid.</summary>
    private static int CopyLiteral(int tag, ref ReadOnlySpan<byte> block, Span<byte> room)
    {
        const int longestInTag = 60;
        long length = (tag >> 2) + 1;
        // The tag of a longer literal holds the number of bytes in which its length follows.
        if (length > longestInTag) length = ReadLittleEndian(ref block, (int)length - longestInTag) + 1;
        if (length > block.Length || length > room.Length) return 0;
        block[..(int)length].CopyTo(room);
        block = block[(int)length..];
        return (int)length;
    }

    /// <summary>Copies earlier bytes of the output to an index and returns their number; 0 if invalid. Overlapping bytes are repeated.</summary>
    private static int CopyEarlier(int tag, ref ReadOnlySpan<byte> block, Span<byte> unpacked, int at)
    {
        int kind = tag & 3;
        int length = kind == 1 ? ((tag >> 2) & 7) + 4 : (tag >> 2) + 1;
        long distance = ReadLittleEndian(ref block, kind == 3 ? 4 : kind);
        if (kind == 1) distance += (tag >> 5) << 8;
        if (distance < 1 || distance > at || length > unpacked.Length - at) return 0;

        int start = at - (int)distance;
        if (length <= distance) unpacked.Slice(start, length).CopyTo(unpacked[at..]);
        else for (int i = 0; i < length; i++) unpacked[at + i] = unpacked[start + i];
        return length;
    }

    /// <summary>
    /// Reads a little-endian number and removes it from the block. If the block is too short, returns a number that is too large for any length or
    /// distance.
    /// </summary>
    private static long ReadLittleEndian(ref ReadOnlySpan<byte> block, int bytes)
    {
        if (bytes > block.Length) return long.MaxValue - 1;
        long number = 0;
        for (int i = 0; i < bytes; i++) number |= (long)block[i] << (i * 8);
        block = block[bytes..];
        return number;
    }
}
