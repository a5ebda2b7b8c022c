using GameServer.Fights;
using GameServer.Messages;

namespace GameServer;

/// <summary>An entity of the world: a player or a creature.</summary>
/// <param name="player">The session that controls the entity; null for a creature.</param>
internal sealed class Entity(Character character, Session? player = null)
{
    /// <summary>The tolerated latency of players, in seconds.</summary>
    public const float LatencyAllowance = 0.25f;

    /// <summary>The state that is sent to clients.</summary>
    public Character Character => character;

    public uint Id => character.Id;

    public Session? Session => player;

    /// <summary>The entities in its area of interest, which is mutual. Creatures don't see each other.</summary>
    public HashSet<Entity> VisibleEntities { get; } = [];

    /// <summary>
    /// The id of its instance. Entities only see others in the same one. 0 is the shared valley; any other is private to one player.
    /// </summary>
    public uint InstanceId { get; set; }

    /// <summary>The position at which it left the valley; null before that.</summary>
    public Place? ExitPlace { get; set; }

    /// <summary>The end of the invulnerability after a revive, so that the entity survives the hazard in which it still stands.</summary>
    public double InvulnerableUntil { get; set; }

    /// <summary>Whether the client of a defeated player may still report one position, where he came to lie: it was ahead of the server.</summary>
    public bool MayReportDefeat { get; set; }

    /// <summary>The respawn point after giving up; null for the green.</summary>
    public Place? RespawnPlace { get; set; }

    /// <summary>The active buffs. They end when the entity is removed.</summary>
    public List<Fights.Buff> Buffs { get; } = [];

    public CombatState CombatState { get; } = player?.PlayerRecord?.CombatState ?? new();

    /// <summary>The player's record. Only players' entities have one.</summary>
    public PlayerRecord PlayerRecord { get; } = player?.PlayerRecord!;

    /// <summary>The position on the ground plane. Combat ignores heights.</summary>
    public Vector2 Spot => character.Place.Spot;

    /// <summary>The distance that a moving player covers within the tolerated latency, in metres.</summary>
    public float LatencyDistance => player is null ? 0 : character.Speed * LatencyAllowance;

    public float DistanceTo(Entity other) => Vector2.Distance(Spot, other.Spot);

    /// <summary>Whether the entity can interact at a position: it isn't defeated, and is near enough and in the same instance.</summary>
    public bool CanReach(Vector2 spot, float distance, uint realm = 0) => !character.IsDown && InstanceId == realm && Vector2.Distance(Spot, spot) <= distance + LatencyDistance;
}
