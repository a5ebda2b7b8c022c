/*
 * Appends values to one growing buffer, in the layout that DataReader expects. Nothing marks types
 * or fields, so the reading side must make the matching calls in the same order.
 */
using System.Buffers;
using System.Runtime.InteropServices;
using System.Text;

namespace Engine.Assets;

/// <summary>A binary writer for serialized assets, the counterpart of <see cref="DataReader"/>.</summary>
public sealed class DataWriter
{
    private readonly ArrayBufferWriter<byte> buffer = new();

    public int Length => buffer.WrittenCount;

    public ReadOnlyMemory<byte> Written => buffer.WrittenMemory;

    public void Write<T>(T value) where T : unmanaged => buffer.Write(MemoryMarshal.AsBytes(new ReadOnlySpan<T>(in value)));

    public void WriteCount(int value)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(value);
        // Seven bits per byte, lowest first; the high bit says that more follow. 300 becomes 0xAC,
        // 0x02.
        for (; value >= 0x80; value >>= 7) Write((byte)(value | 0x80));
        Write((byte)value);
    }

    /// <summary>
    /// The length in front counts UTF-8 bytes, not characters.
    /// </summary>
    public void WriteText(string text) => WriteBytes(Encoding.UTF8.GetBytes(text));

    /// <summary>
    /// The count is in elements: three floats give a 3 and then 12 bytes.
    /// </summary>
    public void WriteBlock<T>(ReadOnlySpan<T> values) where T : unmanaged
    {
        WriteCount(values.Length);
        buffer.Write(MemoryMarshal.AsBytes(values));
    }

    public void WriteBytes(ReadOnlySpan<byte> bytes) => WriteBlock(bytes);

    /// <summary>Appends the content of another writer, without its length.</summary>
    public void Append(DataWriter other) => buffer.Write(other.buffer.WrittenSpan);
}
