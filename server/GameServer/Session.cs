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

    public IPAddress Address => origin.Address;

    /// <summary>The cipher for all messages; null until the client has sent the key.</summary>
    public AES? Key { get; private set; }

    /// <summary>The encryption key as text, known only to this client and the server. Empty until the client has sent it.</summary>
    public string Secret { get; private set; } = "";

    /// <summary>The player's record; null before the login, and after the player has reconnected with another session.</summary>
    public PlayerRecord? PlayerRecord { get; set; }

    /// <summary>Whether the client may still log in: it has not done so, and is not being disconnected.</summary>
    public bool IsUnauthenticated => PlayerRecord is null && KickedAt is null;

    /// <summary>The player's entity; null while the player has none in the world.</summary>
    public Entity? Entity { get; set; }

    /// <summary>The round-trip time in seconds, as measured by the client; 0 before it has sent one.</summary>
    public float RoundTripTime { get; set; }

    /// <summary>Whether the connection is lost. The server then removes the session with its next update.</summary>
    public bool IsClosed { get; set; }

    /// <summary>The time of the connection, as a timestamp of the monotonic clock.</summary>
    public long ConnectedAt { get; } = Stopwatch.GetTimestamp();

    /// <summary>When the last message was received, as a timestamp of the monotonic clock; initially the time of the connection.</summary>
    public long LastReceivedAt { get; set; } = Stopwatch.GetTimestamp();

    /// <summary>When the client was sent the reason for its disconnection, as a timestamp of the monotonic clock; null before that.</summary>
    public long? KickedAt { get; set; }

    // The rate limit of messages. A field, since the struct changes with each call.
    public RateLimiter MessageLimiter = new(limits.MessagesPerSecond);

    public void UseKey(string key) => (Key, Secret) = (new AES(key), key);

    public void Send(IMessage message) => Send(new Packet(message));

    public void Send(Packet packet) => Send((writer ??= new FrameWriter(null)).Write(packet.Bytes, Key, encrypt: Key is not null, isCompressed: packet.IsCompressed));

    public override string ToString() => PlayerRecord is null ? $"{origin} over {transport}" : $"{PlayerRecord.Name} ({origin} over {transport})";

    public abstract void Close();

    /// <summary>Over TCP, reads received data and handles its messages. Does nothing over UDP: the server reads the packets of all clients.</summary>
    public virtual void Update()
    {
    }

    /// <summary>Sends buffered data over TCP. Reliable UDP does that by itself.</summary>
    public virtual void Flush()
    {
    }

    protected abstract void Send(ReadOnlySpan<byte> frame);
}
