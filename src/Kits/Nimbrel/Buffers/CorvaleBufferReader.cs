using System.Numerics;
using System.Text;

namespace Nimbrel;

/// <summary>Reads what the cloud kit wrote. Where the bytes end, all further fields keep their values.</summary>
/// <remarks>What is cut off in the middle, or counts more than there is, throws: the record can't be decoded.</remarks>
public sealed class CorvaleBufferReader(byte[] buffer)
{
    private int position;

    private int BytesLeft => buffer.Length - position;

    public bool IsEof() => BytesLeft <= 0;

    public void ResetPosition() => position = 0;

    /// <summary>Lets go of the bytes.</summary>
    public void Reset() => (buffer, position) = ([], 0);

    /// <summary>Gives the bytes read, 0 at the end.</summary>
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

    /// <summary>An empty text leaves the target as it is.</summary>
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

    /// <summary>Fills a record that stands in place.</summary>
    public void Read(CorvaleBufferBase? record)
    {
        record?.BeforeDecode(this);
        record?.ReadFrom(this);
    }

    /// <summary>Reads bytes into an array, and gives how many there were. More than it holds are damage.</summary>
    public int ReadArray(byte[] buf)
    {
        var bytes = Take(ReadCount());
        if (bytes.Length > buf.Length) throw new InvalidDataException($"{bytes.Length} bytes come where {buf.Length} have room.");
        bytes.CopyTo(buf);
        return bytes.Length;
    }

    /// <summary>Fills the records that a list already holds, and gives how many there were for it.</summary>
    public int ReadList<T>(List<T> list) where T : CorvaleBufferBase => ReadList(list, ReadCount());

    public int ReadList<T>(List<T> list, int count) where T : CorvaleBufferBase
    {
        int filled = Math.Min(count, list.Count);
        for (int i = 0; i < filled; i++) Read(list[i]);
        return filled;
    }

    /// <summary>Reads records into those of a list, which grows as it needs, and gives how many there were.</summary>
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

    /// <summary>Adds a new record for each that was written.</summary>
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

    /// <summary>Everything that is counted takes a byte at least, so a larger count is damage, and nothing is made for it.</summary>
    private int ReadCount()
    {
        int count = 0;
        Read(ref count);
        if (count > BytesLeft) throw new InvalidDataException($"{count} are announced where {BytesLeft} bytes are left.");
        return Math.Max(count, 0);
    }

    private ReadOnlySpan<byte> Take(int count)
    {
        if (count > BytesLeft) throw new InvalidDataException($"{count} bytes are needed where {BytesLeft} are left.");
        position += count;
        return buffer.AsSpan(position - count, count);
    }
}
