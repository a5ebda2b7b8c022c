using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;

namespace Engine.Assets;

/// <summary>Reads packed data. Whatever the bytes claim, it never looks past their end.</summary>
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

    /// <summary>A number, vector, colour or other plain value, as it lies in memory.</summary>
    public T Read<T>() where T : unmanaged => MemoryMarshal.Read<T>(Take(Unsafe.SizeOf<T>()));

    /// <summary>A count or an index: small ones take one byte.</summary>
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

    /// <summary>A count of things that follow, each at least one byte long.</summary>
    public int ReadLength() => ReadCount() is var count && count <= Remaining ? count : throw TooShort();

    public string ReadText() => Encoding.UTF8.GetString(Take(ReadCount()));

    /// <summary>An array of plain values, in one piece.</summary>
    public T[] ReadBlock<T>() where T : unmanaged => ReadValues<T>().ToArray();

    /// <summary>The same, but the values stay where they are: look at them, don't keep them.</summary>
    public ReadOnlySpan<T> ReadValues<T>() where T : unmanaged
    {
        int count = ReadCount();
        if ((long)count * Unsafe.SizeOf<T>() > Remaining) throw TooShort();
        return MemoryMarshal.Cast<byte, T>(Take(count * Unsafe.SizeOf<T>()));
    }

    /// <summary>Bytes that stay where they are: look at them, don't keep them.</summary>
    public ReadOnlySpan<byte> ReadBytes() => Take(ReadCount());

    private ReadOnlySpan<byte> Take(int count)
    {
        if ((uint)count > (uint)Remaining) throw TooShort();
        var taken = data.Span.Slice(position, count);
        position += count;
        return taken;
    }

    private static InvalidDataException TooShort() => new("The data ends too early.");

    private static InvalidDataException Damaged() => new("The data is damaged.");
}
