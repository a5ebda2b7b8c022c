namespace KX.Network;

/// <summary>Bytes in the order in which they came, in memory that is used again and again. What is in it never moves.</summary>
/// <remarks>Region A holds the older bytes. When it comes near the end of the memory, newer ones go to its front: that is region B.</remarks>
internal sealed class CircularBuffer(int size)
{
    private readonly byte[] buffer = GC.AllocateUninitializedArray<byte>(size);
    private int regionAPointer;
    private int regionASize;
    private int regionBSize;
    private bool hasRegionB;

    /// <summary>How many bytes wait to be read.</summary>
    public int GetSize() => regionASize + regionBSize;

    /// <summary>How many bytes the next write may bring.</summary>
    public int GetSpace()
    {
        if (!hasRegionB && GetAFreeSpace() >= GetSpaceBeforeA()) return GetAFreeSpace();
        hasRegionB = true;
        return GetSpaceBeforeA() - regionBSize;
    }

    /// <summary>Keeps the first bytes of an array; or none of them, and says so, when there is no room.</summary>
    public bool Write(byte[] data, int bytes)
    {
        if (bytes > GetSpace()) return false;
        int at = hasRegionB ? regionBSize : regionAPointer + regionASize;
        data.AsSpan(0, bytes).CopyTo(buffer.AsSpan(at));
        if (hasRegionB) regionBSize += bytes;
        else regionASize += bytes;
        return true;
    }

    /// <summary>Takes the oldest bytes out; or none, and says so, when there are fewer.</summary>
    public bool Read(byte[] dest, int bytes)
    {
        if (bytes > GetSize()) return false;
        GetBuffFromAndLen(dest, bytes);
        int fromA = Math.Min(bytes, regionASize);
        regionAPointer += fromA;
        regionASize -= fromA;
        if (regionASize == 0) TurnBIntoA(bytes - fromA);
        return true;
    }

    /// <summary>Copies the oldest bytes and leaves them where they are.</summary>
    public void GetBuffFromAndLen(byte[] buff, int len)
    {
        int fromA = Math.Min(len, regionASize);
        buffer.AsSpan(regionAPointer, fromA).CopyTo(buff);
        buffer.AsSpan(0, len - fromA).CopyTo(buff.AsSpan(fromA));
    }

    private int GetAFreeSpace() => buffer.Length - regionAPointer - regionASize;

    private int GetSpaceBeforeA() => regionAPointer;

    private void TurnBIntoA(int alreadyRead)
    {
        regionASize = regionBSize - alreadyRead;
        regionAPointer = regionASize == 0 ? 0 : alreadyRead;
        regionBSize = 0;
        hasRegionB = false;
    }
}
