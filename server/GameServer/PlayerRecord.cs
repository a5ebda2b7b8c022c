using System.Diagnostics;
using System.Net;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using GameServer.Fights;
using GameServer.Loot;

namespace GameServer;

/// <summary>The data of a player that outlives a connection.</summary>
internal sealed class PlayerRecord(IPAddress address, Limits limits)
{
    /// <summary>The encryption key of the last connection. It identifies a returning player, since no one else knows it.</summary>
    private string reconnectKey = "";

    private long disconnectedAt;

    /// <summary>The address of the player's first connection.</summary>
    public IPAddress Address => address;

    public string Name { get; private set; } = "";

    /// <summary>The current connection; null while offline.</summary>
    public Session? Session { get; private set; }

    /// <summary>The inventory. Empty until the player first enters the world.</summary>
    public Bag Bag { get; } = new();

    /// <summary>The combat state. It survives a reconnect, so that reconnecting doesn't reset cooldowns.</summary>
    public CombatState CombatState { get; } = new();

    // The rate limits of chat lines and of movement, in metres. Fields, since these structs change with each call.
    public RateLimiter ChatLimiter = new(1 / limits.SecondsPerLine, limits.LinesAtOnce * limits.SecondsPerLine);
    public RateLimiter MovementLimiter = new(limits.Speed);

    /// <summary>The rate limit of log lines about the player: ten at once, then one every five seconds.</summary>
    public RateLimiter LogLines = new(perSecond: 0.2, seconds: 50);

    /// <summary>The player's entity when he last left the world; null before that.</summary>
    public Entity? LastEntity { get; set; }

    /// <summary>Whether the player has entered the vaults by their door, and not returned yet.</summary>
    public bool IsInVaults { get; set; }

    /// <summary>Seconds since the player's last connection ended; 0 while connected.</summary>
    public double SecondsOffline => Session is not null ? 0 : Stopwatch.GetElapsedTime(disconnectedAt).TotalSeconds;

    public void Connect(Session session, string name) => (Session, Name, reconnectKey) = (session, name, session.Secret);

    public void Disconnect() => (Session, disconnectedAt) = (null, Stopwatch.GetTimestamp());

    /// <summary>Whether a key is that of the last connection. Takes constant time, so that it can't be guessed by timing.</summary>
    public bool MatchesReconnectKey(string other) => CryptographicOperations.FixedTimeEquals(MemoryMarshal.AsBytes(reconnectKey.AsSpan()), MemoryMarshal.AsBytes(other.AsSpan()));
}
