/*
 * Times the decoding of one prepared frame, repeated to about a megabyte. Start builds it in the
 * chosen kind and connects a pair of loopback sockets. Decode passes copies straight to Receive,
 * while ReceiveFromSocket sends the bytes through the sockets and lets FrameStream call Receive.
 * Either way the messages end up in the queue, which is cleared after each run.
 */
using System.Net;
using System.Net.Sockets;
using BenchmarkDotNet.Attributes;
using KX.Network;
using Snappier;

namespace Bench;

/// <summary>Decoding of network frames: a megabyte of messages of 200 bytes, from memory or a socket to the queue of the main thread.</summary>
[MemoryDiagnoser]
public class FrameBenchmarks
{
    private const int MessageSize = 200;
    /// <summary>
    /// 1,048,576 / 200 gives 5,242 whole messages.
    /// </summary>
    private const int Messages = (1 << 20) / MessageSize;

    private readonly FrameReader reader = new(null);
    private readonly MessageQueue queue = new();
    private AES? session;
    private byte[] frame = [];
    private byte[] lent = [];
    private byte[] all = [];
    private Socket server = null!;
    private FrameStream stream = null!;
    /// <summary>
    /// Lets ReceiveFromSocket know when to stop. Decode raises it too, so it is set to 0 before
    /// each run there.
    /// </summary>
    private int received;

    [Params("plain", "encrypted", "packed")]
    public string Kind { get; set; } = "";

    [GlobalSetup]
    public void Start()
    {
        session = Kind == "encrypted" ? new AES("0123456789abcdef") : null;
        byte[] message = new byte[MessageSize];
        // The cast keeps the low eight bits, so the values rise and wrap around: byte 199 is 792,
        // stored as 24.
        for (int i = 0; i < message.Length; i++) message[i] = (byte)(i * i / 50);
        // Packed messages are compressed here, before the writer, which only gets told so by the
        // flag.
        frame = [.. new FrameWriter(null).Write(Kind == "packed" ? Snappy.CompressToArray(message) : message, session, session is not null, isCompressed: Kind == "packed")];
        lent = new byte[frame.Length];
        all = [.. Enumerable.Repeat(frame, Messages).SelectMany(static bytes => bytes)];

        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        var client = new Socket(SocketType.Stream, ProtocolType.Tcp);
        client.Connect(listener.LocalEndpoint);
        server = listener.AcceptSocket();
        stream = new FrameStream(client, Frame.MaxLength, Receive);
    }

    [GlobalCleanup]
    public void End()
    {
        stream.Dispose();
        server.Dispose();
    }

    [Benchmark]
    public void Decode()
    {
        for (int i = 0; i < Messages; i++)
        {
            // Decryption happens in place, so each frame needs a fresh copy.
            frame.CopyTo(lent, 0);
            Receive(lent, lent.Length);
        }

        queue.Clear();
    }

    [Benchmark]
    public void ReceiveFromSocket()
    {
        received = 0;
        // One thread plays both sides, so it sends at most 128 KB and then lets the stream read,
        // rather than sending everything before anyone reads. It goes on until all bytes are sent
        // and all messages have arrived.
        for (int sent = 0; sent < all.Length || received < Messages; stream.Update())
            if (sent < all.Length) sent += server.Send(all, sent, Math.Min(128 * 1024, all.Length - sent), SocketFlags.None);
        queue.Clear();
    }

    private void Receive(byte[] bytes, int length)
    {
        // Read returns null on success and otherwise a description of the problem.
        if (reader.Read(bytes, length, session, out var message) is { } problem) throw new InvalidDataException(problem);
        queue.Add(message);
        received++;
    }
}
