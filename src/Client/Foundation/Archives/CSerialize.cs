namespace Framework;

/// <summary>The binary archive: values one after the other, little-endian, without names or padding.</summary>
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

    /// <summary>Opens a file. Reading, it is loaded whole; one that doesn't exist is empty.</summary>
    public CSerialize(SerializeType arType, string szFileName) : this(arType)
    {
        if (IsLoading() && File.Exists(szFileName))
        {
            byte[] content = File.ReadAllBytes(szFileName);
            arFile.ResetStream(arType, content, content.Length);
        }

        SetMode(arType, szFileName);
    }

    /// <summary>Reads or writes a value that has no routine of its own.</summary>
    public delegate void SerializeValue<T>(CSerialize ar, ref T value);

    protected override ArchiveBuffer Buffer => arFile;

    // ---- Reuse -----------------------------------------------------------------------------------------------

    /// <summary>The one shared archive for reading: whoever asks next gets it too, so be done with it by then.</summary>
    public static CSerialize ReadStream(byte[] buffer, int nBuffSize)
    {
        readAr ??= new CSerialize(SerializeType.read);
        readAr.ResetStream(SerializeType.read, buffer, nBuffSize);
        return readAr;
    }

    /// <summary>The one shared archive for writing, empty and with the buffer of the last time.</summary>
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

    /// <summary>Makes a value that is missing.</summary>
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

    /// <summary>Keeps the length only: the elements come back as new ones.</summary>
    public void SerializeArray<T>(ref T[]? a)
    {
        int count = ExchangeCount("", a?.Length ?? 0);
        if (IsLoading()) a = new T[count];
    }

    public void SerializeArray<T>(ref T[]? a, SerializeArrayNode<T> f) => ExchangeArray("", ref a, f);

    public void SerializeArray<T>(ref List<T>? a, SerializeArrayNode<T> f) where T : new() =>
        ExchangeList("", ref a, f, static () => new T());

    /// <summary>An empty array comes back as null, and a missing element as a new one.</summary>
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
