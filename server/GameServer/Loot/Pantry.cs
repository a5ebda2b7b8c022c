using GameServer.Fights;

namespace GameServer.Loot;

/// <summary>The starting items of players, and the use of food and drink.</summary>
internal sealed class Pantry(World world, Combat combat, FightNumbers numbers)
{
    private readonly Dictionary<uint, Fights.Loot> meals = numbers.Loot.Values.Where(static kind => kind.Heals > 0).ToDictionary(static kind => kind.Id);

    /// <summary>Sends a player his inventory. New players get the starting items first.</summary>
    public void Welcome(Being being)
    {
        if (being.Guest.Bag.IsNew) Provide(being);
        else being.Player!.Send(being.Guest.Bag.News);
    }

    /// <summary>
    /// Refills a player's starting items, also after a defeat: otherwise he would begin the next attempt with less than the first one.
    /// </summary>
    public void Provide(Being being)
    {
        var bag = being.Guest.Bag;
        foreach (var (name, count) in numbers.People.Brings)
        {
            uint item = numbers.Loot[name].Id, has = bag.CountOf(item);
            if (has < count) bag.TryAdd(item, count - has, numbers.Bag);
        }

        being.Player!.Send(bag.News);
    }

    public void Use(Being being, uint item)
    {
        var bag = being.Guest.Bag;
        if (being.Character.IsDown || being.Character.Health == being.Character.MostHealth || world.Now < bag.NextMeal) return;
        if (!meals.TryGetValue(item, out var meal) || !bag.TryTake(item, 1)) return;
        bag.NextMeal = world.Now + numbers.People.Meal;
        Combat.Heal(being, meal.Heals);
        combat.Give(being, meal.Gives);
        being.Player!.Send(bag.News);
    }
}
