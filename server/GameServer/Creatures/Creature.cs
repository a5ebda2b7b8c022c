using GameServer.Fights;
using GameServer.Land;
using GameServer.Messages;

namespace GameServer.Creatures;

/// <summary>The AI of one creature and its respawning: it waits at its home, attacks players nearby, and returns when led too far away.</summary>
/// <param name="instanceId">0 for the valley. In any other instance, which is private to a player, the creature doesn't respawn.</param>
internal sealed class Creature(CreatureContext context, CreatureKind kind, Place home, uint instanceId = 0)
{
    /// <summary>Seconds from a creature's defeat until it despawns: longer for the boss of the vaults, whose fall clients show in slow motion.</summary>
    private const double CorpseSeconds = 5, BossCorpseSeconds = 8;

    /// <summary>Seconds for which clients show the spawn animation. Until then, the creature neither moves nor attacks.</summary>
    private const double SpawnSeconds = 2;

    /// <summary>Seconds between two position updates that players receive while the creature moves.</summary>
    private const double MoveReportInterval = 0.2;

    /// <summary>The distance to the target after a leap, in metres.</summary>
    private const float LeapDistance = 1.5f;

    /// <summary>
    /// The distance in metres that attackers of one target keep from each other if there is room, so that the target stays visible.
    /// </summary>
    private const float MinSpacing = 1.3f;

    /// <summary>How much more spacing another attack position must offer for a creature in range to move there, in metres.</summary>
    private const float MinSpacingGain = 0.1f;

    /// <summary>
    /// By how much nearer another player must be to become the target, in metres. Otherwise, a creature between two players would turn to and fro.
    /// </summary>
    private const float TargetLead = 1.5f;

    /// <summary>The distance at which a destination counts as reached, in metres, and the smallest angle for a turn, in degrees.</summary>
    private const float ArrivalDistance = 0.4f, TurnThreshold = 12;

    /// <summary>While no skill is ready, the creature retreats from a target nearer than this fraction of its preferred distance.</summary>
    private const float RetreatFraction = 0.6f;

    /// <summary>Where to look for an attack position, best first: angular steps around the target, with 0 towards the creature.</summary>
    private static readonly int[] attackDirections = [0, 1, -1, 2, -2, 3, -3, 4, -4, 5, -5];

    private readonly World world = context.World;
    private readonly Ground ground = context.Ground;
    private readonly PathFollower pathFollower = new(context.Ground);
    private readonly (float Below, float Pace, Skill[] Skills)[] phases =
        [.. kind.AllPhases.Select(phase => (phase.HealthBelow, phase.Speed, Array.ConvertAll(phase.Skills, name => context.Config.Skills[name])))];

    private Entity? entity, lastTarget;
    private double spawnedAt, defeatedAt, lastMoveReport;

    /// <summary>
    /// Whether the creature returns home because it couldn't reach its target, until the way to a player is free; and whether it does because it was
    /// led too far away, which ends halfway. Meanwhile it doesn't attack.
    /// </summary>
    private bool isReturning, isTooFar;

    public event Action? Defeated;

    /// <summary>Whether the creature has despawned from a private instance, where it never respawns.</summary>
    public bool IsRemoved { get; private set; }

    /// <summary>Whether the creature is in daylight, which doesn't reach the vaults.</summary>
    private bool IsDay => instanceId == 0 && context.DayClock.IsDay;

    private bool IsRespawnBlocked => IsDay || (instanceId == 0 && context.Lanterns.IsProtected(home.Spot));

    public void Think()
    {
        if (entity is not null) entity.Character.IsSpawning = world.Now < spawnedAt + SpawnSeconds;
        if (entity is null)
        {
            if (!IsDay && (defeatedAt == 0 || (world.Now > defeatedAt + kind.RespawnSeconds && !IsRespawnBlocked))) Spawn();
        }
        else if (entity.VisibleEntities.Count == 0 && !world.IsPaused(instanceId))
        {
            ResetUnobserved(entity);
        }
        else if (entity.Character.IsDown)
        {
            UpdateCorpse(entity);
        }
        else if (IsDay)
        {
            context.Combat.Damage(entity, (int)entity.Character.Health);
        }
        else if (entity.VisibleEntities.Count > 0 && !entity.Character.IsSpawning && world.Now >= entity.CombatState.BusyUntil)
        {
            UpdateBehaviour(entity);
        }
    }

    private void Spawn()
    {
        var place = home.Clone();
        place.Y = ground.HeightAt(home.Spot, home.Y);
        var character = new Character { Id = world.CreateId(), Kind = kind.Id, Place = place, Health = (uint)kind.Health, MostHealth = (uint)kind.Health, IsSpawning = true };
        entity = new Entity(character) { InstanceId = instanceId };
        (spawnedAt, defeatedAt, isReturning, isTooFar) = (world.Now, 0, false, false);
        world.Add(entity);
    }

    private void Despawn(Entity entity)
    {
        world.Remove(entity);
        this.entity = null;
        IsRemoved = instanceId != 0;
    }

    private void UpdateCorpse(Entity entity)
    {
        if (defeatedAt == 0)
        {
            defeatedAt = world.Now;
            if (entity.CombatState.DamageByAttacker.Count > 0) context.Drops.DropLoot(entity, kind);
            Defeated?.Invoke();
        }

        if (world.Now > defeatedAt + (instanceId == 0 ? CorpseSeconds : BossCorpseSeconds)) Despawn(entity);
    }

    /// <summary>
    /// Handles a creature that no player sees: despawns it if it is defeated or in a private instance, else moves it home and restores its
    /// health.
    /// </summary>
    private void ResetUnobserved(Entity entity)
    {
        if (instanceId != 0 || entity.Character.IsDown)
        {
            if (defeatedAt == 0) defeatedAt = world.Now;
            Despawn(entity);
            return;
        }

        Combat.ResetCombat(entity);
        if (entity.Spot == home.Spot) return;
        entity.Character.Speed = 0;
        MoveTo(entity, home.Spot);
    }

    private void UpdateBehaviour(Entity entity)
    {
        float health = entity.Character.Health / (float)entity.Character.MostHealth;
        var (_, speed, skills) = phases.Last(phase => health <= phase.Below);
        isTooFar = Vector2.Distance(entity.Spot, home.Spot) > (isTooFar ? kind.LeashRange / 2 : kind.LeashRange);
        // Forgets its attackers, or it would turn back to them halfway. There, whoever follows it and attacks again becomes its target.
        if (isTooFar) entity.CombatState.DamageByAttacker.Clear();
        var target = isTooFar ? null : FindTarget(entity);
        // The way becomes free when a player leaves the water, for example.
        if (isReturning && target is not null && ground.IsWalkable(entity.Spot, target.Spot)) isReturning = false;
        if (!isReturning && target is not null)
        {
            if (!TryUseSkill(entity, target, skills)) Approach(entity, target, speed, skills.Select(static skill => skill.Range).Append(kind.PreferredDistance + ArrivalDistance).Min());
            return;
        }

        if (Vector2.Distance(entity.Spot, home.Spot) > ArrivalDistance)
        {
            // Otherwise, players could defeat it from the water or a roof, where it can't reach them.
            if (isReturning || isTooFar || IsAttackedFromOutOfReach(entity)) entity.InvulnerableUntil = world.Now + (2 * CreatureManager.ThinkInterval);
            Walk(entity, home.Spot, speed);
            return;
        }

        isReturning = false;
        Combat.ResetCombat(entity);
        Stand(entity, entity.Character.Place.Yaw);
    }

    /// <summary>Whether the creature has an attacker above its reach. Only valid while it has no target: any other attacker would be one.</summary>
    private static bool IsAttackedFromOutOfReach(Entity entity) =>
        entity.VisibleEntities.Any(other => !other.Character.IsDown && entity.CombatState.DamageByAttacker.ContainsKey(other));

    /// <summary>
    /// Returns the nearest player in the area of interest who has damaged the creature, else the nearest in aggro range, or null. Leaves out those
    /// above its reach, in flight or on a roof.
    /// </summary>
    private Entity? FindTarget(Entity entity) => lastTarget = entity.VisibleEntities
        .Where(other => !other.Character.IsDown && other.Character.Place.Y - ground.HeightAt(other.Spot, entity.Character.Place.Y) < SkillCast.CreatureReach && (entity.CombatState.DamageByAttacker.ContainsKey(other) || entity.DistanceTo(other) < kind.AggroRange))
        .MinBy(other => (!entity.CombatState.DamageByAttacker.ContainsKey(other), entity.DistanceTo(other) - (other == lastTarget ? TargetLead : 0)));

    private bool TryUseSkill(Entity entity, Entity target, Skill[] skills)
    {
        float distance = entity.DistanceTo(target);
        var landing = entity.Spot;
        if (skills.FirstOrDefault(IsOfUse) is not { } skill) return false;
        Halt(entity);
        var place = target.Character.Place.Clone();
        place.Yaw = PlaceMath.YawFromDirection(target.Spot - entity.Spot);
        if (skill.MovesUser) (place.X, place.Z) = landing;
        context.Combat.BeginCast(entity, skill, target, place);
        return true;

        bool IsOfUse(Skill skill)
        {
            if (distance > skill.Range || !entity.CombatState.IsReady(skill, world.Now)) return false;
            if (!skill.MovesUser) return true;
            if (distance > LeapDistance) landing = FindAttackPosition(entity, target, LeapDistance, OtherAttackers(entity, target));
            return ground.IsWalkable(entity.Spot, landing);
        }
    }

    /// <summary>
    /// Walks one step towards the best attack position, or stands and faces the target if the current position is good enough. If no path
    /// leads any nearer to the target, the creature starts to return home.
    /// </summary>
    /// <param name="maxDistance">The distance to the target from which all skills reach it, and at which the creature may stand.</param>
    private void Approach(Entity entity, Entity target, float speed, float maxDistance)
    {
        float distance = entity.DistanceTo(target);
        var others = OtherAttackers(entity, target);
        var place = FindAttackPosition(entity, target, kind.PreferredDistance, others);
        if (distance >= kind.PreferredDistance * RetreatFraction && distance <= maxDistance)
        {
            // Of two creatures at the same position, the one with the lower id stays; in a crowd, all do.
            float room = SpacingAt(entity.Spot, others.Where(other => other.Id < entity.Id));
            if (room >= MinSpacing || SpacingAt(place, others) < room + MinSpacingGain)
            {
                Stand(entity, PlaceMath.YawFromDirection(target.Spot - entity.Spot));
                return;
            }
        }

        Walk(entity, place, speed);
        isReturning = pathFollower.IsStuck && distance > maxDistance;
    }

    /// <summary>
    /// Returns a position around the target from which to attack: the first that is walkable and keeps the minimum spacing from other
    /// creatures, or else the one with the most spacing.
    /// </summary>
    private Vector2 FindAttackPosition(Entity entity, Entity target, float distance, Entity[] others)
    {
        float bearing = PlaceMath.YawFromDirection(entity.Spot - target.Spot);
        float step = float.RadiansToDegrees(MathF.Asin(MathF.Min(1, MinSpacing / 2 / distance))) + 1;
        return attackDirections.Select(side => target.Spot + (PlaceMath.DirectionFromYaw(bearing + (side * step)) * distance)).MaxBy(place => ground.IsWalkable(place) ? SpacingAt(place, others) : -1);
    }

    private static Entity[] OtherAttackers(Entity entity, Entity target) => [.. target.VisibleEntities.Where(other => other.Session is null && other != entity && !other.Character.IsDown)];

    /// <summary>Returns the distance from a position to the nearest of the other creatures, but at most <see cref="MinSpacing"/>.</summary>
    private static float SpacingAt(Vector2 place, IEnumerable<Entity> others) =>
        others.Select(other => Vector2.Distance(other.Spot, place)).Append(MinSpacing).Min();

    // ---- Moving ----------------------------------------------------------------------------------------------

    private void Walk(Entity entity, Vector2 to, float speed)
    {
        to = pathFollower.NextWaypoint(entity.Spot, to, world.Now);
        if (to == entity.Spot)
        {
            Halt(entity);
            return;
        }

        var character = entity.Character;
        character.Place.Yaw = PlaceMath.YawFromDirection(to - entity.Spot);
        MoveTo(entity, PlaceMath.MoveTowards(entity.Spot, to, speed * CreatureManager.ThinkInterval));
        if (character.Speed > 0 && world.Now < lastMoveReport + MoveReportInterval) return;
        (character.Speed, lastMoveReport) = (speed, world.Now);
        World.BroadcastToOthers(entity, new Move { Character = entity.Id, Place = character.Place, Speed = speed });
    }

    private void Stand(Entity entity, float yaw)
    {
        Halt(entity);
        if (PlaceMath.AngleBetween(entity.Character.Place.Yaw, yaw) < TurnThreshold) return;
        entity.Character.Place.Yaw = yaw;
        World.BroadcastToOthers(entity, new Turn { Character = entity.Id, Yaw = yaw });
    }

    private static void Halt(Entity entity)
    {
        if (entity.Character.Speed == 0) return;
        entity.Character.Speed = 0;
        World.BroadcastToOthers(entity, new Stop { Character = entity.Id, Place = entity.Character.Place });
    }

    private void MoveTo(Entity entity, Vector2 spot) => world.MoveTo(entity, new Place { X = spot.X, Y = ground.HeightAt(spot, entity.Character.Place.Y), Z = spot.Y, Yaw = entity.Character.Place.Yaw });
}
