namespace GameServer.Fights;

/// <summary>The combat state of an entity: cooldowns, the current cast, and the threat list.</summary>
internal sealed class CombatState
{
    /// <summary>Seconds after a skill's hit in which a client may still report which members of a swarm it has hit.</summary>
    private const double SwarmHitGrace = 1;

    /// <summary>The world time at which all charges of a skill are available again, by the skill's id.</summary>
    private readonly Dictionary<uint, double> chargesFullAt = [];

    /// <summary>The uses of skills that can still hit a swarm: the skill's id, and the world time until which it can.</summary>
    private readonly List<(uint Skill, double End)> swarmHits = [];

    /// <summary>The world time from which another skill can be used: when the last one hits or ends, whichever comes first.</summary>
    private double readyAt;

    /// <summary>
    /// A creature's threat list: the total damage by each attacker since the last <see cref="Combat.ResetCombat"/>. Its target is the nearest
    /// of them, not the one with the most damage. Empty for players.
    /// </summary>
    public Dictionary<Entity, int> DamageByAttacker { get; } = [];

    /// <summary>The world time at which the entity last used a skill, took damage or was revived.</summary>
    public double LastCombatAt { get; set; } = double.NegativeInfinity;

    /// <summary>The world time at which the last cast ends. Until then, a creature does nothing else.</summary>
    public double BusyUntil { get; private set; }

    public bool IsReady(Skill skill, double now) => now >= readyAt && chargesFullAt.GetValueOrDefault(skill.Id) - now <= (skill.Charges - 1) * skill.Cooldown;

    public void Use(Skill skill, double now)
    {
        chargesFullAt[skill.Id] = Math.Max(chargesFullAt.GetValueOrDefault(skill.Id), now) + skill.Cooldown;
        readyAt = Math.Max(readyAt, now) + Math.Min(skill.HitDelay, skill.Duration);
        swarmHits.RemoveAll(hit => hit.End < now);
        swarmHits.Add((skill.Id, now + skill.HitDelay + SwarmHitGrace));
        (LastCombatAt, BusyUntil) = (now, now + skill.Duration);
    }

    /// <summary>Consumes a recent use of a skill that can still hit a swarm. Returns false if there is none.</summary>
    public bool TryHitSwarm(Skill skill, double now)
    {
        int place = swarmHits.FindIndex(hit => hit.Skill == skill.Id && now <= hit.End);
        if (place < 0) return false;
        swarmHits.RemoveAt(place);
        return true;
    }
}
