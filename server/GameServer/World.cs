using GameServer.Messages;
using Google.Protobuf;

namespace GameServer;

/// <summary>All entities of the world and their areas of interest. Sends what an entity does to the players who see it.</summary>
/// <param name="sight">The radius of the area of interest, in metres.</param>
/// <param name="playerRecords">The players who are connected, or were recently and may return.</param>
internal sealed class World(float sight, IReadOnlyList<PlayerRecord> playerRecords)
{
    /// <summary>
    /// The factor on the sight radius for entities that are already visible. This hysteresis keeps entities at the edge from flickering.
    /// </summary>
    private const float SightHysteresis = 1.1f;

    private readonly List<Entity> entities = [];
    private uint lastId;

    /// <summary>The world time: seconds since the start of the world.</summary>
    public double Now { get; set; }

    public IReadOnlyList<Entity> Entities => entities;

    public IEnumerable<Entity> Players => entities.Where(static entity => entity.Session is not null);

    /// <summary>Returns a new id for an entity, a swarm, a dropped item or an instance.</summary>
    public uint CreateId() => ++lastId;

    /// <summary>Adds an entity, and sends it to the players nearby. The caller sends the entities nearby to the new entity's own player.</summary>
    public void Add(Entity entity)
    {
        entity.VisibleEntities.UnionWith(entities.Where(other => IsInSight(entity, other)));
        foreach (var other in entity.VisibleEntities) Show(entity, other);
        entities.Add(entity);
    }

    public void Remove(Entity entity)
    {
        HideFromAll(entity);
        entities.Remove(entity);
    }

    /// <summary>Moves an entity to a new private instance and hides it from all others. The others aren't hidden from its own client.</summary>
    public void MoveToPrivateInstance(Entity entity)
    {
        HideFromAll(entity);
        entity.InstanceId = CreateId();
    }

    /// <summary>Whether a private instance waits for its player, who was disconnected in it and may still return.</summary>
    public bool IsPaused(uint instanceId) =>
        instanceId != 0 && playerRecords.Any(player => player.Session?.Entity is null && player.LastEntity?.InstanceId == instanceId);

    /// <summary>
    /// Moves an entity, and notifies clients of entities that come into sight or leave it. The caller broadcasts the movement itself.
    /// </summary>
    public void MoveTo(Entity entity, Place place)
    {
        entity.Character.Place = place;
        foreach (var other in entities)
        {
            bool isInSight = IsInSight(entity, other);
            if (isInSight == entity.VisibleEntities.Contains(other)) continue;
            Action<Entity, Entity> change = isInSight ? Show : Hide;
            change(entity, other);
            change(other, entity);
        }
    }

    // ---- Broadcasts ------------------------------------------------------------------------------------------

    /// <summary>Sends a message to all players.</summary>
    public void Broadcast(IMessage message) => Broadcast(entities, message);

    /// <summary>Sends a message to all other players who see an entity.</summary>
    public static void BroadcastToOthers(Entity entity, IMessage message) => Broadcast(entity.VisibleEntities, message);

    /// <summary>Sends a message to all players who see an entity, and to its own player.</summary>
    public static void BroadcastAround(Entity entity, IMessage message) => Broadcast(entity.VisibleEntities.Append(entity), message);

    private static void Broadcast(IEnumerable<Entity> entities, IMessage message)
    {
        Packet? packet = null;
        foreach (var entity in entities) entity.Session?.Send(packet ??= new Packet(message));
    }

    // ---- Areas of interest -----------------------------------------------------------------------------------

    private static void Show(Entity entity, Entity viewer)
    {
        viewer.VisibleEntities.Add(entity);
        viewer.Session?.Send(new Appear { Character = entity.Character });
    }

    private static void Hide(Entity entity, Entity viewer)
    {
        viewer.VisibleEntities.Remove(entity);
        viewer.Session?.Send(new Leave { Character = entity.Id });
    }

    private static void HideFromAll(Entity entity)
    {
        foreach (var other in entity.VisibleEntities) Hide(entity, other);
        entity.VisibleEntities.Clear();
    }

    private bool IsInSight(Entity entity, Entity other) =>
        entity != other && entity.InstanceId == other.InstanceId && (entity.Session ?? other.Session) is not null
        && entity.Character.Place.DistanceTo(other.Character.Place) < sight * (entity.VisibleEntities.Contains(other) ? SightHysteresis : 1);
}
