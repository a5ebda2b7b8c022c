using System.Buffers.Binary;
using System.Runtime.InteropServices;

namespace KX.Network;

/// <summary>A double-buffered queue of messages from the network thread to the main thread: one buffer is filled while the other is read.</summary>
internal sealed class MessageQueue
{
    private const int UsualSize = 64 * 1024;

    /// <summary>The maximum size in bytes of a buffer that is kept. One that grew larger during a long frame is replaced.</summary>
    private const int MaxKeptBufferSize = 4 << 20;

    /// <summary>The number of unread bytes above which no more messages are received until the main thread has read them.</summary>
    private const int MaxUnreadBytes = 64 << 20;

    private readonly Lock gate = new();
    private byte[] filling = Allocate(UsualSize);
    private int filled;
    private byte[] reading = Allocate(UsualSize);
    private int readingEnd;
    private int next;

    public bool IsFull => filled > MaxUnreadBytes;

    public void Add(ReadOnlySpan<byte> message)
    {
        lock (gate)
        {
            int end = filled + sizeof(int) + message.Length;
            if (end > filling.Length) Grow(end);
            BitConverter.TryWriteBytes(filling.AsSpan(filled), message.Length);
            message.CopyTo(filling.AsSpan(filled + sizeof(int)));
            filled = end;
        }
    }

    /// <summary>Makes the messages received since the last call available to <see cref="TryRead"/>, and drops older ones.</summary>
    public void SwapBuffers()
    {
        if (reading.Length > MaxKeptBufferSize) reading = Allocate(UsualSize);
        lock (gate)
        {
            (filling, reading) = (reading, filling);
            (filled, readingEnd) = (0, filled);
        }

        next = 0;
    }

    /// <summary>Reads the next message. Returns false when there is none left.</summary>
    /// <param name="body">The address of the message body. Valid until the next <see cref="SwapBuffers"/>.</param>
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

    /// <summary>Drops all unread messages. The one that is being read stays valid.</summary>
    public void Clear()
    {
        lock (gate) filled = 0;
        next = readingEnd;
    }

    /// <summary>Allocates a pinned buffer, because scripts read messages by their addresses.</summary>
    private static byte[] Allocate(int size) => GC.AllocateUninitializedArray<byte>(size, pinned: true);

    private void Grow(int size)
    {
        byte[] larger = Allocate(Math.Max(size, filling.Length * 2));
        filling.AsSpan(0, filled).CopyTo(larger);
        filling = larger;
    }
}
