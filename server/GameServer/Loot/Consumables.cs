using GameServer.Fights;

namespace GameServer.Loot;

/// <summary>The starting items of players, and the use of food and drink.</summary>
internal sealed class Consumables(World world, Combat combat, CombatConfig config)
{
    private readonly Dictionary<uint, Fights.ItemKind> meals = config.Items.Values.Where(static kind => kind.Healing > 0).ToDictionary(static kind => kind.Id);

    /// <summary>Sends a player his inventory. New players get the starting items first.</summary>
    public void SendInventory(Entity entity)
    {
        if (entity.PlayerRecord.Bag.IsNew) RefillStartingItems(entity);
        else entity.Session!.Send(entity.PlayerRecord.Bag.StateMessage);
    }

    /// <summary>Adds the starting items that a player lacks, and sends the inventory.</summary>
    public void RefillStartingItems(Entity entity)
    {
        var bag = entity.PlayerRecord.Bag;
        foreach (var (name, count) in config.Players.StartingItems)
        {
            uint item = config.Items[name].Id, has = bag.CountOf(item);
            if (has < count) bag.TryAdd(item, count - has, config.Bag);
        }

        entity.Session!.Send(bag.StateMessage);
    }

    public void Use(Entity entity, uint item)
    {
        var bag = entity.PlayerRecord.Bag;
        if (entity.Character.IsDown || entity.Character.Health == entity.Character.MostHealth || world.Now + Entity.LatencyAllowance < bag.NextMealAt) return;
        if (!meals.TryGetValue(item, out var meal) || !bag.TryTake(item, 1)) return;
        bag.NextMealAt = Math.Max(world.Now, bag.NextMealAt) + config.Players.MealCooldown;
        Combat.Heal(entity, meal.Healing);
        combat.ApplyBuff(entity, meal.Buff);
        entity.Session!.Send(bag.StateMessage);
    }
}
