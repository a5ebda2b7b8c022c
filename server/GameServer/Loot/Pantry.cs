using GameServer.Fights;

namespace GameServer.Loot;

/// <summary>What people bring, and what it does to them who eat or drink it.</summary>
internal sealed class Pantry(World world, Combat combat, FightNumbers numbers)
{
    private readonly Dictionary<uint, Fights.Loot> meals = numbers.Loot.Values.Where(static kind => kind.Heals > 0).ToDictionary(static kind => kind.Id);

    /// <summary>Tells a player what he has. Newcomers have something with them.</summary>
    public void Welcome(Being being)
    {
        var bag = being.Guest.Bag;
        if (bag.IsNew)
            foreach (var (name, count) in numbers.People.Brings) bag.TryAdd(numbers.Loot[name].Id, count, numbers.Bag);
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
