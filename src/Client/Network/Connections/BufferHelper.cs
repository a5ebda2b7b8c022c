using KX.Utility;

namespace KX.Network;

/// <summary>A pool of small byte buffers in seven sizes, to receive packets without allocations.</summary>
internal static class BufferHelper
{
    private static readonly int[] buffSize = [32, 64, 128, 256, 512, 1024, 2048];
    private static readonly int[] buffCount = [256, 128, 64, 32, 16, 8, 4];

    private static readonly Stack<byte[]>[] validListArray = [.. buffSize.Select(static (size, i) => new Stack<byte[]>(Enumerable.Range(0, buffCount[i]).Select(_ => new byte[size])))];
    private static readonly HashSet<byte[]> inUseList = [];

    /// <summary>Rents a buffer of at least this size; null when all suitable ones are in use. Above 2048 bytes, allocates a new one.</summary>
    public static byte[]? GetBuffer(int size)
    {
        if (size > buffSize[^1])
        {
            GameLog.LogWarning($"There's a server pack larger than {buffSize[^1]} : {size}");
            return new byte[size];
        }

        lock (validListArray)
        {
            for (int i = 0; i < buffSize.Length; i++)
            {
                if (buffSize[i] < size || !validListArray[i].TryPop(out byte[]? buffer)) continue;
                inUseList.Add(buffer);
                return buffer;
            }
        }

        return null;
    }

    /// <summary>Returns a buffer to the pool. Ignores buffers that were not rented, or were returned already.</summary>
    public static void ReleaseBuffer(byte[] buffer)
    {
        lock (validListArray)
            if (inUseList.Remove(buffer)) validListArray[Array.IndexOf(buffSize, buffer.Length)].Push(buffer);
    }
}
