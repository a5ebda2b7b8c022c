using System.Diagnostics;
using System.Net;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using GameServer.Fights;
using GameServer.Loot;

namespace GameServer;

/// <summary>The data of a player, kept for <see cref="Limits.ReconnectSeconds"/> after the connection ends.</summary>
internal sealed class PlayerRecord(IPAddress address, Limits limits)
{
    /// <summary>
    /// The keys that identify a returning player. The first is the encryption key of the latest connection. The second, if any, is the key that
    /// the client sent with its last login, even if it was unknown: the client repeats the login with it if the answer got lost.
    /// <see cref="ConfirmLogin"/> removes it.
    /// </summary>
    private string[] reconnectKeys = [];

    private long disconnectedAt;

    /// <summary>The address of the player's first connection.</summary>
    public IPAddress Address => address;

    public string Name { get; private set; } = "";

    /// <summary>The player's current connection; null while offline.</summary>
    public Session? Session { get; private set; }

    /// <summary>The player's inventory. Empty until the player first enters the world.</summary>
    public Bag Bag { get; } = new();

    /// <summary>The combat state. It survives a reconnect, so that reconnecting doesn't reset cooldowns.</summary>
    public CombatState CombatState { get; } = new();

    /// <summary>The rate limit of chat lines. A field, since the struct changes with each call.</summary>
    public RateLimiter ChatLimiter = new(1 / limits.SecondsPerChatLine, limits.ChatBurst * limits.SecondsPerChatLine);

    /// <summary>The rate limit of the player's movement, with a token for each metre.</summary>
    public RateLimiter MovementLimiter = new(limits.MaxSpeed);

    /// <summary>The rate limit of log lines about the player: ten at once, then one every five seconds.</summary>
    public RateLimiter LogLimiter = new(perSecond: 0.2, seconds: 50);

    /// <summary>The player's last entity that was removed from the world, at a disconnection or a return to the valley; null before that.</summary>
    public Entity? LastEntity { get; set; }

    /// <summary>
    /// Whether the player can open chests and end the night in the vaults: he left the valley at their open door, and has not returned since.
    /// </summary>
    public bool IsInVaults { get; set; }

    /// <summary>The id of the private instance in which the player last defeated the boss of the vaults; 0 for none.</summary>
    public uint LastVictory { get; set; }

    /// <summary>Seconds since the player's last connection ended; 0 while connected.</summary>
    public double SecondsOffline => Session is not null ? 0 : Stopwatch.GetElapsedTime(disconnectedAt).TotalSeconds;

    /// <summary>Assigns the player's new connection. Its encryption key will identify him when he returns.</summary>
    /// <param name="usedKey">The key of the player's last connection to this server, as sent by the client; empty if it has none.</param>
    public void Connect(Session session, string name, string usedKey) => (Session, Name, reconnectKeys) = (session, name, usedKey.Length == 0 ? [session.Secret] : [session.Secret, usedKey]);

    /// <summary>
    /// Invalidates the key that the client sent with its login. Called when it has received the answer, and won't send that key again. Otherwise,
    /// a copy of its data folder, which has the same key, could take over the player.
    /// </summary>
    public void ConfirmLogin()
    {
        if (reconnectKeys.Length > 1) reconnectKeys = [reconnectKeys[0]];
    }

    public void Disconnect() => (Session, disconnectedAt) = (null, Stopwatch.GetTimestamp());

    /// <summary>Whether a key identifies this player. Comparing takes constant time, so that keys can't be guessed by timing.</summary>
    public bool MatchesReconnectKey(string other) =>
        reconnectKeys.Any(key => CryptographicOperations.FixedTimeEquals(MemoryMarshal.AsBytes(key.AsSpan()), MemoryMarshal.AsBytes(other.AsSpan())));
}
