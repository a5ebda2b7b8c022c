namespace Framework;

/// <summary>A serializer that either reads or writes, so that a record needs only one routine for both.</summary>
/// <remarks>
/// Values must be read by the same calls, in the same order and under the same version, as they were written. An archive on a file buffers what is
/// written until it is flushed or closed.
/// </remarks>
public abstract class Archive<TSelf> : IDisposable where TSelf : Archive<TSelf>
{
    /// <summary>The greatest number of elements that can be read back. A greater one, as in damaged data, is read as 0.</summary>
    private const int MaxElements = 0x100000;

    private SerializeType arType;
    private string szFileName = "";
    private int nVersion;
    private bool bCreate;

    /// <summary>Reads or writes one element of an array or list.</summary>
    public delegate void SerializeArrayNode<T>(TSelf ar, ref T value);

    /// <summary>Reads or writes one entry of a map: a key and its value.</summary>
    public delegate void SerializeIterator<K, V>(TSelf ar, ref K key, ref V value);

    /// <summary>The buffer that holds the serialized values.</summary>
    protected abstract ArchiveBuffer Buffer { get; }

    public bool IsLoading() => arType == SerializeType.read;

    /// <summary>The format version, on which record routines branch. Set by the caller, never stored.</summary>
    public int GetVersion() => nVersion;

    public void SetVersion(int nVersion) => this.nVersion = nVersion;

    public byte[] GetBuffer() => Buffer.GetBuffer();

    public int GetBufferSize() => Buffer.GetBufferSize();

    // ---- The file --------------------------------------------------------------------------------------------

    /// <summary>Saves the buffered data to the archive's file, if any. In write mode, the first flush replaces the file; all others append.</summary>
    /// <remarks>Data that can't be saved is reported in the log, and stays in the buffer for the next flush.</remarks>
    public void Flush()
    {
        if (IsLoading() || szFileName.Length == 0) return;
        bool replaces = arType == SerializeType.write && !bCreate;
        var content = GetBuffer().AsMemory(0, GetBufferSize());
        if (content.IsEmpty && !replaces) return;
        try
        {
            if (replaces) SafeFile.Write(szFileName, content);
            else ArchiveFile.Append(szFileName, content.Span);
        }
        catch (Exception exception)
        {
            Log.Error($"The archive {szFileName} could not be saved: {exception.Message}");
            return;
        }

        bCreate |= replaces;
        Buffer.Flush();
    }

    /// <summary>Flushes the archive, detaches it from its file and switches it to reading. Data that can't be saved is lost, and logged.</summary>
    public void Close()
    {
        Flush();
        if (!IsLoading() && szFileName.Length > 0 && GetBufferSize() > 0)
            Log.Error($"The archive {szFileName} was closed, but its last {GetBufferSize()} bytes could not be saved.");
        bCreate = false;
        szFileName = "";
        SetMode(SerializeType.read);
    }

    public void Dispose() => Close();

    protected void SetMode(SerializeType arType, string? szFileName = null)
    {
        this.arType = arType;
        this.szFileName = szFileName ?? this.szFileName;
        ArchiveFile.Track(this, writing: !IsLoading() && this.szFileName.Length > 0);
    }

    // ---- Collections: a count, then the elements, each read or written by its routine -------------------------

    /// <summary>Reads or writes the number of elements, which precedes a collection.</summary>
    protected abstract void ReadWriteCount(string szName, ref int count);

    protected int ExchangeCount(string szName, int count)
    {
        ReadWriteCount(szName, ref count);
        return IsLoading() && (uint)count > MaxElements ? 0 : count;
    }

    protected void ExchangeList<T>(string szName, ref List<T>? aValue, SerializeArrayNode<T> serializeFunc, Func<T> create)
    {
        aValue ??= [];
        int count = ExchangeCount(szName, aValue.Count);
        if (!IsLoading())
        {
            foreach (var element in aValue)
            {
                var copy = element;
                serializeFunc((TSelf)this, ref copy);
            }

            return;
        }

        aValue.Clear();
        for (int i = 0; i < count; i++)
        {
            var element = create();
            serializeFunc((TSelf)this, ref element);
            if (element is not null) aValue.Add(element);
        }
    }

    protected void ExchangeArray<T>(string szName, ref T[]? aValue, SerializeArrayNode<T> serializeFunc)
    {
        int count = ExchangeCount(szName, aValue?.Length ?? 0);
        if (IsLoading()) aValue = new T[count];
        for (int i = 0; i < count; i++) serializeFunc((TSelf)this, ref aValue![i]);
    }

    protected void ExchangeDictionary<K, V>(string szName, ref Dictionary<K, V>? aValue, SerializeIterator<K, V> serializeFunc)
        where K : notnull
    {
        aValue ??= [];
        int count = ExchangeCount(szName, aValue.Count);
        if (!IsLoading())
        {
            foreach (var (key, value) in aValue)
            {
                var (keyCopy, valueCopy) = (key, value);
                serializeFunc((TSelf)this, ref keyCopy, ref valueCopy);
            }

            return;
        }

        aValue.Clear();
        for (int i = 0; i < count; i++)
        {
            K key = default!;
            V value = default!;
            serializeFunc((TSelf)this, ref key, ref value);
            if (key is not null && value is not null) aValue[key] = value;
        }
    }
}
