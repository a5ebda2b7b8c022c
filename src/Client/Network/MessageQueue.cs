using System.Buffers.Binary;
using System.Runtime.InteropServices;

namespace KX.Network;

/// <summary>Carries messages from the thread that receives them to the main thread. One block of memory fills while the other is read.</summary>
internal sealed class MessageQueue
{
    private const int UsualSize = 64 * 1024;

    /// <summary>A block that a long wait has made larger than this is not kept.</summary>
    private const int LargestKept = 4 << 20;

    /// <summary>Nothing more is received until the main thread comes round to what is there.</summary>
    private const int MaxWaiting = 64 << 20;

    private readonly Lock turn = new();
    private byte[] filling = Allocate(UsualSize);
    private int filled;
    private byte[] reading = Allocate(UsualSize);
    private int readingEnd;
    private int next;

    public bool IsFull => filled > MaxWaiting;

    public void Add(ReadOnlySpan<byte> message)
    {
        lock (turn)
        {
            int end = filled + sizeof(int) + message.Length;
            if (end > filling.Length) Grow(end);
            BitConverter.TryWriteBytes(filling.AsSpan(filled), message.Length);
            message.CopyTo(filling.AsSpan(filled + sizeof(int)));
            filled = end;
        }
    }

    /// <summary>Lets the main thread read what has come until now.</summary>
    public void SwapBuffers()
    {
        if (reading.Length > LargestKept) reading = Allocate(UsualSize);
        lock (turn)
        {
            (filling, reading) = (reading, filling);
            (filled, readingEnd) = (0, filled);
        }

        next = 0;
    }

    /// <summary>Gives the id of the next message, and where the rest of it lies until the next turn. False when there is none.</summary>
    public bool TryRead(out int id, out nint body, out int bodySize)
    {
        (id, body, bodySize) = (0, 0, 0);
        if (next == readingEnd) return false;
        int start = next + sizeof(int), size = BitConverter.ToInt32(reading, next);
        id = BinaryPrimitives.ReadInt32BigEndian(reading.AsSpan(start));
        body = Marshal.UnsafeAddrOfPinnedArrayElement(reading, start) + Frame.NEWPKG_HEADER_ID;
        bodySize = size - Frame.NEWPKG_HEADER_ID;
        next = start + size;
        return true;
    }

    /// <summary>Forgets all that nobody has read. The message that is being read stays where it is.</summary>
    public void Clear()
    {
        lock (turn) filled = 0;
        next = readingEnd;
    }

    /// <summary>Scripts read messages by their addresses, so they must not move.</summary>
    private static byte[] Allocate(int size) => GC.AllocateUninitializedArray<byte>(size, pinned: true);

    private void Grow(int size)
    {
        byte[] larger = Allocate(Math.Max(size, filling.Length * 2));
        filling.AsSpan(0, filled).CopyTo(larger);
        filling = larger;
    }
}
