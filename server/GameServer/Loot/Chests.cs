using GameServer.Fights;
using GameServer.Messages;

namespace GameServer.Loot;

/// <summary>Chests and the prize wheel. Each player gets an item of his own from them, and again after a while.</summary>
internal sealed class Chests(World world, CombatConfig numbers)
{
    public void Open(Entity being, uint id)
    {
        if (being.Character.IsDown || numbers.Chests.Values.FirstOrDefault(kind => kind.Id == id) is not { } kind) return;
        var (player, bag, chosen) = (being.Session!, being.PlayerRecord.Bag, Random.Shared.Next(kind.Items.Length));
        bool isThere = kind.Spot is { } spot ? being.CanReach(spot, numbers.Players.InteractionRange) : being.PlayerRecord.IsInVaults;
        bool finds = isThere && world.Now >= bag.ChestCooldowns.GetValueOrDefault(id) && bag.TryAdd(numbers.Items[kind.Items[chosen]].Id, 1, numbers.Bag);
        if (finds)
        {
            bag.ChestCooldowns[id] = world.Now + kind.RefillSeconds;
            player.Send(bag.StateMessage);
        }

        player.Send(new Find { Find_ = id, Held = finds ? (uint)chosen + 1 : 0 });
    }
}
