using GameServer.Fights;
using GameServer.Messages;

namespace GameServer.Loot;

/// <summary>A player's inventory: the count of each item, by its id.</summary>
internal sealed class Bag
{
    private readonly Dictionary<uint, uint> things = [];

    /// <summary>Whether the inventory has never been filled.</summary>
    public bool IsNew { get; private set; } = true;

    /// <summary>When the cooldown of food and drink ends.</summary>
    public double NextMealAt { get; set; }

    /// <summary>When each opened chest is refilled for this player, by its id.</summary>
    public Dictionary<uint, double> ChestCooldowns { get; } = [];

    public Messages.Bag StateMessage => new() { Things = { things.Select(static thing => new Thing { Item = thing.Key, Count = thing.Value }) } };

    public uint CountOf(uint item) => things.GetValueOrDefault(item);

    /// <summary>Adds items. Returns false if there are not enough free slots.</summary>
    public bool TryAdd(uint item, uint count, InventoryConfig room)
    {
        IsNew = false;
        long taken = things.Sum(thing => thing.Key == item ? 0 : PlacesFor(thing.Value)), now = things.GetValueOrDefault(item) + (long)count;
        if (taken + PlacesFor(now) > room.Slots) return false;
        things[item] = (uint)now;
        return true;

        long PlacesFor(long many) => (many + room.StackSize - 1) / room.StackSize;
    }

    /// <summary>Removes items. Returns false if there are not enough of them.</summary>
    public bool TryTake(uint item, uint count)
    {
        if (count == 0 || !things.TryGetValue(item, out uint all) || all < count) return false;
        if (all == count) things.Remove(item);
        else things[item] = all - count;
        return true;
    }
}
