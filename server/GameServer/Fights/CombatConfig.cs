using System.Text.Json.Serialization;
using GameServer.Creatures;

namespace GameServer.Fights;

/// <summary>The configuration of combat, shared with the scripts. Each field is explained in game/scripts/cfg/fights.json.</summary>
internal sealed record CombatConfig(PlayerConfig People, InventoryConfig Bag, Dictionary<string, Skill> Skills, Dictionary<string, BuffKind> Buffs, Dictionary<string, CreatureKind> Creatures, Dictionary<string, SwarmKind> Swarms, Dictionary<string, Loot> Loot, Dictionary<string, ChestConfig> Finds)
{
    /// <inheritdoc cref="ConfigFile.Load"/>
    public static CombatConfig Load(string? folder = null) => ConfigFile.Load<CombatConfig>(folder, "fights.json", static (numbers, mistakes) => numbers.Check(mistakes));

    private void Check(ConfigErrors mistakes)
    {
        mistakes.CheckNames("people.brings", People.Brings.Keys, "loot", Loot.Keys);
        if (Bag.Most == 0) mistakes.Add("bag.most", "a place has to hold something.");
        foreach (var (name, skill) in Skills) mistakes.CheckNames($"skills.{name}.gives", NamesIn(skill.Gives), "buff", Buffs.Keys);
        foreach (var (name, kind) in Loot) mistakes.CheckNames($"loot.{name}.gives", NamesIn(kind.Gives), "buff", Buffs.Keys);
        mistakes.CheckNames("creatures", [CreatureManager.Keeper], "creature", Creatures.Keys);
        foreach (var (name, kind) in Creatures)
        {
            mistakes.CheckNames($"creatures.{name}.skills", kind.Skills, "skill", Skills.Keys);
            mistakes.CheckNames($"creatures.{name}.phases", (kind.Phases ?? []).SelectMany(static phase => phase.Skills), "skill", Skills.Keys);
            mistakes.CheckNames($"creatures.{name}.leaves", kind.Leaves.Keys, "loot", Loot.Keys);
            foreach (float[] home in kind.Homes) mistakes.CheckSpot($"creatures.{name}.homes", home);
        }

        foreach (var (name, kind) in Swarms) mistakes.CheckSpot($"swarms.{name}.home", kind.Home);
        foreach (var (name, kind) in Finds)
        {
            mistakes.CheckNames($"finds.{name}.holds", kind.Holds, "loot", Loot.Keys);
            if (kind.At is not null) mistakes.CheckSpot($"finds.{name}.at", kind.At);
            if (kind.Holds.Length == 0) mistakes.Add($"finds.{name}.holds", "it has to hold something.");
        }

        mistakes.CheckIds(Skills.Select(static one => ($"skills.{one.Key}", one.Value.Id)));
        mistakes.CheckIds(Buffs.Select(static one => ($"buffs.{one.Key}", one.Value.Id)));
        // Both are ids of models.
        mistakes.CheckIds(Creatures.Select(static one => ($"creatures.{one.Key}", one.Value.Id)).Concat(Swarms.Select(static one => ($"swarms.{one.Key}", one.Value.Id))));
        mistakes.CheckIds(Loot.Select(static one => ($"loot.{one.Key}", one.Value.Id)));
        mistakes.CheckIds(Finds.Select(static one => ($"finds.{one.Key}", one.Value.Id)));
    }

    private static string[] NamesIn(string? gives) => gives is null ? [] : [gives];
}

internal sealed record PlayerConfig(int Health, float Rest, float Healing, float Helped, float Spared, float Hand, float Meal, Dictionary<string, uint> Brings);

internal sealed record InventoryConfig(uint Places, uint Most);

internal sealed record Skill(uint Id, float After, float Lasts, float Cooldown, int Uses, float Reach, float Cone, float Radius, int Harm, bool Carries, string? Gives = null);

internal sealed record BuffKind(uint Id, float Seconds, int Harm);

internal sealed record CreatureKind(
    uint Id, int Health, float Notices, float Pace, float Keeps, float Strays, float Returns, string[] Skills, Dictionary<string, float> Leaves, float[][] Homes, Phase[]? Phases = null)
{
    /// <summary>All phases, including the first one at full health.</summary>
    public IEnumerable<Phase> AllPhases => (Phases ?? []).Prepend(new Phase(1, Pace, Skills));
}

internal sealed record Phase(float Below, float Pace, string[] Skills);

internal sealed record SwarmKind(uint Id, int Count, int Bite, float Strays, float Returns, float[] Home)
{
    [JsonIgnore] public Vector2 Spot => new(Home[0], Home[1]);
}

internal sealed record Loot(uint Id, uint Worth, int Heals = 0, string? Gives = null);

internal sealed record ChestConfig(uint Id, float Returns, string[] Holds, float[]? At = null)
{
    /// <summary>The position in the valley; null for one in the vaults.</summary>
    [JsonIgnore] public Vector2? Spot => At is null ? null : new(At[0], At[1]);
}
