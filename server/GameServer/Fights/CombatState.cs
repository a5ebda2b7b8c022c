namespace GameServer.Fights;

/// <summary>The combat state of an entity: cooldowns, the current cast, and the threat list.</summary>
internal sealed class CombatState
{
    /// <summary>Seconds after a skill's hit in which a client may still report the members of a swarm that it has hit.</summary>
    private const double SwarmHitGrace = 1;

    /// <summary>When all charges of a skill are available again, by its id.</summary>
    private readonly Dictionary<uint, double> chargesFullAt = [];

    /// <summary>Until when a skill that was used can still hit a swarm, by its id.</summary>
    private readonly Dictionary<uint, double> swarmHitDeadlines = [];

    /// <summary>When the next skill can be used: after the hit or the end of the last one.</summary>
    private double readyAt;

    /// <summary>The threat list: the damage by each entity since this one last had full health.</summary>
    public Dictionary<Entity, int> DamageByAttacker { get; } = [];

    /// <summary>When the entity last dealt or took damage.</summary>
    public double LastCombatAt { get; set; } = double.NegativeInfinity;

    /// <summary>When the current cast ends.</summary>
    public double BusyUntil { get; private set; }

    public bool IsReady(Skill skill, double now) => now >= readyAt && chargesFullAt.GetValueOrDefault(skill.Id) - now <= (skill.Charges - 1) * skill.Cooldown;

    public void Use(Skill skill, double now)
    {
        chargesFullAt[skill.Id] = Math.Max(chargesFullAt.GetValueOrDefault(skill.Id), now) + skill.Cooldown;
        readyAt = Math.Max(readyAt, now) + Math.Min(skill.HitDelay, skill.Duration);
        swarmHitDeadlines[skill.Id] = now + skill.HitDelay + SwarmHitGrace;
        (LastCombatAt, BusyUntil) = (now, now + skill.Duration);
    }

    /// <summary>Whether a skill was used just now and hasn't hit a swarm yet. Each use counts once.</summary>
    public bool TryHitSwarm(Skill skill, double now) => swarmHitDeadlines.Remove(skill.Id, out double end) && now <= end;
}
