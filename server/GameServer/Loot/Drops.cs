using GameServer.Fights;
using GameServer.Messages;

namespace GameServer.Loot;

/// <summary>What fallen creatures leave and players lay down, until somebody takes it up.</summary>
internal sealed class Drops(World world, FightNumbers numbers, Limits limits)
{
    /// <summary>So long it is for its owner alone, and so long it lies there at all, in seconds.</summary>
    private const double Owned = 30, Lies = 120;

    /// <summary>Seconds between two looks at who sees what.</summary>
    private const double Interval = 0.5;

    private readonly List<Lying> all = [];
    private double nextLook;

    /// <summary>Lays down what a fallen creature leaves, each thing for one of those who have fought it: for the strongest more often.</summary>
    public void Leave(Being fallen, CreatureKind kind)
    {
        foreach (var (name, chance) in kind.Leaves)
        {
            if (Random.Shared.NextSingle() >= chance) continue;
            var (sine, cosine) = MathF.SinCos(Random.Shared.NextSingle() * MathF.Tau);
            Add(fallen, new Vector2(sine, cosine), new Drop { Item = numbers.Loot[name].Id, Count = 1, Owner = ChooseOwner(fallen)?.Id ?? 0 });
        }
    }

    /// <summary>A player leaves something before his feet, for anybody.</summary>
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
