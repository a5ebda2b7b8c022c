using GameServer.Evenings;
using GameServer.Fights;
using GameServer.Land;
using GameServer.Loot;

namespace GameServer.Creatures;

/// <summary>The services and data that creatures use.</summary>
internal sealed record Surroundings(World World, Ground Ground, Combat Combat, Drops Drops, Lanterns Lanterns, Hours Hours, FightNumbers Numbers);
