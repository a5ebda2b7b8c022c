using GameServer.Fights;

namespace GameServer.Loot;

/// <summary>The starting items of players, and the use of food and drink.</summary>
internal sealed class Consumables(World world, Combat combat, CombatConfig numbers)
{
    private readonly Dictionary<uint, Fights.ItemKind> meals = numbers.Items.Values.Where(static kind => kind.Healing > 0).ToDictionary(static kind => kind.Id);

    /// <summary>Sends a player his inventory. New players get the starting items first.</summary>
    public void SendInventory(Entity being)
    {
        if (being.PlayerRecord.Bag.IsNew) GiveStarterItems(being);
        else being.Session!.Send(being.PlayerRecord.Bag.StateMessage);
    }

    /// <summary>
    /// Refills a player's starting items, also after a defeat: otherwise he would begin the next attempt with less than the first one.
    /// </summary>
    public void GiveStarterItems(Entity being)
    {
        var bag = being.PlayerRecord.Bag;
        foreach (var (name, count) in numbers.Players.StartingItems)
        {
            uint item = numbers.Items[name].Id, has = bag.CountOf(item);
            if (has < count) bag.TryAdd(item, count - has, numbers.Bag);
        }

        being.Session!.Send(bag.StateMessage);
    }

    public void Use(Entity being, uint item)
    {
        var bag = being.PlayerRecord.Bag;
        if (being.Character.IsDown || being.Character.Health == being.Character.MostHealth || world.Now < bag.NextMealAt) return;
        if (!meals.TryGetValue(item, out var meal) || !bag.TryTake(item, 1)) return;
        bag.NextMealAt = world.Now + numbers.Players.MealCooldown;
        Combat.Heal(being, meal.Healing);
        combat.ApplyBuff(being, meal.Buff);
        being.Session!.Send(bag.StateMessage);
    }
}
