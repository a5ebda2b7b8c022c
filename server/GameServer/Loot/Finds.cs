using GameServer.Fights;
using GameServer.Messages;

namespace GameServer.Loot;

/// <summary>Chests and the prize wheel. Each player gets an item of his own from them, and again after a while.</summary>
internal sealed class Finds(World world, FightNumbers numbers)
{
    public void Open(Being being, uint id)
    {
        if (being.Character.IsDown || numbers.Finds.Values.FirstOrDefault(kind => kind.Id == id) is not { } kind) return;
        var (player, bag, chosen) = (being.Player!, being.Guest.Bag, Random.Shared.Next(kind.Holds.Length));
        bool isThere = kind.Spot is { } spot ? being.CanReach(spot, numbers.People.Hand) : being.Guest.IsBelow;
        bool finds = isThere && world.Now >= bag.NextFinds.GetValueOrDefault(id) && bag.TryAdd(numbers.Loot[kind.Holds[chosen]].Id, 1, numbers.Bag);
        if (finds)
        {
            bag.NextFinds[id] = world.Now + kind.Returns;
            player.Send(bag.News);
        }

        player.Send(new Find { Find_ = id, Held = finds ? (uint)chosen + 1 : 0 });
    }
}
