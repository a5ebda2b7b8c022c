/*
 * Appends values to one growing array, where Length marks the end of the message and the place of
 * the next write. For a nested message, the caller notes Length, writes the content, then passes
 * the noted position to CloseBlock.
 */
using System.Buffers.Binary;

namespace Scripting.Protocol;

/// <summary>Writes the wire format of protocol buffers into a buffer that is reused for the next message.</summary>
internal sealed class WireWriter
{
    private byte[] buffer = new byte[1024];

    public int Length { get; private set; }

    /// <summary>
    /// The span views the current array, so read it before writing again or clearing.
    /// </summary>
    public ReadOnlySpan<byte> Written => buffer.AsSpan(0, Length);

    public void Clear() => Length = 0;

    public void WriteVarint(ulong value)
    {
        var room = Reserve(10);
        int count = 0;
        // Low seven bits go first, and the high bit says that more follow: 300 becomes AC 02.
        for (; value >= 0x80; value >>= 7) room[count++] = (byte)(value | 0x80);
        room[count++] = (byte)value;
        Length += count;
    }

    public void WriteFixed32(uint value)
    {
        BinaryPrimitives.WriteUInt32LittleEndian(Reserve(4), value);
        Length += 4;
    }

    public void WriteFixed64(ulong value)
    {
        BinaryPrimitives.WriteUInt64LittleEndian(Reserve(8), value);
        Length += 8;
    }

    public void Write(ReadOnlySpan<byte> bytes)
    {
        bytes.CopyTo(Reserve(bytes.Length));
        Length += bytes.Length;
    }

    public void WriteBlock(ReadOnlySpan<byte> bytes)
    {
        WriteVarint((ulong)bytes.Length);
        Write(bytes);
    }

    /// <summary>Inserts the length prefix in front of everything written since a position.</summary>
    public void CloseBlock(int start)
    {
        int length = Length - start;
        // Writing the prefix at the end first reserves its room and reveals its size.
        WriteVarint((ulong)length);
        int size = Length - start - length;
        Span<byte> prefix = stackalloc byte[10];
        buffer.AsSpan(start + length, size).CopyTo(prefix);
        // This shift overwrites the prefix at the end, hence the copy.
        buffer.AsSpan(start, length).CopyTo(buffer.AsSpan(start + size));
        prefix[..size].CopyTo(buffer.AsSpan(start));
    }

    private Span<byte> Reserve(int count)
    {
        // Growing replaces the array, so spans taken earlier miss later writes.
        if (Length + count > buffer.Length) Array.Resize(ref buffer, Math.Max(buffer.Length * 2, Length + count));
        return buffer.AsSpan(Length);
    }
}
