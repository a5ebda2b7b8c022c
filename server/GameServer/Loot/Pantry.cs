using GameServer.Fights;

namespace GameServer.Loot;

/// <summary>What people bring, and what it does to them who eat or drink it.</summary>
internal sealed class Pantry(World world, Combat combat, FightNumbers numbers)
{
    private readonly Dictionary<uint, Fights.Loot> meals = numbers.Loot.Values.Where(static kind => kind.Heals > 0).ToDictionary(static kind => kind.Id);

    /// <summary>Tells a player what he has. Newcomers have something with them.</summary>
    public void Welcome(Being being)
    {
        if (being.Guest.Bag.IsNew) Provide(being);
        else being.Player!.Send(being.Guest.Bag.News);
    }

    /// <summary>Gives a player what he lacks of all that newcomers bring. Who has fallen would else come back with less than he first had.</summary>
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
