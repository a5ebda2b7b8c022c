namespace Remendo.Core;

/// <summary>
/// Reads or writes the fields of a patch file, so that their order is defined only once. When reading, the methods ignore the passed value
/// and return that of the file.
/// </summary>
internal sealed class PatchForm(BinaryReader? reader, BinaryWriter? writer)
{
    public int Number(int value)
    {
        if (reader is not null) return reader.ReadInt32();
        writer!.Write(value);
        return value;
    }

    public string Text(string? value)
    {
        if (reader is not null) return reader.ReadString();
        writer!.Write(value!);
        return value!;
    }

    public byte[] Bytes(byte[]? value)
    {
        int count = Count(value?.Length ?? 0);
        if (reader is not null) return reader.ReadBytes(count);
        writer!.Write(value ?? []);
        return value!;
    }

    public T[] List<T>(T[]? items, Func<T, T> exchange)
    {
        int count = Count(items?.Length ?? 0);
        if (reader is not null) items = new T[count];
        for (int i = 0; i < count; i++) items![i] = exchange(items[i]);
        return items!;
    }

    /// <summary>
    /// Reads or writes the number of items in an array. Each item takes at least one byte, so a number beyond the end of the file is an error.
    /// </summary>
    private int Count(int count)
    {
        count = Number(count);
        if (reader is not null && (count < 0 || count > reader.BaseStream.Length - reader.BaseStream.Position)) throw new InvalidDataException("The patch is damaged.");
        return count;
    }
}
