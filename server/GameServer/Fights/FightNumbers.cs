using System.Text.Json;
using System.Text.Json.Serialization;

namespace GameServer.Fights;

/// <summary>What skills, creatures and loot do and take. game/scripts/cfg/fights.json says what each number means; the scripts know it, too.</summary>
internal sealed record FightNumbers(PeopleNumbers People, BagNumbers Bag, Dictionary<string, Skill> Skills, Dictionary<string, CreatureKind> Creatures, Dictionary<string, SwarmKind> Swarms, Dictionary<string, Loot> Loot, Dictionary<string, FindKind> Finds)
{
    /// <summary>Those that lie beside the server.</summary>
    /// <exception cref="JsonException">A number is missing, or nobody knows it.</exception>
    public static FightNumbers Load(string? folder = null) => NumberFile.Load<FightNumbers>(folder, "fights.json");
}

internal sealed record PeopleNumbers(int Health, float Rest, float Healing, float Helped, float Hand, float Meal, Dictionary<string, uint> Brings);

internal sealed record BagNumbers(uint Places, uint Most);

internal sealed record Skill(uint Id, float After, float Lasts, float Cooldown, int Uses, float Reach, float Cone, float Radius, int Harm, bool Carries);

internal sealed record CreatureKind(
    uint Id, int Health, float Notices, float Pace, float Keeps, float Strays, float Returns, string[] Skills, Dictionary<string, float> Leaves, float[][] Homes, Phase[]? Phases = null)
{
    /// <summary>With the one in which it is whole.</summary>
    public IEnumerable<Phase> AllPhases => (Phases ?? []).Prepend(new Phase(1, Pace, Skills));
}

internal sealed record Phase(float Below, float Pace, string[] Skills);

internal sealed record SwarmKind(uint Id, int Count, int Bite, float Strays, float Returns, float[] Home)
{
    [JsonIgnore] public Vector2 Spot => new(Home[0], Home[1]);
}

internal sealed record Loot(uint Id, uint Worth, int Heals = 0);

internal sealed record FindKind(uint Id, float Returns, string[] Holds);
