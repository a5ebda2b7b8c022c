using GameServer.Fights;
using GameServer.Messages;

namespace GameServer.Loot;

/// <summary>Chests, and the prize wheel of the vaults: each gives a random item, with a separate cooldown for every player.</summary>
internal sealed class Chests(World world, CombatConfig config)
{
    public void Open(Entity entity, uint id)
    {
        if (entity.Character.IsDown || config.Chests.Values.FirstOrDefault(kind => kind.Id == id) is not { } kind) return;
        var (player, bag, chosen) = (entity.Session!, entity.PlayerRecord.Bag, Random.Shared.Next(kind.Items.Length));
        bool isThere = kind.Spot is { } spot ? entity.CanReach(spot, config.Players.InteractionRange) : entity.PlayerRecord.IsInVaults;
        bool finds = isThere && world.Now >= bag.ChestCooldowns.GetValueOrDefault(id) && bag.TryAdd(config.Items[kind.Items[chosen]].Id, 1, config.Bag);
        if (finds)
        {
            bag.ChestCooldowns[id] = world.Now + kind.RefillSeconds;
            player.Send(bag.StateMessage);
        }

        player.Send(new Find { Find_ = id, Held = finds ? (uint)chosen + 1 : 0 });
    }
}
