using System.Net.Sockets;

namespace KX.Network;

/// <summary>Sends and receives frames through a connected, non-blocking socket.</summary>
internal sealed class FrameStream : IDisposable
{
    /// <summary>The maximum number of unsent bytes. A peer for which more are waiting counts as lost.</summary>
    private const int MaxUnsent = 1 << 20;

    private readonly Socket socket;
    private readonly int maxFrameLength;
    private readonly Action<byte[], int> received;
    private readonly byte[] receivedBuffer;
    private readonly CircularBuffer readCircularBuffer;
    private byte[] frameBuffer = new byte[4096];

    // The send buffer, with the unsent bytes from unsentStart to unsentEnd.
    private byte[] unsent = new byte[4096];
    private int unsentStart, unsentEnd;

    /// <summary>Creates a stream of frames over a connected socket, makes the socket non-blocking, and disables Nagle's algorithm.</summary>
    /// <param name="received">Called with each frame and its length. The array is reused for the next one.</param>
    public FrameStream(Socket socket, int maxFrameLength, Action<byte[], int> received)
    {
        (this.socket, this.maxFrameLength, this.received) = (socket, maxFrameLength, received);
        receivedBuffer = GC.AllocateUninitializedArray<byte>(maxFrameLength * 2);
        // Large enough for the rest of a frame in contiguous space, wherever the frame begins.
        readCircularBuffer = new CircularBuffer(maxFrameLength * 4);
        (socket.NoDelay, socket.Blocking) = (true, false);
    }

    /// <summary>Sends pending data, and passes on the frames that have arrived.</summary>
    /// <returns>Success while the stream is open, otherwise the error that ended it.</returns>
    public SocketError Update()
    {
        var result = Flush();
        return result == SocketError.Success ? Receive() : result;
    }

    /// <summary>Queues a frame for the next <see cref="Flush"/>, so that many frames take only one system call.</summary>
    public void Send(ReadOnlySpan<byte> frame)
    {
        if (unsentEnd + frame.Length > unsent.Length) MakeRoom(frame.Length);
        frame.CopyTo(unsent.AsSpan(unsentEnd));
        unsentEnd += frame.Length;
    }

    /// <summary>Sends the queued frames. What the socket does not accept now is sent by the next call.</summary>
    /// <returns>Success while the stream is open, otherwise the error that ended it.</returns>
    public SocketError Flush()
    {
        if (unsentStart == unsentEnd) return SocketError.Success;
        int sent = socket.Send(unsent.AsSpan(unsentStart..unsentEnd), SocketFlags.None, out var result);
        if (result is not (SocketError.Success or SocketError.WouldBlock)) return result;
        unsentStart += sent;
        if (unsentStart == unsentEnd) unsentStart = unsentEnd = 0;
        return unsentEnd - unsentStart > MaxUnsent ? SocketError.NoBufferSpaceAvailable : SocketError.Success;
    }

    public void Dispose() => socket.Dispose();

    /// <summary>Makes room for more bytes in the send buffer: moves the unsent ones to its start, or to a larger buffer.</summary>
    private void MakeRoom(int length)
    {
        int left = unsentEnd - unsentStart;
        byte[] into = (left + length) * 2 > unsent.Length ? new byte[(left + length) * 2] : unsent;
        unsent.AsSpan(unsentStart..unsentEnd).CopyTo(into);
        (unsent, unsentStart, unsentEnd) = (into, 0, left);
    }

    private SocketError Receive()
    {
        int maxCount = Math.Min(receivedBuffer.Length, readCircularBuffer.GetSpace());
        int count = socket.Receive(receivedBuffer, 0, maxCount, SocketFlags.None, out var result);
        if (result == SocketError.WouldBlock) return SocketError.Success;
        if (result != SocketError.Success) return result;
        if (count == 0) return SocketError.ConnectionReset;
        readCircularBuffer.Write(receivedBuffer, count);
        return SplitFrames();
    }

    private SocketError SplitFrames()
    {
        while (readCircularBuffer.GetSize() >= Frame.NEWPKG_HEADER_LENGTH)
        {
            readCircularBuffer.GetBuffFromAndLen(frameBuffer, Frame.NEWPKG_HEADER_LENGTH);
            int length = Frame.GetMessageLength(frameBuffer);
            if (length < Frame.HeaderSize || length > maxFrameLength) return SocketError.MessageSize;
            if (length > readCircularBuffer.GetSize()) break;

            if (length > frameBuffer.Length) frameBuffer = new byte[length];
            readCircularBuffer.Read(frameBuffer, length);
            received(frameBuffer, length);
        }

        return SocketError.Success;
    }
}
