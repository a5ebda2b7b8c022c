namespace Framework;

/// <summary>The text archive: like <see cref="CSerialize"/>, but with named values that people can read and edit.</summary>
public sealed partial class SerializeText : Archive<SerializeText>
{
    private readonly CSerialzieTextStream arFile;

    public SerializeText(SerializeType arType)
    {
        arFile = new CSerialzieTextStream(arType);
        SetMode(arType);
    }

    public SerializeText(SerializeType arType, byte[]? pData, int nDataSize)
    {
        arFile = new CSerialzieTextStream(arType, pData, nDataSize);
        SetMode(arType);
    }

    /// <summary>Creates an archive on a file. For reading, the file is loaded at once, and a missing one counts as empty.</summary>
    public SerializeText(SerializeType arType, string szFileName)
    {
        byte[] content = arType == SerializeType.read && File.Exists(szFileName) ? File.ReadAllBytes(szFileName) : [];
        arFile = new CSerialzieTextStream(arType, content, content.Length);
        SetMode(arType, szFileName);
    }

    protected override ArchiveBuffer Buffer => arFile;

    // ---- Collections -----------------------------------------------------------------------------------------

    /// <summary>Reads or writes the number of strings, then each string as an entry with the name <paramref name="szKey"/>.</summary>
    public void SerializeArray(string szName, ref List<string>? aValue, string szKey) =>
        ExchangeList(szName, ref aValue, (SerializeText ar, ref string value) => ar.ReadWriteValue(szKey, ref value), static () => "");

    public void SerializeArray<T>(string szName, ref List<T>? aValue, SerializeArrayNode<T> serializeFunc) where T : new() =>
        ExchangeList(szName, ref aValue, serializeFunc, static () => new T());

    /// <summary>Reads or writes only the length of the array. After reading, elements have their default value, and an empty array is null.</summary>
    public void SerializeArray<T>(string szName, ref T[]? aValue)
    {
        int count = ExchangeCount(szName, aValue?.Length ?? 0);
        if (IsLoading()) aValue = count == 0 ? null : new T[count];
    }

    public void SerializeArray<T>(string szName, ref T[]? aValue, SerializeArrayNode<T> serializeFunc) =>
        ExchangeArray(szName, ref aValue, serializeFunc);

    public void SerializeDictionary<K, V>(string szName, ref Dictionary<K, V>? aValue, SerializeIterator<K, V> serializeFunc)
        where K : notnull => ExchangeDictionary(szName, ref aValue, serializeFunc);

    protected override void ReadWriteCount(string szName, ref int count) => ReadWriteValue(szName, ref count);
}
