using System.Diagnostics;
using System.Net;
using Google.Protobuf;
using KX.Network;

namespace GameServer;

/// <summary>The connection of one client.</summary>
internal abstract class Session(IPEndPoint origin, string transport, Limits limits)
{
    /// <summary>The buffer for outgoing frames, one for each thread.</summary>
    [ThreadStatic] private static FrameWriter? writer;

    /// <summary>The client's address.</summary>
    public IPAddress Address => origin.Address;

    /// <summary>The cipher for all messages; null until the client has sent the key.</summary>
    public AES? Key { get; private set; }

    /// <summary>The encryption key as text. Known only to this client and the server.</summary>
    public string Secret { get; private set; } = "";

    /// <summary>The player's record; null before the login.</summary>
    public PlayerRecord? PlayerRecord { get; set; }

    /// <summary>Whether the client has not logged in yet.</summary>
    public bool IsUnauthenticated => PlayerRecord is null && KickedAt is null;

    /// <summary>The player's entity; null outside the world.</summary>
    public Entity? Entity { get; set; }

    /// <summary>Whether the connection is closed or lost.</summary>
    public bool IsClosed { get; set; }

    /// <summary>The time of the connection, as a timestamp of the monotonic clock.</summary>
    public long ConnectedAt { get; } = Stopwatch.GetTimestamp();

    /// <summary>The time of the last received data, as a timestamp of the monotonic clock.</summary>
    public long LastReceivedAt { get; set; } = Stopwatch.GetTimestamp();

    /// <summary>When the client was told to disconnect; the connection is closed a moment later.</summary>
    public long? KickedAt { get; set; }

    // The rate limit of messages. A field, since the struct changes with each call.
    public RateLimiter MessageLimiter = new(limits.MessagesPerSecond);

    public void UseKey(string key) => (Key, Secret) = (new AES(key), key);

    public void Send(IMessage message) => Send(new Packet(message));

    public void Send(Packet packet) => Send((writer ??= new FrameWriter(null)).Write(packet.Bytes, Key, encrypt: Key is not null, isCompressed: packet.IsCompressed));

    public override string ToString() => PlayerRecord is null ? $"{origin} over {transport}" : $"{PlayerRecord.Name} ({origin} over {transport})";

    public abstract void Close();

    /// <summary>Reads received data, for connections that don't do that by themselves.</summary>
    public virtual void Update()
    {
    }

    /// <summary>Sends buffered data, for connections that don't do that by themselves.</summary>
    public virtual void Flush()
    {
    }

    protected abstract void Send(ReadOnlySpan<byte> frame);
}
