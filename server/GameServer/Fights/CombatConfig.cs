/*
 * Holds the definitions of skills, buffs, creatures, swarms, items and chests, each in a
 * dictionary by name, along with the settings for players and their bags. Entries refer to each
 * other by name, while messages to clients carry the numeric ids. Load therefore hands Check to
 * ConfigFile.Load, to compare the names with the dictionaries they point into and to examine ids
 * and positions. Combat relies on this when it looks up names during a fight.
 */
using System.Text.Json.Serialization;
using GameServer.Creatures;

namespace GameServer.Fights;

/// <summary>The configuration of combat, shared with the scripts. The fields are explained in game/scripts/cfg/fights.json.</summary>
internal sealed record CombatConfig(PlayerConfig Players, InventoryConfig Bag, Dictionary<string, Skill> Skills, Dictionary<string, BuffKind> Buffs, Dictionary<string, CreatureKind> Creatures, Dictionary<string, SwarmKind> Swarms, Dictionary<string, ItemKind> Items, Dictionary<string, ChestConfig> Chests)
{
    /// <inheritdoc cref="ConfigFile.Load"/>
    public static CombatConfig Load(string? folder = null) => ConfigFile.Load<CombatConfig>(folder, "fights.json", static (config, errors) => config.Check(errors));

    private void Check(ConfigErrors errors)
    {
        errors.CheckNames("players.startingItems", Players.StartingItems.Keys, "item", Items.Keys);
        if (Bag.StackSize == 0) errors.Add("bag.stackSize", "it has to be 1 or more.");
        // Combat.ApplyBuff indexes Buffs directly, so an unknown name would throw in the middle of
        // a fight.
        foreach (var (name, skill) in Skills) errors.CheckNames($"skills.{name}.buff", NamesIn(skill.Buff), "buff", Buffs.Keys);
        foreach (var (name, kind) in Items) errors.CheckNames($"items.{name}.buff", NamesIn(kind.Buff), "buff", Buffs.Keys);
        errors.CheckNames("creatures", [CreatureManager.BossName], "creature", Creatures.Keys);
        foreach (var (name, kind) in Creatures)
        {
            // Combat gives players the skills that no creature lists in any phase. A misspelt name
            // here would thus also leave the intended skill open to players.
            errors.CheckNames($"creatures.{name}.skills", kind.Skills, "skill", Skills.Keys);
            errors.CheckNames($"creatures.{name}.phases", (kind.Phases ?? []).SelectMany(static phase => phase.Skills), "skill", Skills.Keys);
            errors.CheckNames($"creatures.{name}.loot", kind.Loot.Keys, "item", Items.Keys);
            foreach (float[] spot in kind.SpawnPoints) errors.CheckSpot($"creatures.{name}.spawnPoints", spot);
        }

        foreach (var (name, kind) in Swarms) errors.CheckSpot($"swarms.{name}.center", kind.Center);
        foreach (var (name, kind) in Chests)
        {
            errors.CheckNames($"chests.{name}.items", kind.Items, "item", Items.Keys);
            if (kind.At is not null) errors.CheckSpot($"chests.{name}.at", kind.At);
            if (kind.Items.Length == 0) errors.Add($"chests.{name}.items", "it needs at least one item.");
        }

        // Combat keys the players' skills by id, where a duplicate would throw, and CombatState
        // keeps cooldowns by id.
        errors.CheckIds(Skills.Select(static one => ($"skills.{one.Key}", one.Value.Id)));
        errors.CheckIds(Buffs.Select(static one => ($"buffs.{one.Key}", one.Value.Id)));
        // Both are ids of models.
        errors.CheckIds(Creatures.Select(static one => ($"creatures.{one.Key}", one.Value.Id)).Concat(Swarms.Select(static one => ($"swarms.{one.Key}", one.Value.Id))));
        errors.CheckIds(Items.Select(static one => ($"items.{one.Key}", one.Value.Id)));
        errors.CheckIds(Chests.Select(static one => ($"chests.{one.Key}", one.Value.Id)));
    }

    /// <summary>
    /// Turns an optional name into a list, so that null leaves nothing to check.
    /// </summary>
    private static string[] NamesIn(string? name) => name is null ? [] : [name];
}

/// <summary>
/// ReviveHealth is a fraction of Health. Regeneration is in health points per second, and Combat
/// cuts off the decimals at each tick: 2.5 heals 2.
/// </summary>
internal sealed record PlayerConfig(int Health, float RegenerationDelay, float Regeneration, float ReviveHealth, float ReviveInvulnerability, float InteractionRange, float MealCooldown, Dictionary<string, uint> StartingItems);

internal sealed record InventoryConfig(uint Slots, uint StackSize);

/// <summary>
/// Negative Damage heals the user's own side. Each use adds one Cooldown to the time at which all
/// charges are back, and a use is allowed while at most Charges - 1 cooldowns are outstanding. With
/// 2 charges and a cooldown of 10, two uses near time 0 move that time to 20, so the third has to
/// wait until 10. Another skill can follow after HitDelay or Duration, whichever is shorter.
/// </summary>
internal sealed record Skill(uint Id, float HitDelay, float Duration, float Cooldown, int Charges, float Range, float Cone, float Radius, int Damage, bool MovesUser, string? Buff = null);

/// <summary>
/// Damage is applied about once a second while the buff lasts, not once in total; a negative value
/// heals.
/// </summary>
internal sealed record BuffKind(uint Id, float Seconds, int Damage);

/// <summary>The configuration of one kind of creature.</summary>
/// <param name="Loot">The loot table: items by name, with the probability of each.</param>
internal sealed record CreatureKind(
    uint Id, int Health, float AggroRange, float Speed, float PreferredDistance, float LeashRange, float RespawnSeconds, string[] Skills, Dictionary<string, float> Loot, float[][] SpawnPoints, Phase[]? Phases = null)
{
    /// <summary>The phase at full health, followed by the configured ones.</summary>
    public IEnumerable<Phase> AllPhases => (Phases ?? []).Prepend(new Phase(1, Speed, Skills));
}

/// <summary>A phase of a boss fight: the speed and the skills that the creature has from a given fraction of its health down.</summary>
internal sealed record Phase(float HealthBelow, float Speed, string[] Skills);

internal sealed record SwarmKind(uint Id, int Count, int BiteDamage, float Radius, float RespawnSeconds, float[] Center)
{
    [JsonIgnore] public Vector2 Spot => new(Center[0], Center[1]);
}

internal sealed record ItemKind(uint Id, uint Rarity, int Healing = 0, string? Buff = null);

internal sealed record ChestConfig(uint Id, float RefillSeconds, string[] Items, float[]? At = null)
{
    /// <summary>The chest's position in the valley; null for a chest in the vaults.</summary>
    [JsonIgnore] public Vector2? Spot => At is null ? null : new(At[0], At[1]);
}
