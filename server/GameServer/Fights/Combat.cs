using GameServer.Messages;

namespace GameServer.Fights;

/// <summary>The rules of combat: hits, damage, healing, buffs, defeats and revives.</summary>
internal sealed class Combat(World world, FightNumbers numbers)
{
    /// <summary>Seconds between two updates of regeneration and buffs.</summary>
    private const float Breath = 1;

    private readonly Dictionary<uint, Skill> ofPeople = numbers.Skills
        .Where(skill => !numbers.Creatures.Values.SelectMany(static kind => kind.AllPhases).Any(phase => phase.Skills.Contains(skill.Key))).ToDictionary(static skill => skill.Value.Id, static skill => skill.Value);

    private readonly PriorityQueue<Strike, double> strikes = new();
    private double nextBreath;

    public void Update()
    {
        while (strikes.TryPeek(out var strike, out double time) && time <= world.Now) Land(strikes.Dequeue());
        if (world.Now < nextBreath) return;
        nextBreath = world.Now + Breath;
        foreach (var being in world.Beings)
        {
            Feel(being);
            if (being.Player is not null) Rest(being);
        }
    }

    /// <summary>Handles a player's request to use a skill. Invalid requests are ignored.</summary>
    public void Use(Being user, Use use)
    {
        if (!ofPeople.TryGetValue(use.Skill, out var skill) || !user.Fighter.IsReady(skill, world.Now + Being.Patience)) return;
        var place = use.Place ?? user.Character.Place.Clone();
        if (place.IsSound) Begin(user, skill, Find(user, use.Target), place);
    }

    /// <param name="place">The position that the skill is aimed at, with the user's heading.</param>
    public void Begin(Being user, Skill skill, Being? target, Place place)
    {
        if (user.Character.IsDown) return;
        user.Fighter.Use(skill, world.Now);
        user.Character.Place.Yaw = place.Yaw;
        (place.X, place.Z) = Places.Towards(user.Spot, place.Spot, skill.Reach + user.Slack);
        strikes.Enqueue(new Strike(user, skill, target, user.Spot, place), world.Now + skill.After);
        World.TellOthers(user, new Use { Character = user.Id, Skill = skill.Id, Target = target?.Id ?? 0, Place = place });
    }

    public Skill? FindSkill(uint id) => ofPeople.GetValueOrDefault(id);

    /// <summary>Deals damage that isn't caused by the hit of a skill, such as that of a buff.</summary>
    /// <param name="by">The entity to which the damage is attributed.</param>
    public void Harm(Being being, int harm, Being? by = null)
    {
        if (harm > 0 && IsSpared(being)) return;
        World.TellAround(being, new Blow { Hurt = { Hurt(being, harm) } });
        Suffer(being, by, harm);
    }

    /// <summary>Starts a buff. It replaces one of the same kind.</summary>
    /// <param name="buff">Its name in the configuration; null for none.</param>
    /// <param name="by">The entity that causes it.</param>
    public void Give(Being being, string? buff, Being? by = null)
    {
        if (buff is null || being.Character.IsDown) return;
        var kind = numbers.Buffs[buff];
        being.Buffs.RemoveAll(other => other.Kind == kind);
        being.Buffs.Add(new Buff(kind, world.Now + kind.Seconds, by));
        World.TellAround(being, new Messages.Buff { Character = being.Id, Kind = kind.Id });
    }

    public void HelpUp(Being helper, uint id)
    {
        if (Find(helper, id) is not { Player: not null, Character.IsDown: true } fallen || !helper.CanReach(fallen.Spot, numbers.People.Hand, fallen.Realm)) return;
        HelpUp(fallen);
    }

    public void Raise(Being fallen, Place place, int health)
    {
        (fallen.Character.IsDown, fallen.Character.Health) = (false, (uint)health);
        fallen.Fighter.LastBlow = world.Now;
        World.TellAround(fallen, new Rise { Character = fallen.Id, Place = place, Health = fallen.Character.Health });
        world.Put(fallen, place);
    }

    /// <summary>Heals an entity without a skill.</summary>
    public static void Heal(Being being, int amount) => World.TellAround(being, new Blow { Hurt = { Hurt(being, -amount) } });

    /// <summary>Restores an entity's full health, and removes its threat list and buffs.</summary>
    public static void Mend(Being being)
    {
        being.Fighter.HarmedBy.Clear();
        being.Buffs.Clear();
        if (being.Character.Health < being.Character.MostHealth) Heal(being, (int)being.Character.MostHealth);
    }

    private void HelpUp(Being fallen)
    {
        fallen.SparedUntil = world.Now + numbers.People.Spared;
        Raise(fallen, fallen.Character.Place, (int)(numbers.People.Health * numbers.People.Helped));
    }

    private static Being? Find(Being viewer, uint id) => id == viewer.Id ? viewer : viewer.Near.FirstOrDefault(other => other.Id == id);

    private void Land(Strike strike)
    {
        var (user, skill) = (strike.User, strike.Skill);
        if (user.Character.IsDown) return;
        // Players' clients report themselves where they land.
        if (skill.Carries && user.Player is null) world.Put(user, strike.Aim);
        bool heals = skill.Harm < 0;
        var struck = user.Near.Append(user).Where(other => (heals ? !other.Character.IsDown || other.Player is not null : !other.Character.IsDown && !IsSpared(other))
            && heals == (user.Player is null == other.Player is null)
            && strike.Hits(other, user.Player is null ? 0 : Being.Patience * (user.Character.Speed + other.Character.Speed))).ToArray();
        foreach (var fallen in struck.Where(static other => other.Character.IsDown)) HelpUp(fallen);
        World.TellAround(user, new Blow { Character = user.Id, Skill = skill.Id, Hurt = { struck.Select(other => Hurt(other, skill.Harm)) } });
        foreach (var other in struck)
        {
            if (!heals) Suffer(other, user, skill.Harm);
            Give(other, skill.Gives, user);
        }
    }

    private bool IsSpared(Being being) => world.Now < being.SparedUntil;

    private static Hurt Hurt(Being being, int harm)
    {
        uint health = (uint)Math.Clamp(being.Character.Health - harm, 0, being.Character.MostHealth);
        int amount = (int)being.Character.Health - (int)health;
        being.Character.Health = health;
        return new Hurt { Target = being.Id, Amount = amount, Health = health };
    }

    private void Suffer(Being struck, Being? by, int harm)
    {
        struck.Fighter.LastBlow = world.Now;
        // Only creatures have a threat list. It decides on their targets and on the owners of their loot.
        if (by is not null && struck.Player is null) struck.Fighter.HarmedBy[by] = struck.Fighter.HarmedBy.GetValueOrDefault(by) + harm;
        if (struck.Character.Health > 0) return;
        (struck.Character.IsDown, struck.Character.Speed, struck.Character.Gait, struck.MayReportDefeat) = (true, 0, Gait.OnFoot, true);
        struck.Buffs.Clear();
        World.TellAround(struck, new Fall { Character = struck.Id, By = by?.Id ?? 0 });
    }

    /// <summary>Applies the damage and healing of an entity's buffs.</summary>
    private void Feel(Being being)
    {
        being.Buffs.RemoveAll(buff => buff.Ends < world.Now);
        // A defeat clears the list, and so ends the loop.
        for (int i = 0; i < being.Buffs.Count; i++)
        {
            var (kind, _, by) = being.Buffs[i];
            if (kind.Harm > 0) Harm(being, kind.Harm, by);
            else if (being.Character.Health < being.Character.MostHealth) Heal(being, -kind.Harm);
        }
    }

    private void Rest(Being being)
    {
        var character = being.Character;
        if (character.IsDown || character.Health == character.MostHealth || world.Now - being.Fighter.LastBlow < numbers.People.Rest) return;
        Heal(being, (int)(numbers.People.Healing * Breath));
    }
}
