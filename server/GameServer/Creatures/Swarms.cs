using GameServer.Evenings;
using GameServer.Fights;
using GameServer.Messages;

namespace GameServer.Creatures;

/// <summary>Swarms of small creatures. The server only knows which members are alive; their positions are simulated by each client.</summary>
internal sealed class Swarms(World world, Combat combat, DayClock hours, CombatConfig config, float sight)
{
    /// <summary>Seconds between two updates of the swarms and of the players who see them.</summary>
    private const double VisibilityInterval = 0.5;

    private readonly Crowd[] all = [.. config.Swarms.Values.Select(kind => new Crowd(world.CreateId(), kind, new Observers(world, kind.Spot, instanceId: 0, sight)))];
    private double nextVisibilityUpdate;

    public void Update()
    {
        if (world.Now < nextVisibilityUpdate) return;
        nextVisibilityUpdate = world.Now + VisibilityInterval;
        foreach (var crowd in all)
        {
            if (hours.IsDay) Fade(crowd);
            // They respawn while no player sees them.
            else if (crowd.Observers.IsEmpty && world.Now > crowd.LastLoss + crowd.Kind.RespawnSeconds) crowd.Respawn();
            crowd.Observers.Update(crowd.ToMessage(), new Swarm { Swarm_ = crowd.Id });
        }
    }

    /// <summary>
    /// Handles a client's report that the player hits members of a swarm, or with skill 0 is bitten by them. Ignored if it is impossible.
    /// </summary>
    public void Receive(Entity player, SwarmBlow blow)
    {
        if (Array.Find(all, crowd => crowd.Id == blow.Swarm && crowd.Observers.Contains(player)) is not { } crowd || player.Character.IsDown) return;
        uint[] members = [.. blow.Members.Intersect(crowd.Living)];
        if (blow.Skill == 0)
        {
            if (members.Length > 0) combat.Damage(player, members.Length * crowd.Kind.BiteDamage);
            return;
        }

        if (combat.FindSkill(blow.Skill) is not { Damage: > 0 } skill || !player.CombatState.TryHitSwarm(skill, world.Now)) return;
        if (Vector2.Distance(player.Spot, crowd.Kind.Spot) > crowd.Kind.Radius + skill.Range) return;
        crowd.Living.ExceptWith(members.Take(skill.Cone > 0 || skill.Radius > 0 ? members.Length : 1));
        crowd.LastLoss = world.Now;
        crowd.Observers.Send(crowd.ToMessage());
    }

    private static void Fade(Crowd crowd)
    {
        if (crowd.Living.Count == 0) return;
        crowd.Living.Clear();
        crowd.Observers.Send(crowd.ToMessage());
    }

    private sealed record Crowd(uint Id, SwarmKind Kind, Observers Observers)
    {
        public SortedSet<uint> Living { get; } = [];

        public double LastLoss { get; set; } = double.NegativeInfinity;

        public void Respawn() => Living.UnionWith(Enumerable.Range(1, Kind.Count).Select(static number => (uint)number));

        public Swarm ToMessage() => new() { Swarm_ = Id, Kind = Kind.Id, Place = new Place { X = Kind.Spot.X, Z = Kind.Spot.Y }, Living = { Living } };
    }
}
