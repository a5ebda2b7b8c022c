namespace GameServer.Fights;

/// <summary>What somebody keeps of fights: the uses of skills that are left, and who has harmed them.</summary>
internal sealed class Fighter
{
    /// <summary>When all uses of a skill are back.</summary>
    private readonly Dictionary<uint, double> full = [];

    /// <summary>How much everybody has taken from this one since it was last whole.</summary>
    public Dictionary<Being, int> HarmedBy { get; } = [];

    /// <summary>When it last struck or was struck.</summary>
    public double LastBlow { get; set; } = double.NegativeInfinity;

    /// <summary>Until then it uses a skill, and nothing else.</summary>
    public double BusyUntil { get; set; }

    public bool IsReady(Skill skill, double now) => full.GetValueOrDefault(skill.Id) - now <= (skill.Uses - 1) * skill.Cooldown;

    public void Use(Skill skill, double now)
    {
        full[skill.Id] = Math.Max(full.GetValueOrDefault(skill.Id), now) + skill.Cooldown;
        (LastBlow, BusyUntil) = (now, now + skill.Lasts);
    }
}
