using System.Diagnostics;
using System.Net;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using GameServer.Fights;
using GameServer.Loot;

namespace GameServer;

/// <summary>The data of a player that outlives a connection.</summary>
internal sealed class Guest(IPAddress address, Limits limits)
{
    /// <summary>The encryption key of the last connection. It identifies a returning player, since no one else knows it.</summary>
    private string key = "";

    private long left;

    /// <summary>The address of the player's first connection.</summary>
    public IPAddress Address => address;

    public string Name { get; private set; } = "";

    /// <summary>The current connection; null while offline.</summary>
    public Session? Session { get; private set; }

    /// <summary>The inventory. Empty until the player first enters the world.</summary>
    public Bag Bag { get; } = new();

    /// <summary>The combat state. It survives a reconnect, so that reconnecting doesn't reset cooldowns.</summary>
    public Fighter Fighter { get; } = new();

    // The rate limits of chat lines and of movement, in metres. Fields, since these structs change with each call.
    public Allowance Lines = new(1 / limits.SecondsPerLine, limits.LinesAtOnce * limits.SecondsPerLine);
    public Allowance Steps = new(limits.Speed);

    /// <summary>The rate limit of log lines about the player: ten at once, then one every five seconds.</summary>
    public Allowance LogLines = new(perSecond: 0.2, seconds: 50);

    /// <summary>The player's entity when he last left the world; null before that.</summary>
    public Being? Before { get; set; }

    /// <summary>Whether the player has entered the vaults by their door, and not returned yet.</summary>
    public bool IsBelow { get; set; }

    /// <summary>Seconds since the player's last connection ended; 0 while connected.</summary>
    public double Absence => Session is not null ? 0 : Stopwatch.GetElapsedTime(left).TotalSeconds;

    public void Come(Session session, string name) => (Session, Name, key) = (session, name, session.Secret);

    public void Leave() => (Session, left) = (null, Stopwatch.GetTimestamp());

    /// <summary>Whether a key is that of the last connection. Takes constant time, so that it can't be guessed by timing.</summary>
    public bool IsKey(string other) => CryptographicOperations.FixedTimeEquals(MemoryMarshal.AsBytes(key.AsSpan()), MemoryMarshal.AsBytes(other.AsSpan()));
}
