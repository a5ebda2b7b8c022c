namespace KX.Network;

/// <summary>A ring buffer (bip buffer) for received bytes. Each write is contiguous, and stored bytes never move.</summary>
/// <remarks>
/// Region A holds the older bytes. When there is less space after it than before it, newer ones go to region B, at the start of the buffer.
/// </remarks>
internal sealed class CircularBuffer(int size)
{
    private readonly byte[] buffer = GC.AllocateUninitializedArray<byte>(size);
    private int regionAPointer;
    private int regionASize;
    private int regionBSize;
    private bool hasRegionB;

    /// <summary>Returns the number of unread bytes.</summary>
    public int GetSize() => regionASize + regionBSize;

    /// <summary>Returns the maximum size of the next write, and chooses whether it goes to the end or the start of the array.</summary>
    public int GetSpace()
    {
        if (!hasRegionB && GetAFreeSpace() >= GetSpaceBeforeA()) return GetAFreeSpace();
        hasRegionB = true;
        return GetSpaceBeforeA() - regionBSize;
    }

    /// <summary>Appends the first bytes of an array. Returns false and writes nothing when there is not enough space.</summary>
    public bool Write(byte[] data, int bytes)
    {
        if (bytes > GetSpace()) return false;
        int at = hasRegionB ? regionBSize : regionAPointer + regionASize;
        data.AsSpan(0, bytes).CopyTo(buffer.AsSpan(at));
        if (hasRegionB) regionBSize += bytes;
        else regionASize += bytes;
        return true;
    }

    /// <summary>Removes the oldest bytes and copies them. Returns false and reads nothing when there are fewer.</summary>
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

    /// <summary>Copies the oldest bytes without removing them. The caller checks that there are enough.</summary>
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
