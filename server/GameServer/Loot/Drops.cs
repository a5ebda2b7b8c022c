using GameServer.Fights;
using GameServer.Messages;

namespace GameServer.Loot;

/// <summary>Dropped items: the loot of creatures and what players have laid down, until a player takes it or it disappears.</summary>
internal sealed class Drops(World world, CombatConfig config, Limits limits)
{
    /// <summary>Seconds in which only the owner sees an item and can take it, and seconds until it disappears.</summary>
    private const double OwnerOnlySeconds = 30, LifetimeSeconds = 120;

    /// <summary>Seconds between two checks of which players see each item.</summary>
    private const double VisibilityInterval = 0.5;

    private readonly List<DroppedItem> all = [];
    private double nextVisibilityUpdate;

    /// <summary>
    /// Drops the loot of a defeated creature, each item with its probability. The owner of each item is a random attacker in sight, if any,
    /// weighted by the damage dealt.
    /// </summary>
    public void DropLoot(Entity defeated, CreatureKind kind)
    {
        foreach (var (name, chance) in kind.Loot)
        {
            if (Random.Shared.NextSingle() >= chance) continue;
            var (sine, cosine) = MathF.SinCos(Random.Shared.NextSingle() * MathF.Tau);
            Add(defeated, new Vector2(sine, cosine), new Drop { Item = config.Items[name].Id, Count = 1, Owner = ChooseOwner(defeated)?.Id ?? 0 });
        }
    }

    /// <summary>
    /// Lays items from a player's inventory down in front of the player, for anyone to take. Ignored if too many items are in sight.
    /// </summary>
    public void DropItem(Entity entity, Thing thing)
    {
        if (entity.Character.IsDown || all.Count(lying => lying.Observers.IsVisibleTo(entity)) >= limits.MaxVisibleItems || !entity.PlayerRecord.Bag.TryTake(thing.Item, thing.Count)) return;
        Add(entity, PlaceMath.DirectionFromYaw(entity.Character.Place.Yaw), new Drop { Item = thing.Item, Count = thing.Count, LaidBy = entity.Id });
        entity.Session!.Send(entity.PlayerRecord.Bag.StateMessage);
    }

    public void PickUp(Entity entity, uint id)
    {
        if (all.Find(lying => lying.Drop.Drop_ == id) is not { } taken || !taken.Observers.Contains(entity)) return;
        if (!entity.CanReach(taken.Drop.Place.Spot, config.Players.InteractionRange, taken.InstanceId) || !entity.PlayerRecord.Bag.TryAdd(taken.Drop.Item, taken.Drop.Count, config.Bag)) return;
        Remove(taken, entity.Id);
        entity.Session!.Send(entity.PlayerRecord.Bag.StateMessage);
    }

    public void Update()
    {
        if (world.Now < nextVisibilityUpdate) return;
        nextVisibilityUpdate = world.Now + VisibilityInterval;
        foreach (var lying in all.ToArray())
        {
            // The lifetime begins again when the player of the instance returns.
            if (world.IsPaused(lying.InstanceId)) lying.DroppedAt = world.Now;
            if (world.Now > lying.DroppedAt + LifetimeSeconds) Remove(lying, 0);
            else UpdateVisibility(lying);
        }
    }

    private void Add(Entity from, Vector2 direction, Drop drop)
    {
        var place = from.Character.Place.Clone();
        (place.X, place.Z) = (place.X + direction.X, place.Z + direction.Y);
        (drop.Drop_, drop.Worth, drop.Place) = (world.CreateId(), config.Items.Values.First(kind => kind.Id == drop.Item).Rarity, place);
        all.Add(new DroppedItem(drop, from.InstanceId, new Observers(world, place.Spot, from.InstanceId, limits.SightRange)) { DroppedAt = world.Now });
        nextVisibilityUpdate = 0;
    }

    private static Entity? ChooseOwner(Entity defeated)
    {
        var fighters = defeated.CombatState.DamageByAttacker.Where(fighter => defeated.VisibleEntities.Contains(fighter.Key)).ToArray();
        int chosen = Random.Shared.Next(Math.Max(1, fighters.Sum(static fighter => fighter.Value)));
        return fighters.FirstOrDefault(fighter => (chosen -= fighter.Value) < 0).Key;
    }

    private void UpdateVisibility(DroppedItem lying)
    {
        var drop = lying.Drop;
        if (drop.Owner != 0 && world.Now > lying.DroppedAt + OwnerOnlySeconds)
        {
            drop.Owner = 0;
            lying.Observers.Reset();
        }

        lying.Observers.Update(drop, new Take { Drop = drop.Drop_ }, drop.Owner);
    }

    private void Remove(DroppedItem lying, uint by)
    {
        all.Remove(lying);
        lying.Observers.Send(new Take { Drop = lying.Drop.Drop_, Character = by });
    }

    private sealed record DroppedItem(Drop Drop, uint InstanceId, Observers Observers)
    {
        public double DroppedAt { get; set; }
    }
}
