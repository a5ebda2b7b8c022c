using GameServer.Fights;

namespace GameServer.Loot;

/// <summary>What people bring, and what it does to them who eat or drink it.</summary>
internal sealed class Pantry(World world, FightNumbers numbers)
{
    private readonly Dictionary<uint, int> heals = numbers.Loot.Values.ToDictionary(static kind => kind.Id, static kind => kind.Heals);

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
        if (heals.GetValueOrDefault(item) == 0 || !bag.TryTake(item, 1)) return;
        bag.NextMeal = world.Now + numbers.People.Meal;
        Combat.Heal(being, heals[item]);
        being.Player!.Send(bag.News);
    }
}
