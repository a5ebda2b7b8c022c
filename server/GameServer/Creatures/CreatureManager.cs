using GameServer.Land;
using GameServer.Messages;

namespace GameServer.Creatures;

/// <summary>Creates the valley's creatures at their spawn points, and updates the AI of all creatures, also in private instances.</summary>
internal sealed class CreatureManager
{
    /// <summary>Seconds between two updates of the AI.</summary>
    public const float ThinkInterval = 0.1f;

    /// <summary>The name of the vaults' boss in fights.json.</summary>
    public const string BossName = "keeper";

    private readonly CreatureContext context;
    private readonly List<Creature> creatures;
    private double nextStep;

    public CreatureManager(CreatureContext context)
    {
        this.context = context;
        creatures =
        [
            .. from kind in context.Config.Creatures.Values
               from home in kind.SpawnPoints
               select new Creature(context, kind, new Place { X = home[0], Z = home[1] }),
        ];
    }

    public void Update()
    {
        if (context.World.Now < nextStep) return;
        nextStep = Math.Max(nextStep + ThinkInterval, context.World.Now);
        foreach (var creature in creatures) creature.Think();
        creatures.RemoveAll(static creature => creature.IsRemoved);
    }

    /// <summary>Adds the boss of the vaults to a player's private instance, where all ground counts as level and walkable.</summary>
    public void AddBoss(uint instanceId, Place place, Action onDefeated)
    {
        var boss = new Creature(context with { Ground = Ground.Level }, context.Config.Creatures[BossName], place, instanceId);
        boss.Defeated += onDefeated;
        creatures.Add(boss);
    }
}
