namespace Framework;

/// <summary>The binary archive: values one after the other, little-endian, without names or alignment.</summary>
public sealed partial class CSerialize : Archive<CSerialize>
{
    private static CSerialize? readAr;
    private static CSerialize? writeAr;

    private readonly CSerialzieStream arFile;

    public CSerialize(SerializeType arType)
    {
        arFile = new CSerialzieStream(arType);
        SetMode(arType);
    }

    public CSerialize(SerializeType arType, byte[]? buffer, int nBufSize)
    {
        arFile = new CSerialzieStream(arType, buffer, nBufSize);
        SetMode(arType);
    }

    /// <summary>Creates an archive on a file. For reading, the file is loaded at once, and a missing one counts as empty.</summary>
    public CSerialize(SerializeType arType, string szFileName) : this(arType)
    {
        if (IsLoading() && File.Exists(szFileName))
        {
            byte[] content = File.ReadAllBytes(szFileName);
            arFile.ResetStream(arType, content, content.Length);
        }

        SetMode(arType, szFileName);
    }

    /// <summary>Reads or writes a value whose type does not implement <see cref="ISerializable"/>.</summary>
    public delegate void SerializeValue<T>(CSerialize ar, ref T value);

    protected override ArchiveBuffer Buffer => arFile;

    // ---- Reuse -----------------------------------------------------------------------------------------------

    /// <summary>Returns the shared archive for reading, reset to the given data. Valid until the next call.</summary>
    public static CSerialize ReadStream(byte[] buffer, int nBuffSize)
    {
        readAr ??= new CSerialize(SerializeType.read);
        readAr.ResetStream(SerializeType.read, buffer, nBuffSize);
        return readAr;
    }

    /// <summary>Returns the shared archive for writing, emptied. It and its buffer are valid until the next call.</summary>
    public static CSerialize WriteStream()
    {
        writeAr ??= new CSerialize(SerializeType.write);
        writeAr.ResetStream(SerializeType.write);
        return writeAr;
    }

    public void ResetStream(SerializeType arType)
    {
        arFile.ResetStream(arType);
        SetMode(arType);
        SetVersion(0);
    }

    public void ResetStream(SerializeType arType, byte[]? buffer, int nBufSize)
    {
        arFile.ResetStream(arType, buffer, nBufSize);
        SetMode(arType);
        SetVersion(0);
    }

    // ---- Records and collections -----------------------------------------------------------------------------

    /// <summary>Creates the value if it is null.</summary>
    public void AutoNewValue<T>(ref T? value) where T : new()
    {
        if (value is null) value = new T();
    }

    public void ReadWriteValue<T>(ref T? value) where T : ISerializable, new()
    {
        AutoNewValue(ref value);
        value!.Serialize(this);
    }

    public void ReadWriteValue<T>(ref T? value, SerializeValue<T> func) where T : new()
    {
        AutoNewValue(ref value);
        func(this, ref value!);
    }

    /// <summary>Reads or writes only the length of the array, not its elements. After reading, they have their default value.</summary>
    public void SerializeArray<T>(ref T[]? a)
    {
        int count = ExchangeCount("", a?.Length ?? 0);
        if (IsLoading()) a = new T[count];
    }

    public void SerializeArray<T>(ref T[]? a, SerializeArrayNode<T> f) => ExchangeArray("", ref a, f);

    public void SerializeArray<T>(ref List<T>? a, SerializeArrayNode<T> f) where T : new() =>
        ExchangeList("", ref a, f, static () => new T());

    /// <summary>Reads or writes an array of records. An empty array is read back as null, and a null element as a new record.</summary>
    public void SerializeObjectArray<T>(ref T?[]? a) where T : ISerializable, new()
    {
        int count = ExchangeCount("", a?.Length ?? 0);
        if (IsLoading()) a = count == 0 ? null : new T[count];
        for (int i = 0; i < count; i++)
        {
            var element = a![i];
            ReadWriteValue(ref element);
            if (IsLoading()) a[i] = element;
        }
    }

    public void SerializeStructArray<T>(ref List<T>? a) where T : ISerializable, new() =>
        ExchangeList("", ref a, static (CSerialize ar, ref T value) => value.Serialize(ar), static () => new T());

    public void SerializeDictionary<K, V>(ref Dictionary<K, V>? d, SerializeIterator<K, V> f) where K : notnull =>
        ExchangeDictionary("", ref d, f);

    public void SerializeBaseArray(ref List<string>? a) =>
        ExchangeList("", ref a, static (CSerialize ar, ref string value) => ar.ReadWriteValue(ref value), static () => "");

    public void SerializeBaseArray(ref List<int>? a) =>
        ExchangeList("", ref a, static (CSerialize ar, ref int value) => ar.ReadWriteValue(ref value), static () => 0);

    protected override void ReadWriteCount(string szName, ref int count) => ReadWriteValue(ref count);
}
