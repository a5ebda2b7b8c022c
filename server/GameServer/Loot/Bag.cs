using GameServer.Fights;
using GameServer.Messages;

namespace GameServer.Loot;

/// <summary>What a player has: so many of each thing, by its number.</summary>
internal sealed class Bag
{
    private readonly Dictionary<uint, uint> things = [];

    /// <summary>Nobody has put anything in yet.</summary>
    public bool IsNew { get; private set; } = true;

    /// <summary>When the last meal is over.</summary>
    public double NextMeal { get; set; }

    /// <summary>When each chest that the player has opened holds something for him again, by its number.</summary>
    public Dictionary<uint, double> NextFinds { get; } = [];

    public Messages.Bag News => new() { Things = { things.Select(static thing => new Thing { Item = thing.Key, Count = thing.Value }) } };

    public uint CountOf(uint item) => things.GetValueOrDefault(item);

    /// <summary>Puts something in. False when the places don't suffice.</summary>
    public bool TryAdd(uint item, uint count, BagNumbers room)
    {
        IsNew = false;
        long taken = things.Sum(thing => thing.Key == item ? 0 : PlacesFor(thing.Value)), now = things.GetValueOrDefault(item) + (long)count;
        if (taken + PlacesFor(now) > room.Places) return false;
        things[item] = (uint)now;
        return true;

        long PlacesFor(long many) => (many + room.Most - 1) / room.Most;
    }

    /// <summary>Takes something out. False when there is not so much of it.</summary>
    public bool TryTake(uint item, uint count)
    {
        if (count == 0 || !things.TryGetValue(item, out uint all) || all < count) return false;
        if (all == count) things.Remove(item);
        else things[item] = all - count;
        return true;
    }
}
