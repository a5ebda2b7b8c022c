using GameServer.Messages;

namespace GameServer.Fights;

/// <summary>The rules of combat: hits, damage, healing, buffs, defeats and revives.</summary>
internal sealed class Combat(World world, CombatConfig numbers)
{
    /// <summary>Seconds between two updates of regeneration and buffs.</summary>
    private const float RegenerationInterval = 1;

    private readonly Dictionary<uint, Skill> playerSkills = numbers.Skills
        .Where(skill => !numbers.Creatures.Values.SelectMany(static kind => kind.AllPhases).Any(phase => phase.Skills.Contains(skill.Key))).ToDictionary(static skill => skill.Value.Id, static skill => skill.Value);

    private readonly PriorityQueue<SkillCast, double> pendingCasts = new();
    private double nextRegeneration;

    public void Update()
    {
        while (pendingCasts.TryPeek(out var strike, out double time) && time <= world.Now) ResolveHit(pendingCasts.Dequeue());
        if (world.Now < nextRegeneration) return;
        nextRegeneration = world.Now + RegenerationInterval;
        foreach (var being in world.Entities)
        {
            TickBuffs(being);
            if (being.Session is not null) Regenerate(being);
        }
    }

    /// <summary>Handles a player's request to use a skill. Invalid requests are ignored.</summary>
    public void Use(Entity user, Use use)
    {
        if (!playerSkills.TryGetValue(use.Skill, out var skill) || !user.CombatState.IsReady(skill, world.Now + Entity.LatencyAllowance)) return;
        var place = use.Place ?? user.Character.Place.Clone();
        if (place.IsSound) Begin(user, skill, Find(user, use.Target), place);
    }

    /// <param name="place">The position that the skill is aimed at, with the user's heading.</param>
    public void Begin(Entity user, Skill skill, Entity? target, Place place)
    {
        if (user.Character.IsDown) return;
        user.CombatState.Use(skill, world.Now);
        user.Character.Place.Yaw = place.Yaw;
        (place.X, place.Z) = PlaceMath.MoveTowards(user.Spot, place.Spot, skill.Range + user.LatencyDistance);
        pendingCasts.Enqueue(new SkillCast(user, skill, target, user.Spot, place), world.Now + skill.HitDelay);
        World.BroadcastToOthers(user, new Use { Character = user.Id, Skill = skill.Id, Target = target?.Id ?? 0, Place = place });
    }

    public Skill? FindSkill(uint id) => playerSkills.GetValueOrDefault(id);

    /// <summary>Deals damage that isn't caused by the hit of a skill, such as that of a buff.</summary>
    /// <param name="by">The entity to which the damage is attributed.</param>
    public void Damage(Entity being, int harm, Entity? by = null)
    {
        if (harm > 0 && IsInvulnerable(being)) return;
        World.BroadcastAround(being, new Blow { Hurt = { ApplyHealthChange(being, harm) } });
        OnDamaged(being, by, harm);
    }

    /// <summary>Starts a buff. It replaces one of the same kind.</summary>
    /// <param name="buff">Its name in the configuration; null for none.</param>
    /// <param name="by">The entity that causes it.</param>
    public void ApplyBuff(Entity being, string? buff, Entity? by = null)
    {
        if (buff is null || being.Character.IsDown) return;
        var kind = numbers.Buffs[buff];
        being.Buffs.RemoveAll(other => other.Kind == kind);
        being.Buffs.Add(new Buff(kind, world.Now + kind.Seconds, by));
        World.BroadcastAround(being, new Messages.Buff { Character = being.Id, Kind = kind.Id });
    }

    public void Revive(Entity helper, uint id)
    {
        if (Find(helper, id) is not { Session: not null, Character.IsDown: true } fallen || !helper.CanReach(fallen.Spot, numbers.Players.InteractionRange, fallen.InstanceId)) return;
        Revive(fallen);
    }

    public void ReviveAt(Entity fallen, Place place, int health)
    {
        (fallen.Character.IsDown, fallen.Character.Health) = (false, (uint)health);
        fallen.CombatState.LastCombatAt = world.Now;
        World.BroadcastAround(fallen, new Rise { Character = fallen.Id, Place = place, Health = fallen.Character.Health });
        world.MoveTo(fallen, place);
    }

    /// <summary>Heals an entity without a skill.</summary>
    public static void Heal(Entity being, int amount) => World.BroadcastAround(being, new Blow { Hurt = { ApplyHealthChange(being, -amount) } });

    /// <summary>Restores an entity's full health, and removes its threat list and buffs.</summary>
    public static void ResetCombat(Entity being)
    {
        being.CombatState.DamageByAttacker.Clear();
        being.Buffs.Clear();
        if (being.Character.Health < being.Character.MostHealth) Heal(being, (int)being.Character.MostHealth);
    }

    private void Revive(Entity fallen)
    {
        fallen.InvulnerableUntil = world.Now + numbers.Players.ReviveInvulnerability;
        ReviveAt(fallen, fallen.Character.Place, (int)(numbers.Players.Health * numbers.Players.ReviveHealth));
    }

    private static Entity? Find(Entity viewer, uint id) => id == viewer.Id ? viewer : viewer.VisibleEntities.FirstOrDefault(other => other.Id == id);

    private void ResolveHit(SkillCast strike)
    {
        var (user, skill) = (strike.User, strike.Skill);
        if (user.Character.IsDown) return;
        // Players' clients report themselves where they land.
        if (skill.MovesUser && user.Session is null) world.MoveTo(user, strike.Aim);
        bool heals = skill.Damage < 0;
        var struck = user.VisibleEntities.Append(user).Where(other => (heals ? !other.Character.IsDown || other.Session is not null : !other.Character.IsDown && !IsInvulnerable(other))
            && heals == (user.Session is null == other.Session is null)
            && strike.Hits(other, user.Session is null ? 0 : Entity.LatencyAllowance * (user.Character.Speed + other.Character.Speed))).ToArray();
        foreach (var fallen in struck.Where(static other => other.Character.IsDown)) Revive(fallen);
        World.BroadcastAround(user, new Blow { Character = user.Id, Skill = skill.Id, Hurt = { struck.Select(other => ApplyHealthChange(other, skill.Damage)) } });
        foreach (var other in struck)
        {
            if (!heals) OnDamaged(other, user, skill.Damage);
            ApplyBuff(other, skill.Buff, user);
        }
    }

    private bool IsInvulnerable(Entity being) => world.Now < being.InvulnerableUntil;

    private static Hurt ApplyHealthChange(Entity being, int harm)
    {
        uint health = (uint)Math.Clamp(being.Character.Health - harm, 0, being.Character.MostHealth);
        int amount = (int)being.Character.Health - (int)health;
        being.Character.Health = health;
        return new Hurt { Target = being.Id, Amount = amount, Health = health };
    }

    private void OnDamaged(Entity struck, Entity? by, int harm)
    {
        struck.CombatState.LastCombatAt = world.Now;
        // Only creatures have a threat list. It decides on their targets and on the owners of their loot.
        if (by is not null && struck.Session is null) struck.CombatState.DamageByAttacker[by] = struck.CombatState.DamageByAttacker.GetValueOrDefault(by) + harm;
        if (struck.Character.Health > 0) return;
        (struck.Character.IsDown, struck.Character.Speed, struck.Character.Gait, struck.MayReportDefeat) = (true, 0, Gait.OnFoot, true);
        struck.Buffs.Clear();
        World.BroadcastAround(struck, new Fall { Character = struck.Id, By = by?.Id ?? 0 });
    }

    /// <summary>Applies the damage and healing of an entity's buffs.</summary>
    private void TickBuffs(Entity being)
    {
        being.Buffs.RemoveAll(buff => buff.Ends < world.Now);
        // A defeat clears the list, and so ends the loop.
        for (int i = 0; i < being.Buffs.Count; i++)
        {
            var (kind, _, by) = being.Buffs[i];
            if (kind.Damage > 0) Damage(being, kind.Damage, by);
            else if (being.Character.Health < being.Character.MostHealth) Heal(being, -kind.Damage);
        }
    }

    private void Regenerate(Entity being)
    {
        var character = being.Character;
        if (character.IsDown || character.Health == character.MostHealth || world.Now - being.CombatState.LastCombatAt < numbers.Players.RegenerationDelay) return;
        Heal(being, (int)(numbers.Players.Regeneration * RegenerationInterval));
    }
}
