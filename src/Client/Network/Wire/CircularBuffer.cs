namespace KX.Network;

/// <summary>Bytes in the order in which they came, in memory that is used again and again. What is in it never moves.</summary>
/// <remarks>Region A holds the older bytes. When it comes near the end of the memory, newer ones go to its front: that is region B.</remarks>
internal sealed class CircularBuffer(int size)
{
    private readonly byte[] m_buffer = GC.AllocateUninitializedArray<byte>(size);
    private int m_regionAPointer;
    private int m_regionASize;
    private int m_regionBSize;
    private bool hasRegionB;

    /// <summary>How many bytes wait to be read.</summary>
    public int GetSize() => m_regionASize + m_regionBSize;

    /// <summary>How many bytes the next write may bring.</summary>
    public int GetSpace()
    {
        if (!hasRegionB && GetAFreeSpace() >= GetSpaceBeforeA()) return GetAFreeSpace();
        hasRegionB = true;
        return GetSpaceBeforeA() - m_regionBSize;
    }

    /// <summary>Keeps the first bytes of an array; or none of them, and says so, when there is no room.</summary>
    public bool Write(byte[] data, int bytes)
    {
        if (bytes > GetSpace()) return false;
        int at = hasRegionB ? m_regionBSize : m_regionAPointer + m_regionASize;
        data.AsSpan(0, bytes).CopyTo(m_buffer.AsSpan(at));
        if (hasRegionB) m_regionBSize += bytes;
        else m_regionASize += bytes;
        return true;
    }

    /// <summary>Takes the oldest bytes out; or none, and says so, when there are fewer.</summary>
    public bool Read(byte[] dest, int bytes)
    {
        if (bytes > GetSize()) return false;
        GetBuffFromAndLen(dest, bytes);
        int fromA = Math.Min(bytes, m_regionASize);
        m_regionAPointer += fromA;
        m_regionASize -= fromA;
        if (m_regionASize == 0) TurnBIntoA(bytes - fromA);
        return true;
    }

    /// <summary>Copies the oldest bytes and leaves them where they are.</summary>
    public void GetBuffFromAndLen(byte[] buff, int len)
    {
        int fromA = Math.Min(len, m_regionASize);
        m_buffer.AsSpan(m_regionAPointer, fromA).CopyTo(buff);
        m_buffer.AsSpan(0, len - fromA).CopyTo(buff.AsSpan(fromA));
    }

    private int GetAFreeSpace() => m_buffer.Length - m_regionAPointer - m_regionASize;

    private int GetSpaceBeforeA() => m_regionAPointer;

    private void TurnBIntoA(int alreadyRead)
    {
        m_regionASize = m_regionBSize - alreadyRead;
        m_regionAPointer = m_regionASize == 0 ? 0 : alreadyRead;
        m_regionBSize = 0;
        hasRegionB = false;
    }
}
