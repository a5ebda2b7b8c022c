using GameServer.Evenings;
using GameServer.Fights;
using GameServer.Land;
using GameServer.Loot;

namespace GameServer.Creatures;

/// <summary>The services and data that creatures use.</summary>
internal sealed record CreatureContext(World World, Ground Ground, Combat Combat, Drops Drops, Lanterns Lanterns, DayClock DayClock, CombatConfig Config);
