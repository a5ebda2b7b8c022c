using GameServer.Evenings;
using GameServer.Fights;
using GameServer.Messages;

namespace GameServer.Creatures;

/// <summary>Swarms of small creatures. The server only knows which members are alive; their positions are simulated by each client.</summary>
internal sealed class Swarms(World world, Combat combat, Hours hours, FightNumbers numbers, float sight)
{
    /// <summary>Seconds between two updates of who sees the swarms.</summary>
    private const double Interval = 0.5;

    private readonly Crowd[] all = [.. numbers.Swarms.Values.Select(kind => new Crowd(world.CreateId(), kind, new Onlookers(world, kind.Spot, realm: 0, sight)))];
    private double nextLook;

    public void Update()
    {
        if (world.Now < nextLook) return;
        nextLook = world.Now + Interval;
        foreach (var crowd in all)
        {
            if (hours.IsDay) Fade(crowd);
            // They respawn while no player sees them.
            else if (crowd.Onlookers.IsEmpty && world.Now > crowd.LastLoss + crowd.Kind.Returns) crowd.Fill();
            crowd.Onlookers.Look(crowd.ToNews(), new Swarm { Swarm_ = crowd.Id });
        }
    }

    /// <summary>Handles a player's hit on members of a swarm, or with skill 0 their bites.</summary>
    public void Receive(Being player, SwarmBlow blow)
    {
        if (Array.Find(all, crowd => crowd.Id == blow.Swarm && crowd.Onlookers.Contains(player)) is not { } crowd || player.Character.IsDown) return;
        uint[] members = [.. blow.Members.Intersect(crowd.Living)];
        if (blow.Skill == 0)
        {
            if (members.Length > 0) combat.Harm(player, members.Length * crowd.Kind.Bite);
            return;
        }

        if (combat.FindSkill(blow.Skill) is not { Harm: > 0 } skill || !player.Fighter.TryHitSwarm(skill, world.Now)) return;
        if (Vector2.Distance(player.Spot, crowd.Kind.Spot) > crowd.Kind.Strays + skill.Reach) return;
        crowd.Living.ExceptWith(members.Take(skill.Cone > 0 || skill.Radius > 0 ? members.Length : 1));
        crowd.LastLoss = world.Now;
        crowd.Onlookers.Tell(crowd.ToNews());
    }

    private static void Fade(Crowd crowd)
    {
        if (crowd.Living.Count == 0) return;
        crowd.Living.Clear();
        crowd.Onlookers.Tell(crowd.ToNews());
    }

    private sealed record Crowd(uint Id, SwarmKind Kind, Onlookers Onlookers)
    {
        public SortedSet<uint> Living { get; } = [];

        public double LastLoss { get; set; } = double.NegativeInfinity;

        public void Fill() => Living.UnionWith(Enumerable.Range(1, Kind.Count).Select(static number => (uint)number));

        public Swarm ToNews() => new() { Swarm_ = Id, Kind = Kind.Id, Place = new Place { X = Kind.Spot.X, Z = Kind.Spot.Y }, Living = { Living } };
    }
}
