using GameServer.Fights;
using GameServer.Messages;

namespace GameServer.Loot;

/// <summary>A player's inventory: the count of each item, by its id.</summary>
internal sealed class Bag
{
    private readonly Dictionary<uint, uint> things = [];

    /// <summary>Whether nothing was ever added: the player has not received the starting items yet.</summary>
    public bool IsNew { get; private set; } = true;

    /// <summary>The world time at which the shared cooldown of food and drink ends.</summary>
    public double NextMealAt { get; set; }

    /// <summary>The world time at which a chest is refilled for this player, by the chest's id. Only for chests that the player has opened.</summary>
    public Dictionary<uint, double> ChestCooldowns { get; } = [];

    public Messages.Bag StateMessage => new() { Things = { things.Select(static thing => new Thing { Item = thing.Key, Count = thing.Value }) } };

    public uint CountOf(uint item) => things.GetValueOrDefault(item);

    /// <summary>Adds items. Returns false, and adds none, if there are not enough free slots for all.</summary>
    public bool TryAdd(uint item, uint count, InventoryConfig room)
    {
        IsNew = false;
        long taken = things.Sum(thing => thing.Key == item ? 0 : SlotsFor(thing.Value)), now = things.GetValueOrDefault(item) + (long)count;
        if (taken + SlotsFor(now) > room.Slots) return false;
        things[item] = (uint)now;
        return true;

        long SlotsFor(long many) => (many + room.StackSize - 1) / room.StackSize;
    }

    /// <summary>Removes items. Returns false, and removes none, if there are fewer or the count is 0.</summary>
    public bool TryTake(uint item, uint count)
    {
        if (count == 0 || !things.TryGetValue(item, out uint all) || all < count) return false;
        if (all == count) things.Remove(item);
        else things[item] = all - count;
        return true;
    }
}
