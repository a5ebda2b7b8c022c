namespace GameServer.Fights;

/// <summary>What somebody keeps of fights: the uses of skills that are left, and who has harmed them.</summary>
internal sealed class Fighter
{
    /// <summary>So long after its strike a game may still tell whom of a swarm a skill has hit, in seconds.</summary>
    private const double Patience = 1;

    /// <summary>When all uses of a skill are back.</summary>
    private readonly Dictionary<uint, double> full = [];

    /// <summary>Until when a skill that was used can still hit a swarm.</summary>
    private readonly Dictionary<uint, double> swings = [];

    /// <summary>When the skills that it has used have struck, or are over.</summary>
    private double free;

    /// <summary>How much everybody has taken from this one since it was last whole.</summary>
    public Dictionary<Being, int> HarmedBy { get; } = [];

    /// <summary>When it last struck or was struck.</summary>
    public double LastBlow { get; set; } = double.NegativeInfinity;

    /// <summary>Until then it uses a skill, and nothing else.</summary>
    public double BusyUntil { get; private set; }

    public bool IsReady(Skill skill, double now) => now >= free && full.GetValueOrDefault(skill.Id) - now <= (skill.Uses - 1) * skill.Cooldown;

    public void Use(Skill skill, double now)
    {
        full[skill.Id] = Math.Max(full.GetValueOrDefault(skill.Id), now) + skill.Cooldown;
        free = Math.Max(free, now) + Math.Min(skill.After, skill.Lasts);
        swings[skill.Id] = now + skill.After + Patience;
        (LastBlow, BusyUntil) = (now, now + skill.Lasts);
    }

    /// <summary>Whether a skill was used just now. Each use counts once.</summary>
    public bool TryHitSwarm(Skill skill, double now) => swings.Remove(skill.Id, out double end) && now <= end;
}
