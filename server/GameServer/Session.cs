using System.Diagnostics;
using System.Net;
using Google.Protobuf;
using KX.Network;

namespace GameServer;

/// <summary>One player's game, from its connection to its loss.</summary>
internal abstract class Session(IPEndPoint origin, string way, Limits limits)
{
    /// <summary>One is enough for each thread.</summary>
    [ThreadStatic] private static FrameWriter? writer;

    /// <summary>From where the game comes.</summary>
    public IPAddress Address => origin.Address;

    /// <summary>Opens what the game sends, once it has told the key.</summary>
    public AES? Key { get; private set; }

    /// <summary>The key as the game told it. Nobody else knows it.</summary>
    public string Secret { get; private set; } = "";

    /// <summary>Who plays; null until the player has logged in.</summary>
    public Guest? Guest { get; set; }

    /// <summary>Nobody knows yet who it is.</summary>
    public bool IsStranger => Guest is null && DismissedAt is null;

    /// <summary>Who the player is in the world; null outside it.</summary>
    public Being? Being { get; set; }

    /// <summary>The other side has hung up or can't be reached.</summary>
    public bool IsOver { get; set; }

    /// <summary>When the connection began.</summary>
    public long Since { get; } = Stopwatch.GetTimestamp();

    /// <summary>When something came from the player, by a clock that nobody sets.</summary>
    public long LastHeard { get; set; } = Stopwatch.GetTimestamp();

    /// <summary>When the player was told to go; the connection ends a moment later.</summary>
    public long? DismissedAt { get; set; }

    // A field, because it changes when it is asked.
    public Allowance Messages = new(limits.MessagesPerSecond);

    public void UseKey(string key) => (Key, Secret) = (new AES(key), key);

    public void Send(IMessage message) => Send(new Packet(message));

    public void Send(Packet packet) => Send((writer ??= new FrameWriter(null)).Write(packet.Bytes, Key, encrypt: Key is not null, isCompressed: packet.IsCompressed));

    public override string ToString() => Guest is null ? $"{origin} over {way}" : $"{Guest.Name} ({origin} over {way})";

    public abstract void Close();

    /// <summary>Reads what has come, for a connection that does not do so by itself.</summary>
    public virtual void Update()
    {
    }

    /// <summary>Sends what has gathered since the last time, for a connection that does not do so by itself.</summary>
    public virtual void Flush()
    {
    }

    protected abstract void Send(ReadOnlySpan<byte> frame);
}
