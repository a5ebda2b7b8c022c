namespace Framework;

/// <summary>The growing byte buffer of an archive, with one position for reading and writing.</summary>
public abstract class ArchiveBuffer
{
    private const int Block = 4096;

    protected byte[] m_pData = [];

    /// <summary>The length of the valid data, in bytes.</summary>
    protected int m_nSize;

    /// <summary>The usable length of <see cref="m_pData"/> in bytes. An array that the caller passed in for reading can be longer.</summary>
    protected int m_nSizeMax;

    protected int m_nPos;
    protected SerializeType m_arType;

    public bool CanRead => m_arType == SerializeType.read;

    public bool CanSeek => true;

    /// <summary>Returns the buffer itself, not a copy. After writing, its first <see cref="GetBufferSize"/> bytes are the data.</summary>
    public byte[] GetBuffer() => m_pData;

    public abstract int GetBufferSize();

    /// <summary>Discards the content and keeps the allocated buffer.</summary>
    public void Flush() => m_nPos = m_nSize = 0;

    public void reserve(int nSizeMax)
    {
        if (m_nSizeMax >= nSizeMax) return;
        var grown = new byte[nSizeMax];
        m_pData.AsSpan(0, m_nSize).CopyTo(grown);
        m_pData = grown;
        m_nSizeMax = nSizeMax;
    }

    /// <summary>Ensures capacity for this many bytes from the position on. Allocates more than asked for, so that many writes rarely copy.</summary>
    public void auto_grow(int nGrowSize)
    {
        long end = (long)m_nPos + nGrowSize;
        if (nGrowSize <= 0 || end <= m_nSizeMax) return;
        long rounded = ((long)nGrowSize + Block - 1) / Block * Block;
        reserve((int)Math.Min(Array.MaxLength, Math.Max(end, rounded + (2L * m_nSizeMax))));
    }

    /// <summary>Reserves bytes at the position for the caller to fill, and advances past them.</summary>
    protected Span<byte> Claim(int count)
    {
        if (count == 0) return default;
        auto_grow(count);
        var bytes = m_pData.AsSpan(m_nPos, count);
        m_nPos += count;
        m_nSize = Math.Max(m_nSize, m_nPos);
        return bytes;
    }

    protected void Put(ReadOnlySpan<byte> bytes) => bytes.CopyTo(Claim(bytes.Length));
}
