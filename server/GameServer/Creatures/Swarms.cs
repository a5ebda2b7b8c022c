using GameServer.Evenings;
using GameServer.Fights;
using GameServer.Messages;

namespace GameServer.Creatures;

/// <summary>Swarms of small creatures. The server only knows which members are alive; their positions are simulated by each client.</summary>
/// <param name="sight">The distance at which players see a swarm, in metres.</param>
internal sealed class Swarms(World world, Combat combat, DayClock dayClock, CombatConfig config, float sight)
{
    /// <summary>Seconds between two updates of the swarms and of the players who see them.</summary>
    private const double UpdateInterval = 0.5;

    private readonly SwarmState[] all = [.. config.Swarms.Values.Select(kind => new SwarmState(world.CreateId(), kind, new Observers(world, kind.Spot, instanceId: 0, sight)))];
    private double nextUpdate;
    private bool wasDay;

    public void Update()
    {
        if (world.Now < nextUpdate) return;
        nextUpdate = world.Now + UpdateInterval;
        bool isDusk = wasDay && !dayClock.IsDay;
        wasDay = dayClock.IsDay;
        foreach (var swarm in all)
        {
            if (dayClock.IsDay) DespawnAll(swarm);
            // At dusk they respawn like all creatures, later in the night only while no player sees them.
            else if (isDusk || (swarm.Observers.IsEmpty && world.Now > swarm.LastLoss + swarm.Kind.RespawnSeconds)) swarm.Respawn();
            // Sends the respawned members also to players who have been near since before dusk.
            if (isDusk) swarm.Observers.Reset();
            swarm.Observers.Update(swarm.ToMessage(), new Swarm { Swarm_ = swarm.Id });
        }
    }

    /// <summary>
    /// Handles a client's report that its player has hit members of a swarm or, with skill 0, was bitten by them. Ignored if it is impossible.
    /// </summary>
    public void Receive(Entity player, SwarmBlow blow)
    {
        if (Array.Find(all, swarm => swarm.Id == blow.Swarm && swarm.Observers.Contains(player)) is not { } swarm || player.Character.IsDown) return;
        uint[] members = [.. blow.Members.Intersect(swarm.Living)];
        if (blow.Skill == 0)
        {
            if (members.Length > 0) combat.Damage(player, members.Length * swarm.Kind.BiteDamage);
            return;
        }

        if (combat.FindSkill(blow.Skill) is not { Damage: > 0 } skill || !player.CombatState.TryHitSwarm(skill, world.Now)) return;
        if (Vector2.Distance(player.Spot, swarm.Kind.Spot) > swarm.Kind.Radius + skill.Range) return;
        swarm.Living.ExceptWith(members.Take(skill.Cone > 0 || skill.Radius > 0 ? members.Length : 1));
        swarm.LastLoss = world.Now;
        swarm.Observers.Send(swarm.ToMessage());
    }

    private static void DespawnAll(SwarmState swarm)
    {
        if (swarm.Living.Count == 0) return;
        swarm.Living.Clear();
        swarm.Observers.Send(swarm.ToMessage());
    }

    private sealed record SwarmState(uint Id, SwarmKind Kind, Observers Observers)
    {
        public SortedSet<uint> Living { get; } = [];

        public double LastLoss { get; set; } = double.NegativeInfinity;

        public void Respawn() => Living.UnionWith(Enumerable.Range(1, Kind.Count).Select(static number => (uint)number));

        public Swarm ToMessage() => new() { Swarm_ = Id, Kind = Kind.Id, Place = new Place { X = Kind.Spot.X, Z = Kind.Spot.Y }, Living = { Living } };
    }
}
