using GameServer.Messages;

namespace GameServer.Fights;

/// <summary>The rules of combat: hits, damage, healing, buffs, defeats and revives.</summary>
internal sealed class Combat(World world, CombatConfig config)
{
    /// <summary>Seconds between two updates of regeneration and buffs.</summary>
    private const float RegenerationInterval = 1;

    /// <summary>
    /// Seconds after which a creature's hit is decided by the player's last reported position, if his client hasn't sent the one at the hit. The
    /// round-trip time is added.
    /// </summary>
    private const float MaxDecisionDelay = 0.3f;

    private readonly Dictionary<uint, Skill> playerSkills = config.Skills
        .Where(skill => !config.Creatures.Values.SelectMany(static kind => kind.AllPhases).Any(phase => phase.Skills.Contains(skill.Key))).ToDictionary(static skill => skill.Value.Id, static skill => skill.Value);

    /// <summary>The hits to resolve, by their world time.</summary>
    private readonly PriorityQueue<Action, double> scheduled = new();

    /// <summary>The hits of creatures on players who may have evaded them. Each waits for the player's position at that time.</summary>
    private readonly List<(SkillCast Cast, Entity Player)> undecidedHits = [];
    private double nextRegeneration;

    public void Update()
    {
        while (scheduled.TryPeek(out var resolve, out double time) && time <= world.Now)
        {
            scheduled.Dequeue();
            resolve();
        }

        if (world.Now < nextRegeneration) return;
        nextRegeneration = world.Now + RegenerationInterval;
        foreach (var entity in world.Entities)
        {
            TickBuffs(entity);
            if (entity.Session is not null) Regenerate(entity);
        }
    }

    /// <summary>Handles a player's request to use a skill. Ignored if the position is invalid, or the skill isn't ready or not for players.</summary>
    public void Use(Entity user, Use use)
    {
        if (!playerSkills.TryGetValue(use.Skill, out var skill) || !user.CombatState.IsReady(skill, world.Now + Entity.LatencyAllowance)) return;
        var place = use.Place ?? user.Character.Place.Clone();
        if (place.IsFinite) BeginCast(user, skill, Find(user, use.Target), place);
    }

    /// <summary>Starts a cast and notifies the players nearby. The hit follows after the skill's delay. Ignored if the user is defeated.</summary>
    /// <param name="target">The only entity that a skill without a cone or radius can hit; null for none.</param>
    /// <param name="place">
    /// The position that the skill is aimed at, with the user's heading. If it is out of range, it is moved towards the user.
    /// </param>
    public void BeginCast(Entity user, Skill skill, Entity? target, Place place)
    {
        if (user.Character.IsDown) return;
        user.CombatState.Use(skill, world.Now);
        user.Character.Place.Yaw = place.Yaw;
        (place.X, place.Z) = PlaceMath.MoveTowards(user.Spot, place.Spot, skill.Range + user.LatencyDistance);
        var cast = new SkillCast(user, skill, target, user.Spot, place);
        scheduled.Enqueue(() => ResolveHit(cast), world.Now + skill.HitDelay);
        World.BroadcastToOthers(user, new Use { Character = user.Id, Skill = skill.Id, Target = target?.Id ?? 0, Place = place });
    }

    /// <summary>
    /// Decides whether a player has evaded the last skill of a creature. Called when the position has arrived that he had when he saw the hit.
    /// </summary>
    public void DecideHit(Entity player, uint creature)
    {
        if (undecidedHits.Find(hit => hit.Player == player && hit.Cast.User.Id == creature) is { Cast: { } cast }) DecideHit(cast, player);
    }

    public Skill? FindSkill(uint id) => playerSkills.GetValueOrDefault(id);

    /// <summary>Deals damage without the hit of a skill, such as that of a buff. Ignored while the entity is invulnerable.</summary>
    /// <param name="attacker">The entity to which the damage is attributed; null for none.</param>
    public void Damage(Entity entity, int damage, Entity? attacker = null)
    {
        if (damage > 0 && IsInvulnerable(entity)) return;
        World.BroadcastAround(entity, new Blow { Hurt = { ApplyHealthChange(entity, damage) } });
        OnDamaged(entity, attacker, damage);
    }

    /// <summary>Starts a buff, which replaces one of the same kind. Ignored if the entity is defeated.</summary>
    /// <param name="buff">Its name in the configuration; null for none.</param>
    /// <param name="attacker">The entity to which the buff's damage is attributed; null for none.</param>
    public void ApplyBuff(Entity entity, string? buff, Entity? attacker = null)
    {
        if (buff is null || entity.Character.IsDown) return;
        var kind = config.Buffs[buff];
        entity.Buffs.RemoveAll(other => other.Kind == kind);
        entity.Buffs.Add(new Buff(kind, world.Now + kind.Seconds, attacker));
        World.BroadcastAround(entity, new Messages.Buff { Character = entity.Id, Kind = kind.Id });
    }

    public void Revive(Entity helper, uint id)
    {
        if (Find(helper, id) is not { Session: not null, Character.IsDown: true } defeated || !helper.CanReach(defeated.Spot, config.Players.InteractionRange, defeated.InstanceId)) return;
        Revive(defeated);
    }

    public void ReviveAt(Entity defeated, Place place, int health)
    {
        (defeated.Character.IsDown, defeated.Character.Health) = (false, (uint)health);
        defeated.CombatState.LastCombatAt = world.Now;
        World.BroadcastAround(defeated, new Rise { Character = defeated.Id, Place = place, Health = defeated.Character.Health });
        world.MoveTo(defeated, place);
    }

    /// <summary>
    /// Heals an entity, at most to full health, and shows it to the players nearby as healing without a skill. The entity must not be defeated: it
    /// would not be revived.
    /// </summary>
    public static void Heal(Entity entity, int amount) => World.BroadcastAround(entity, new Blow { Hurt = { ApplyHealthChange(entity, -amount) } });

    /// <summary>Restores an entity's full health, and removes its threat list and buffs.</summary>
    public static void ResetCombat(Entity entity)
    {
        entity.CombatState.DamageByAttacker.Clear();
        entity.Buffs.Clear();
        if (entity.Character.Health < entity.Character.MostHealth) Heal(entity, (int)entity.Character.MostHealth);
    }

    private void Revive(Entity defeated)
    {
        defeated.InvulnerableUntil = world.Now + config.Players.ReviveInvulnerability;
        ReviveAt(defeated, defeated.Character.Place, (int)(config.Players.Health * config.Players.ReviveHealth));
    }

    private static Entity? Find(Entity viewer, uint id) => id == viewer.Id ? viewer : viewer.VisibleEntities.FirstOrDefault(other => other.Id == id);

    private void ResolveHit(SkillCast cast)
    {
        var (user, skill) = (cast.User, cast.Skill);
        if (user.Character.IsDown) return;
        // Players' clients report themselves where they land.
        if (skill.MovesUser && user.Session is null) world.MoveTo(user, cast.Aim);
        Entity[] targets = [.. user.VisibleEntities.Append(user).Where(other => CanAffect(cast, other) && cast.Hits(other))];
        Entity[] undecided = [.. targets.Where(cast.MayBeEvadedBy)];
        foreach (var player in undecided)
        {
            undecidedHits.Add((cast, player));
            scheduled.Enqueue(() => DecideHit(cast, player), world.Now + player.Session!.RoundTripTime + MaxDecisionDelay);
        }

        ApplyHit(cast, [.. targets.Except(undecided)]);
    }

    /// <summary>Hits a player with a creature's skill if his position is still in its area. Does nothing if that has been decided before.</summary>
    private void DecideHit(SkillCast cast, Entity player)
    {
        if (!undecidedHits.Remove((cast, player))) return;
        if (cast.User.VisibleEntities.Contains(player) && !cast.User.Character.IsDown && CanAffect(cast, player) && cast.Hits(player)) ApplyHit(cast, [player]);
    }

    /// <summary>Whether a skill has an effect on an entity. Players and creatures damage only each other, and heal only their own side.</summary>
    private bool CanAffect(SkillCast cast, Entity other)
    {
        bool isOwnSide = cast.User.Session is null == other.Session is null;
        if (cast.Skill.Damage < 0) return isOwnSide && (!other.Character.IsDown || other.Session is not null);
        return !isOwnSide && !other.Character.IsDown && !IsInvulnerable(other);
    }

    private void ApplyHit(SkillCast cast, Entity[] targets)
    {
        var (user, skill) = (cast.User, cast.Skill);
        foreach (var defeated in targets.Where(static other => other.Character.IsDown)) Revive(defeated);
        World.BroadcastAround(user, new Blow { Character = user.Id, Skill = skill.Id, Hurt = { targets.Select(other => ApplyHealthChange(other, skill.Damage)) } });
        foreach (var other in targets)
        {
            if (skill.Damage >= 0) OnDamaged(other, user, skill.Damage);
            ApplyBuff(other, skill.Buff, user);
        }
    }

    private bool IsInvulnerable(Entity entity) => world.Now < entity.InvulnerableUntil;

    private static Hurt ApplyHealthChange(Entity entity, int damage)
    {
        uint health = (uint)Math.Clamp(entity.Character.Health - damage, 0, entity.Character.MostHealth);
        int amount = (int)entity.Character.Health - (int)health;
        entity.Character.Health = health;
        return new Hurt { Target = entity.Id, Amount = amount, Health = health };
    }

    private void OnDamaged(Entity entity, Entity? attacker, int damage)
    {
        entity.CombatState.LastCombatAt = world.Now;
        // Only creatures have a threat list. It decides on their targets and on the owners of their loot.
        if (attacker is not null && entity.Session is null) entity.CombatState.DamageByAttacker[attacker] = entity.CombatState.DamageByAttacker.GetValueOrDefault(attacker) + damage;
        if (entity.Character.Health > 0) return;
        (entity.Character.IsDown, entity.Character.Speed, entity.Character.Gait, entity.MayReportFinalPosition) = (true, 0, Gait.OnFoot, true);
        entity.Buffs.Clear();
        World.BroadcastAround(entity, new Fall { Character = entity.Id, By = attacker?.Id ?? 0 });
    }

    /// <summary>Removes an entity's expired buffs, and applies one second of damage or healing of each remaining one.</summary>
    private void TickBuffs(Entity entity)
    {
        entity.Buffs.RemoveAll(buff => buff.Ends < world.Now);
        // A defeat clears the list, and so ends the loop.
        for (int i = 0; i < entity.Buffs.Count; i++)
        {
            var (kind, _, attacker) = entity.Buffs[i];
            if (kind.Damage > 0) Damage(entity, kind.Damage, attacker);
            else if (entity.Character.Health < entity.Character.MostHealth) Heal(entity, -kind.Damage);
        }
    }

    private void Regenerate(Entity entity)
    {
        var character = entity.Character;
        if (character.IsDown || character.Health == character.MostHealth || world.Now - entity.CombatState.LastCombatAt < config.Players.RegenerationDelay) return;
        Heal(entity, (int)(config.Players.Regeneration * RegenerationInterval));
    }
}
