using GameServer.Fights;
using GameServer.Messages;

namespace GameServer;

/// <summary>An entity of the world: a player or a creature.</summary>
/// <param name="player">The session that controls the entity; null for a creature.</param>
internal sealed class Entity(Character character, Session? player = null)
{
    /// <summary>The client latency, in seconds, that checks of distances and cooldowns tolerate.</summary>
    public const float LatencyAllowance = 0.25f;

    /// <summary>The maximum time between two position reports of a moving player, in seconds: that of hero.lua and a frame.</summary>
    private const float MaxReportInterval = 0.25f;

    /// <summary>The speed of a running player in m/s, as in hero.lua.</summary>
    private const float RunSpeed = 5;

    /// <summary>The part of the entity's state that is sent to clients.</summary>
    public Character Character => character;

    public uint Id => character.Id;

    public Session? Session => player;

    /// <summary>The other entities in this entity's area of interest. Visibility is mutual, and creatures don't see each other.</summary>
    public HashSet<Entity> VisibleEntities { get; } = [];

    /// <summary>
    /// The id of the instance that the entity is in: 0 for the shared valley, any other for one that is private to a player. Only entities in
    /// the same instance see each other.
    /// </summary>
    public uint InstanceId { get; set; }

    /// <summary>The position at which the player last left the valley or disconnected there; null before that.</summary>
    public Place? ExitPlace { get; set; }

    /// <summary>The world time until which a revived player takes no damage: the hazard that defeated him may still be there.</summary>
    public double InvulnerableUntil { get; set; }

    /// <summary>Whether the server still accepts a defeated player's final position: the client moved on until it received the defeat.</summary>
    public bool MayReportFinalPosition { get; set; }

    /// <summary>Where a defeated player respawns in the vaults; null in the valley, where players respawn on the village green.</summary>
    public Place? RespawnPlace { get; set; }

    /// <summary>The active buffs. A reconnect ends them, since it creates a new entity.</summary>
    public List<Fights.Buff> Buffs { get; } = [];

    public CombatState CombatState { get; } = player?.PlayerRecord?.CombatState ?? new();

    /// <summary>The player's record. Not to be used for creatures, which have none.</summary>
    public PlayerRecord PlayerRecord { get; } = player?.PlayerRecord!;

    /// <summary>The position on the ground plane (x and z). Combat ignores heights, except that creatures don't reach players high above them.</summary>
    public Vector2 Spot => character.Place.Spot;

    /// <summary>The distance in metres that a player covers within <see cref="LatencyAllowance"/> at the current speed; 0 for a creature.</summary>
    public float LatencyDistance => player is null ? 0 : character.Speed * LatencyAllowance;

    /// <summary>
    /// How far a player can have moved since his last report when he sees what happens now, in metres. Depends on his round-trip time. A player who
    /// stands reports at once when he moves.
    /// </summary>
    public float UnreportedDistance => MathF.Max(character.Speed, RunSpeed) * ((player?.RoundTripTime ?? 0) + (character.Speed > 0 ? MaxReportInterval : 0));

    public float DistanceTo(Entity other) => Vector2.Distance(Spot, other.Spot);

    /// <summary>
    /// Whether the entity can interact with something at a position: it isn't defeated, is in the same instance, and near enough, allowing
    /// for latency.
    /// </summary>
    public bool CanReach(Vector2 spot, float distance, uint instanceId = 0) => !character.IsDown && InstanceId == instanceId && Vector2.Distance(Spot, spot) <= distance + LatencyDistance;
}
