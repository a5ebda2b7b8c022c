using GameServer.Evenings;
using GameServer.Fights;
using GameServer.Messages;

namespace GameServer;

/// <summary>Creates the entities of players, and chooses their spawn points in the valley.</summary>
internal sealed class PlayerSpawner(World world, CombatConfig config, Entrances entrances)
{
    public Entity Spawn(Session session, EnterWorld.Types.Entrance entrance)
    {
        if (entrance == EnterWorld.Types.Entrance.Back && session.PlayerRecord!.LastEntity is { ExitPlace: { } exitPlace } lastEntity) return Restore(lastEntity, session, exitPlace);
        uint id = world.CreateId(), health = (uint)config.Players.Health;
        var place = entrance switch
        {
            EnterWorld.Types.Entrance.Watchtower => ChooseTowerSpawnPoint(),
            EnterWorld.Types.Entrance.Road => ChooseSpawnPoint(entrances.Road, id),
            _ => ChooseGreenSpawnPoint(id),
        };
        return new Entity(new Character { Id = id, Name = session.PlayerRecord!.Name, Place = place, Health = health, MostHealth = health }, session);
    }

    public Place ChooseGreenSpawnPoint(uint id) => ChooseSpawnPoint(entrances.Green, id);

    /// <summary>
    /// Returns the entity with which a player comes back to the valley or to a private instance, on foot and with unchanged health. After a
    /// reconnect, it is a new one with the same character, since an entity belongs to one session.
    /// </summary>
    public static Entity Restore(Entity lastEntity, Session session, Place place, uint instanceId = 0)
    {
        var entity = lastEntity.Session == session ? lastEntity : new Entity(lastEntity.Character, session) { ExitPlace = lastEntity.ExitPlace };
        (entity.InstanceId, entity.RespawnPlace) = (instanceId, null);
        (entity.Character.Name, entity.Character.Place, entity.Character.Speed, entity.Character.Gait) = (session.PlayerRecord!.Name, place, 0, Gait.OnFoot);
        return entity;
    }

    /// <summary>
    /// Returns a spawn point on a circle around an entrance. The id determines the angle, so that players don't stand in each other.
    /// </summary>
    private static Place ChooseSpawnPoint(Entrance entrance, uint id)
    {
        var (sine, cosine) = MathF.SinCos(id * 2.4f);
        var place = entrance.Place;
        (place.X, place.Z) = (place.X + (sine * 1.2f), place.Z + (cosine * 1.2f));
        return place;
    }

    /// <summary>Returns a spawn point at the watchtower. Players stand in a row: the brow of the hill would hide part of a circle.</summary>
    private Place ChooseTowerSpawnPoint()
    {
        var place = entrances.Watchtower.Place;
        for (int i = 0; i < 3 && world.Players.Any(other => other.InstanceId == 0 && Vector2.Distance(other.Spot, place.Spot) < 0.8f); i++)
            (place.X, place.Z) = place.Spot + (PlaceMath.DirectionFromYaw(place.Yaw - 90) * 1.2f);
        return place;
    }
}
