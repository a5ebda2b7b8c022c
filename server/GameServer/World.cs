using GameServer.Messages;
using Google.Protobuf;

namespace GameServer;

/// <summary>All entities of the world and their areas of interest. Sends what an entity does to the players who see it.</summary>
/// <param name="sight">The radius of the area of interest, in metres.</param>
internal sealed class World(float sight)
{
    /// <summary>
    /// The factor on the radius for entities that are already visible: without this hysteresis, they would appear and disappear at its
    /// edge.
    /// </summary>
    private const float SightHysteresis = 1.1f;

    private readonly List<Entity> entities = [];
    private uint lastId;

    /// <summary>The time in seconds since the start of the world.</summary>
    public double Now { get; set; }

    public IReadOnlyList<Entity> Entities => entities;

    public IEnumerable<Entity> Players => entities.Where(static being => being.Session is not null);

    /// <summary>Returns a new id for an entity, an item or an instance.</summary>
    public uint CreateId() => ++lastId;

    /// <summary>Adds an entity to the world and to the areas of interest. A player's client has to be sent the entities nearby.</summary>
    public void Add(Entity being)
    {
        being.VisibleEntities.UnionWith(entities.Where(other => IsInSight(being, other)));
        foreach (var other in being.VisibleEntities) Show(being, other);
        entities.Add(being);
    }

    public void Remove(Entity being)
    {
        HideFromAll(being);
        entities.Remove(being);
    }

    /// <summary>Moves an entity to a private instance. Its client is not notified of the entities that it no longer sees.</summary>
    public void MoveToPrivateInstance(Entity being)
    {
        HideFromAll(being);
        being.InstanceId = CreateId();
    }

    /// <summary>Moves an entity and updates the areas of interest.</summary>
    public void MoveTo(Entity being, Place place)
    {
        being.Character.Place = place;
        foreach (var other in entities)
        {
            bool isInSight = IsInSight(being, other);
            if (isInSight == being.VisibleEntities.Contains(other)) continue;
            Action<Entity, Entity> change = isInSight ? Show : Hide;
            change(being, other);
            change(other, being);
        }
    }

    // ---- Broadcasts ------------------------------------------------------------------------------------------

    /// <summary>Sends a message to all players.</summary>
    public void Broadcast(IMessage message) => Broadcast(entities, message);

    /// <summary>Sends a message to all players who see an entity.</summary>
    public static void BroadcastToOthers(Entity being, IMessage message) => Broadcast(being.VisibleEntities, message);

    /// <summary>Sends a message to all players who see an entity, and to its own player.</summary>
    public static void BroadcastAround(Entity being, IMessage message) => Broadcast(being.VisibleEntities.Append(being), message);

    private static void Broadcast(IEnumerable<Entity> beings, IMessage message)
    {
        Packet? packet = null;
        foreach (var being in beings) being.Session?.Send(packet ??= new Packet(message));
    }

    // ---- Areas of interest -----------------------------------------------------------------------------------

    private static void Show(Entity being, Entity viewer)
    {
        viewer.VisibleEntities.Add(being);
        viewer.Session?.Send(new Appear { Character = being.Character });
    }

    private static void Hide(Entity being, Entity viewer)
    {
        viewer.VisibleEntities.Remove(being);
        viewer.Session?.Send(new Leave { Character = being.Id });
    }

    private static void HideFromAll(Entity being)
    {
        foreach (var other in being.VisibleEntities) Hide(being, other);
        being.VisibleEntities.Clear();
    }

    private bool IsInSight(Entity being, Entity other) =>
        being != other && being.InstanceId == other.InstanceId && (being.Session ?? other.Session) is not null
        && being.Character.Place.DistanceTo(other.Character.Place) < sight * (being.VisibleEntities.Contains(other) ? SightHysteresis : 1);
}
