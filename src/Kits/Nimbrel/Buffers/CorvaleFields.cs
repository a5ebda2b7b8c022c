using System.Numerics;

namespace Nimbrel;

/// <summary>Reads or writes the fields of a record, so that a record lists them only once.</summary>
public readonly struct CorvaleFields
{
    private readonly CorvaleBufferWriter? writer;
    private readonly CorvaleBufferReader? reader;

    public CorvaleFields(CorvaleBufferWriter writer) => this.writer = writer;

    public CorvaleFields(CorvaleBufferReader reader) => this.reader = reader;

    public void Pass<T>(ref T number) where T : struct, IBinaryInteger<T>, IMinMaxValue<T>
    {
        writer?.Write(number);
        reader?.Read(ref number);
    }

    public void PassEnum<T>(ref T choice) where T : struct, Enum
    {
        writer?.Write((object)choice);
        reader?.ReadEnum(ref choice);
    }

    public void Pass(ref bool flag)
    {
        writer?.Write(flag);
        reader?.Read(ref flag);
    }

    public void Pass(ref string text)
    {
        writer?.Write(text);
        reader?.Read(ref text);
    }

    public void Pass(CorvaleBufferBase? record)
    {
        writer?.Write(record);
        reader?.Read(record);
    }

    public void Pass<T>(List<T> records) where T : CorvaleBufferBase, new()
    {
        writer?.Write(records);
        reader?.ReadNew(records);
    }

    public void Pass(List<string> texts)
    {
        writer?.Write(texts);
        reader?.ReadNew(texts);
    }

    /// <summary>Writes the first records of a list, or reads records into it and sets "count" to their number.</summary>
    public void Pass<T>(List<T> records, ref int count) where T : CorvaleBufferBase, new()
    {
        writer?.Write(records, Math.Min(count, records.Count));
        if (reader is not null) count = reader.ReadInto(records);
    }

    /// <summary>Writes the first bytes of an array, or reads bytes into it and sets "count" to their number.</summary>
    public void Pass(byte[] bytes, ref int count)
    {
        writer?.Write(bytes, count);
        if (reader is not null) count = reader.ReadArray(bytes);
    }
}
