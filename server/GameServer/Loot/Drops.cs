using GameServer.Fights;
using GameServer.Messages;

namespace GameServer.Loot;

/// <summary>Dropped items: the loot of creatures and what players have laid down, until a player takes it or it disappears.</summary>
internal sealed class Drops(World world, FightNumbers numbers, Limits limits)
{
    /// <summary>Seconds in which only the owner can take an item, and seconds until it disappears.</summary>
    private const double Owned = 30, Lies = 120;

    /// <summary>Seconds between two updates of who sees which item.</summary>
    private const double Interval = 0.5;

    private readonly List<Lying> all = [];
    private double nextLook;

    /// <summary>
    /// Drops the loot of a defeated creature. The owner of each item is one of the attackers, with a probability proportional to the damage
    /// dealt.
    /// </summary>
    public void Leave(Being fallen, CreatureKind kind)
    {
        foreach (var (name, chance) in kind.Leaves)
        {
            if (Random.Shared.NextSingle() >= chance) continue;
            var (sine, cosine) = MathF.SinCos(Random.Shared.NextSingle() * MathF.Tau);
            Add(fallen, new Vector2(sine, cosine), new Drop { Item = numbers.Loot[name].Id, Count = 1, Owner = ChooseOwner(fallen)?.Id ?? 0 });
        }
    }

    /// <summary>Lets a player lay down items in front of him, for anyone to take.</summary>
    public void LayDown(Being being, Thing thing)
    {
        if (being.Character.IsDown || all.Count(lying => lying.Onlookers.IsInSightOf(being)) >= limits.MostLying || !being.Guest.Bag.TryTake(thing.Item, thing.Count)) return;
        Add(being, Places.WayOf(being.Character.Place.Yaw), new Drop { Item = thing.Item, Count = thing.Count, LaidBy = being.Id });
        being.Player!.Send(being.Guest.Bag.News);
    }

    public void Take(Being being, uint id)
    {
        if (all.Find(lying => lying.Drop.Drop_ == id) is not { } taken || !taken.Onlookers.Contains(being)) return;
        if (!being.CanReach(taken.Drop.Place.Spot, numbers.People.Hand, taken.Realm) || !being.Guest.Bag.TryAdd(taken.Drop.Item, taken.Drop.Count, numbers.Bag)) return;
        Remove(taken, being.Id);
        being.Player!.Send(being.Guest.Bag.News);
    }

    public void Update()
    {
        if (world.Now < nextLook) return;
        nextLook = world.Now + Interval;
        foreach (var lying in all.ToArray())
        {
            if (world.Now > lying.Since + Lies) Remove(lying, 0);
            else Show(lying);
        }
    }

    private void Add(Being from, Vector2 way, Drop drop)
    {
        var place = from.Character.Place.Clone();
        (place.X, place.Z) = (place.X + way.X, place.Z + way.Y);
        (drop.Drop_, drop.Worth, drop.Place) = (world.CreateId(), numbers.Loot.Values.First(kind => kind.Id == drop.Item).Worth, place);
        all.Add(new Lying(drop, from.Realm, world.Now, new Onlookers(world, place.Spot, from.Realm, limits.Sight)));
        nextLook = 0;
    }

    private static Being? ChooseOwner(Being fallen)
    {
        var fighters = fallen.Fighter.HarmedBy.Where(fighter => fallen.Near.Contains(fighter.Key)).ToArray();
        int chosen = Random.Shared.Next(Math.Max(1, fighters.Sum(static fighter => fighter.Value)));
        return fighters.FirstOrDefault(fighter => (chosen -= fighter.Value) < 0).Key;
    }

    private void Show(Lying lying)
    {
        var drop = lying.Drop;
        if (drop.Owner != 0 && world.Now > lying.Since + Owned)
        {
            drop.Owner = 0;
            lying.Onlookers.Forget();
        }

        lying.Onlookers.Look(drop, new Take { Drop = drop.Drop_ }, drop.Owner);
    }

    private void Remove(Lying lying, uint by)
    {
        all.Remove(lying);
        lying.Onlookers.Tell(new Take { Drop = lying.Drop.Drop_, Character = by });
    }

    private sealed record Lying(Drop Drop, uint Realm, double Since, Onlookers Onlookers);
}
