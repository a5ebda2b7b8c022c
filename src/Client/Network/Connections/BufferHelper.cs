using KX.Utility;

namespace KX.Network;

/// <summary>Small buffers in seven sizes, made once for all packets.</summary>
internal static class BufferHelper
{
    private static readonly int[] buffSize = [32, 64, 128, 256, 512, 1024, 2048];
    private static readonly int[] buffCount = [256, 128, 64, 32, 16, 8, 4];

    private static readonly Stack<byte[]>[] validListArray = [.. buffSize.Select(static (size, i) => new Stack<byte[]>(Enumerable.Range(0, buffCount[i]).Select(_ => new byte[size])))];
    private static readonly HashSet<byte[]> inUseList = [];

    /// <summary>Lends a buffer of at least this size; null when all that would do are out.</summary>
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

    /// <summary>Takes a buffer back. Those that were never lent, or came back already, are left alone.</summary>
    public static void ReleaseBuffer(byte[] buffer)
    {
        lock (validListArray)
            if (inUseList.Remove(buffer)) validListArray[Array.IndexOf(buffSize, buffer.Length)].Push(buffer);
    }
}
