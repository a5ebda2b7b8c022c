using System.Collections;
using System.Numerics;
using System.Text;

namespace Nimbrel;

/// <summary>Serializes values for the cloud kit: numbers in big-endian byte order, strings and lists after their count.</summary>
public sealed class CorvaleBufferWriter
{
    private byte[] buffer = new byte[128];

    public int Length { get; private set; }

    public int Capacity => buffer.Length;

    public byte[] GetBufferData() => buffer[..Length];

    public void Write(bool value) => Write((byte)(value ? 1 : 0));

    public void Write<T>(T number) where T : struct, IBinaryInteger<T> => number.WriteBigEndian(Take(number.GetByteCount()));

    /// <summary>Writes the first bytes of an array, after their number. A negative length stands for all bytes.</summary>
    public void Write(byte[]? bytes, int len = -1)
    {
        var content = len < 0 ? bytes : bytes.AsSpan(0, len);
        Put(content.Length, Take(sizeof(int) + content.Length), content);
    }

    public void Write(string? text)
    {
        int size = Encoding.UTF8.GetByteCount(text ?? "");
        var space = Take(sizeof(int) + size);
        Put(size, space, []);
        Encoding.UTF8.GetBytes(text, space[sizeof(int)..]);
    }

    /// <summary>Writes a record without a length prefix; nothing for null.</summary>
    public void Write(CorvaleBufferBase? record)
    {
        record?.BeforeEncode(this);
        record?.WriteTo(this);
    }

    public void Write(ICollection? list) => Write(list, list?.Count ?? 0);

    /// <summary>Writes a number of items from the start of a list, after their count; all items if the list has fewer.</summary>
    public void Write(ICollection? list, int count)
    {
        count = Math.Min(count, list?.Count ?? 0);
        Write(count);
        if (list is null) return;
        foreach (object item in list)
            if (count-- > 0) Write(item);
    }

    public void Write(IDictionary? map)
    {
        Write(map?.Count ?? 0);
        if (map is null) return;
        foreach (DictionaryEntry entry in map)
        {
            Write(entry.Key);
            Write(entry.Value);
        }
    }

    /// <summary>Writes a value by its type. A ushort is written as an int and a uint as a long, as the kit expects.</summary>
    public void Write(object? value)
    {
        switch (value)
        {
            case byte number: Write(number); break;
            case bool flag: Write(flag); break;
            case short number: Write(number); break;
            case ushort number: Write((int)number); break;
            case int number: Write(number); break;
            case uint number: Write((long)number); break;
            case long number: Write(number); break;
            case ulong number: Write(number); break;
            case Enum choice: Write(Convert.ToInt32(choice)); break;
            case string text: Write(text); break;
            case CorvaleBufferBase record: Write(record); break;
            case byte[] bytes: Write(bytes); break;
            case IDictionary map: Write(map); break;
            case ICollection list: Write(list); break;
            default: throw new NotSupportedException($"write object error: unsupport type. {value?.GetType()}\n");
        }
    }

    private static void Put(int count, Span<byte> space, ReadOnlySpan<byte> content)
    {
        ((IBinaryInteger<int>)count).WriteBigEndian(space);
        content.CopyTo(space[sizeof(int)..]);
    }

    private Span<byte> Take(int count)
    {
        if (Capacity - Length < count) Array.Resize(ref buffer, (Capacity + count) * 2);
        Length += count;
        return buffer.AsSpan(Length - count, count);
    }
}
