using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;

namespace Engine.Assets;

/// <summary>A binary reader for serialized assets. Throws an <see cref="InvalidDataException"/> instead of reading beyond the end.</summary>
public sealed class DataReader(ReadOnlyMemory<byte> data)
{
    private int position;

    public int Position
    {
        get => position;
        set => position = value >= 0 && value <= data.Length ? value : throw TooShort();
    }

    public int Remaining => data.Length - position;

    public byte ReadByte() => Take(1)[0];

    public bool ReadBool() => ReadByte() != 0;

    /// <summary>Reads a number, vector, colour or other unmanaged value in its memory layout.</summary>
    public T Read<T>() where T : unmanaged => MemoryMarshal.Read<T>(Take(Unsafe.SizeOf<T>()));

    /// <summary>Reads a count or index as a variable-length integer: small ones take one byte.</summary>
    public int ReadCount()
    {
        uint value = 0;
        for (int shift = 0; shift < 32; shift += 7)
        {
            byte next = ReadByte();
            value |= (uint)(next & 0x7F) << shift;
            if (next < 0x80) return (int)value >= 0 ? (int)value : throw Damaged();
        }

        throw Damaged();
    }

    /// <summary>Reads the count of a list. Throws if it exceeds the remaining bytes, since each element takes at least one.</summary>
    public int ReadLength() => ReadCount() is var count && count <= Remaining ? count : throw TooShort();

    public string ReadText() => Encoding.UTF8.GetString(Take(ReadCount()));

    /// <summary>Reads an array of unmanaged values.</summary>
    public T[] ReadBlock<T>() where T : unmanaged => ReadValues<T>().ToArray();

    /// <summary>Returns an array of unmanaged values without copying. Don't keep the span: it refers to the reader's memory.</summary>
    public ReadOnlySpan<T> ReadValues<T>() where T : unmanaged
    {
        int count = ReadCount();
        if ((long)count * Unsafe.SizeOf<T>() > Remaining) throw TooShort();
        return MemoryMarshal.Cast<byte, T>(Take(count * Unsafe.SizeOf<T>()));
    }

    /// <summary>Returns a byte array without copying. Don't keep the span: it refers to the reader's memory.</summary>
    public ReadOnlySpan<byte> ReadBytes() => Take(ReadCount());

    private ReadOnlySpan<byte> Take(int count)
    {
        if ((uint)count > (uint)Remaining) throw TooShort();
        var taken = data.Span.Slice(position, count);
        position += count;
        return taken;
    }

    private static InvalidDataException TooShort() => new("The data is truncated.");

    private static InvalidDataException Damaged() => new("The data is damaged.");
}
