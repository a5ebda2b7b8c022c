using GameServer.Fights;
using GameServer.Land;
using GameServer.Loot;

namespace GameServer.Creatures;

/// <summary>All creatures of the valley. They think ten times a second.</summary>
internal sealed class Wildlife
{
    private const float Step = 0.1f;

    private readonly World world;
    private readonly Creature[] creatures;
    private double nextStep;

    public Wildlife(World world, Combat combat, Drops drops, Ground ground, FightNumbers numbers)
    {
        this.world = world;
        creatures =
        [
            .. from kind in numbers.Creatures.Values
               let skills = kind.Skills.Select(name => numbers.Skills[name]).ToArray()
               from home in kind.Homes
               select new Creature(world, combat, drops, ground, kind, skills, new Vector2(home[0], home[1])),
        ];
    }

    public void Update()
    {
        if (world.Now < nextStep) return;
        nextStep = Math.Max(nextStep + Step, world.Now);
        foreach (var creature in creatures) creature.Think(Step);
    }
}
