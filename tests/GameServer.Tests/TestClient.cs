using System.Buffers.Binary;
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using GameServer.Messages;
using Google.Protobuf;
using KX.Network;

namespace GameServer.Tests;

/// <summary>A test client: sends messages and reads the received ones.</summary>
internal sealed class TestClient : IDisposable
{
    private static readonly Dictionary<string, MessageParser> parsers = GameReflection.Descriptor.MessageTypes.ToDictionary(static type => type.Name, static type => type.Parser);

    private readonly Server server;
    private readonly TcpSession end;
    private readonly FrameReader reader = new(null);
    private readonly Queue<IMessage> heard = [];

    /// <summary>Connects to a server and sends the session key.</summary>
    /// <param name="address">The client's address, one of 127.0.0.0/8.</param>
    public TestClient(Server server, string address = "127.0.0.1")
    {
        this.server = server;
        var socket = new Socket(SocketType.Stream, ProtocolType.Tcp);
        socket.Bind(new IPEndPoint(IPAddress.Parse(address), 0));
        socket.Connect(IPAddress.Loopback, server.Port);
        end = new TcpSession(socket, Limits.Load() with { MaxMessageLength = Frame.MaxLength }, (_, frame, length) => Hear(frame, length));
        Send(new SessionKey { Key = Key });
        end.UseKey(Key);
    }

    public string Key { get; } = $"key{Random.Shared.NextInt64(1_000_000_000_000, 10_000_000_000_000)}";

    /// <summary>The id of the player's character.</summary>
    public uint Id { get; private set; }

    /// <summary>The player's inventory at the time of entering the world.</summary>
    public Bag Bag { get; private set; } = new();

    /// <summary>The lanterns that burned when the player entered the world.</summary>
    public Lit Burning { get; private set; } = new();

    public WorldEntered Enter(string name, string lastKey = "")
    {
        Send(new Login { Name = name, LastKey = lastKey });
        Assert.Equal(LoginResult.Types.Result.Ok, Read<LoginResult>().Result);
        Send(new EnterWorld());
        var world = Read<WorldEntered>();
        Id = world.Self.Id;
        Bag = Read<Bag>();
        Burning = Read<Lit>();
        return world;
    }

    public void Send(IMessage message)
    {
        end.Send(message);
        end.Flush();
    }

    /// <summary>Waits for the next message, and asserts that it is of this type.</summary>
    public T Read<T>() where T : IMessage
    {
        Assert.True(RunUntil(() => heard.Count > 0), $"No {typeof(T).Name} came.");
        return Assert.IsType<T>(heard.Dequeue());
    }

    /// <summary>Waits for a message of this type that meets the condition, and ignores all others before it.</summary>
    /// <param name="isMeant">The condition; null for any message of this type.</param>
    public T Await<T>(Func<T, bool>? isMeant = null) where T : IMessage => (T)ReadUntil(isMeant)[^1];

    /// <summary>Waits for a message of this type that meets the condition, and returns all messages up to it.</summary>
    /// <param name="isMeant">The condition; null for any message of this type.</param>
    public List<IMessage> ReadUntil<T>(Func<T, bool>? isMeant = null) where T : IMessage
    {
        var read = new List<IMessage>();
        Assert.True(RunUntil(HasCome), $"No such {typeof(T).Name} came.");
        return read;

        bool HasCome()
        {
            while (heard.TryDequeue(out var next))
            {
                read.Add(next);
                if (next is T message && (isMeant?.Invoke(message) ?? true)) return true;
            }

            return false;
        }
    }

    /// <summary>Asserts that there are no unread messages: sends a Ping, whose answer must be the next message.</summary>
    public void ReadNothing()
    {
        Send(new Ping());
        Read<Ping>();
    }

    public bool IsHungUpOn() => RunUntil(() => end.IsClosed);

    public void Dispose() => end.Close();

    private bool RunUntil(Func<bool> isSo)
    {
        for (var watch = Stopwatch.StartNew(); !isSo(); Thread.Sleep(1))
        {
            if (watch.Elapsed.TotalSeconds > 30) return false;
            server.Update();
            end.Update();
        }

        return true;
    }

    private void Hear(byte[] frame, int length)
    {
        Assert.Null(reader.Read(frame, length, end.Key, out var message));
        var id = (MessageId)BinaryPrimitives.ReadInt32BigEndian(message);
        heard.Enqueue(parsers[id.ToString()].ParseFrom(message[Frame.NEWPKG_HEADER_ID..]));
    }
}
