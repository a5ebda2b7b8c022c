using System.Numerics;
using System.Text;

namespace Nimbrel;

/// <summary>Deserializes data of the cloud kit. Reading at its end leaves numbers and strings as they are, and sets byte arrays to null.</summary>
/// <remarks>Throws if the data ends within a value, or if a count exceeds the data.</remarks>
public sealed class CorvaleBufferReader(byte[] buffer)
{
    private int position;

    private int BytesLeft => buffer.Length - position;

    public bool IsEof() => BytesLeft <= 0;

    public void ResetPosition() => position = 0;

    /// <summary>Releases the data buffer. Nothing can be read afterwards.</summary>
    public void Reset() => (buffer, position) = ([], 0);

    /// <summary>Reads a number. Returns the number of bytes read, 0 at the end.</summary>
    public int Read<T>(ref T number) where T : struct, IBinaryInteger<T>, IMinMaxValue<T>
    {
        if (IsEof()) return 0;
        int size = number.GetByteCount();
        number = T.ReadBigEndian(Take(size), isUnsigned: T.IsZero(T.MinValue));
        return size;
    }

    public int Read(ref bool flag)
    {
        byte value = 0;
        int size = Read(ref value);
        if (size > 0) flag = value != 0;
        return size;
    }

    public int ReadEnum<T>(ref T choice) where T : struct, Enum
    {
        int value = 0;
        int size = Read(ref value);
        if (size > 0) choice = (T)Enum.ToObject(typeof(T), value);
        return size;
    }

    /// <summary>Reads a string. An empty one leaves the target as it is.</summary>
    public void Read(ref string text)
    {
        int count = ReadCount();
        if (count > 0) text = Encoding.UTF8.GetString(Take(count));
    }

    public void Read(ref byte[]? bytes)
    {
        int count = ReadCount();
        bytes = count > 0 ? Take(count).ToArray() : null;
    }

    /// <summary>Reads a record into an existing object.</summary>
    public void Read(CorvaleBufferBase? record)
    {
        record?.BeforeDecode(this);
        record?.ReadFrom(this);
    }

    /// <summary>Reads bytes into an array, and returns their number. Throws if the array is too short.</summary>
    public int ReadArray(byte[] buf)
    {
        var bytes = Take(ReadCount());
        if (bytes.Length > buf.Length) throw new InvalidDataException($"{bytes.Length} bytes do not fit into an array of {buf.Length}.");
        bytes.CopyTo(buf);
        return bytes.Length;
    }

    /// <summary>Fills the existing elements of a list with records, and returns how many. Further records remain unread.</summary>
    public int ReadList<T>(List<T> list) where T : CorvaleBufferBase => ReadList(list, ReadCount());

    public int ReadList<T>(List<T> list, int count) where T : CorvaleBufferBase
    {
        int filled = Math.Min(count, list.Count);
        for (int i = 0; i < filled; i++) Read(list[i]);
        return filled;
    }

    /// <summary>Reads records into the objects of a list, adding more as needed, and returns how many were read.</summary>
    public int ReadInto<T>(List<T> list) where T : CorvaleBufferBase, new()
    {
        int count = ReadCount(), read = 0;
        for (; read < count && !IsEof(); read++)
        {
            if (read == list.Count) list.Add(new T());
            Read(list[read]);
        }

        return read;
    }

    /// <summary>Reads records, and adds a new object for each to the list.</summary>
    public void ReadNew<T>(List<T> into) where T : CorvaleBufferBase, new()
    {
        for (int left = ReadCount(); left > 0; left--)
        {
            var record = new T();
            Read(record);
            into.Add(record);
        }
    }

    public void ReadNew(List<string> into)
    {
        for (int left = ReadCount(); left > 0; left--)
        {
            string text = "";
            Read(ref text);
            into.Add(text);
        }
    }

    /// <summary>Reads the number of items that follow. Throws if fewer bytes are left, so that damaged data can't allocate much memory.</summary>
    private int ReadCount()
    {
        int count = 0;
        Read(ref count);
        if (count > BytesLeft) throw new InvalidDataException($"The count {count} exceeds the {BytesLeft} bytes left.");
        return Math.Max(count, 0);
    }

    private ReadOnlySpan<byte> Take(int count)
    {
        if (count > BytesLeft) throw new InvalidDataException($"Unexpected end of data: {count} bytes expected, {BytesLeft} left.");
        position += count;
        return buffer.AsSpan(position - count, count);
    }
}
