using GameServer.Evenings;
using GameServer.Fights;
using GameServer.Messages;

namespace GameServer;

/// <summary>Lets players into the valley: who they are there, and where they come to stand.</summary>
internal sealed class Arrivals(World world, FightNumbers numbers, Entrances entrances)
{
    public Being LetIn(Session player, EnterWorld.Types.Entrance entrance)
    {
        if (entrance == EnterWorld.Types.Entrance.Back && player.Guest!.Before is { Left: { } left } before) return BringBack(before, player, left);
        uint id = world.CreateId(), health = (uint)numbers.People.Health;
        var place = entrance switch
        {
            EnterWorld.Types.Entrance.Watchtower => FindRoomAtTower(),
            EnterWorld.Types.Entrance.Road => PlaceAt(entrances.Road, id),
            _ => PlaceOnGreen(id),
        };
        return new Being(new Character { Id = id, Name = player.Guest!.Name, Place = place, Health = health, MostHealth = health }, player);
    }

    public Place PlaceOnGreen(uint id) => PlaceAt(entrances.Green, id);

    /// <summary>Who was away for a moment is as he was, but that he stands on his own feet. Who was cut off knows nothing of what lies around him any more.</summary>
    private static Being BringBack(Being before, Session player, Place place)
    {
        var being = before.Player == player ? before : new Being(before.Character, player);
        (being.Realm, being.Refuge) = (0, null);
        (being.Character.Name, being.Character.Place, being.Character.Speed, being.Character.Gait) = (player.Guest!.Name, place, 0, Gait.OnFoot);
        return being;
    }

    /// <summary>Newcomers stand in a circle, so that nobody stands in another.</summary>
    private static Place PlaceAt(Entrance entrance, uint id)
    {
        var (sine, cosine) = MathF.SinCos(id * 2.4f);
        var place = entrance.Place;
        (place.X, place.Z) = (place.X + (sine * 1.2f), place.Z + (cosine * 1.2f));
        return place;
    }

    /// <summary>At the tower the brow of the hill would hide some of a circle. Who comes up there stands to the left of friends who wait for him.</summary>
    private Place FindRoomAtTower()
    {
        var place = entrances.Watchtower.Place;
        for (int i = 0; i < 3 && world.Players.Any(other => other.Realm == 0 && Vector2.Distance(other.Spot, place.Spot) < 0.8f); i++)
            (place.X, place.Z) = place.Spot + (Places.WayOf(place.Yaw - 90) * 1.2f);
        return place;
    }
}
