using System.Diagnostics;
using System.Net;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using GameServer.Fights;
using GameServer.Loot;

namespace GameServer;

/// <summary>Who plays, and what is his by whatever connection he comes.</summary>
internal sealed class Guest(IPAddress address, Limits limits)
{
    /// <summary>The key of his last connection. Nobody else knows it.</summary>
    private string key = "";

    private long left;

    /// <summary>From where he first came.</summary>
    public IPAddress Address => address;

    public string Name { get; private set; } = "";

    /// <summary>His connection; null when he is gone.</summary>
    public Session? Session { get; private set; }

    /// <summary>What he has. Empty until he first comes into the world.</summary>
    public Bag Bag { get; } = new();

    /// <summary>Who leaves for a moment has no skill back for it.</summary>
    public Fighter Fighter { get; } = new();

    // The lines that he may still say, and the metres that he may go. Fields, because they change when they are asked.
    public Allowance Lines = new(1 / limits.SecondsPerLine, limits.LinesAtOnce * limits.SecondsPerLine);
    public Allowance Steps = new(limits.Speed);

    /// <summary>The rate limit of log lines about the player: ten at once, then one every five seconds.</summary>
    public Allowance LogLines = new(perSecond: 0.2, seconds: 50);

    /// <summary>Who he was in the world when he last left it; null until then.</summary>
    public Being? Before { get; set; }

    /// <summary>He has gone down into the vaults by their door, and not come up since.</summary>
    public bool IsBelow { get; set; }

    /// <summary>How long he is gone, in seconds.</summary>
    public double Absence => Session is not null ? 0 : Stopwatch.GetElapsedTime(left).TotalSeconds;

    public void Come(Session session, string name) => (Session, Name, key) = (session, name, session.Secret);

    public void Leave() => (Session, left) = (null, Stopwatch.GetTimestamp());

    /// <summary>Whether a key is that of his last connection. How long the answer takes tells nothing of it.</summary>
    public bool IsKey(string other) => CryptographicOperations.FixedTimeEquals(MemoryMarshal.AsBytes(key.AsSpan()), MemoryMarshal.AsBytes(other.AsSpan()));
}
