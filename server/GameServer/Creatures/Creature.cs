using GameServer.Fights;
using GameServer.Land;
using GameServer.Messages;

namespace GameServer.Creatures;

/// <summary>The AI of one creature and its respawning: it waits at its home, attacks players nearby, and returns when led too far away.</summary>
/// <param name="realm">The creature's instance. In a private one, it doesn't respawn.</param>
internal sealed class Creature(CreatureContext around, CreatureKind kind, Place home, uint realm = 0)
{
    /// <summary>Seconds until a defeated creature despawns.</summary>
    private const double CorpseSeconds = 5;

    /// <summary>Seconds between two position updates while moving.</summary>
    private const double MoveReportInterval = 0.2;

    /// <summary>The distance to the target after a leap, in metres.</summary>
    private const float LeapDistance = 1.5f;

    /// <summary>The minimum distance between attackers, if there is room, so that their target stays visible.</summary>
    private const float MinSpacing = 1.3f;

    /// <summary>The minimum gain of spacing, in metres, for which a creature moves to another position.</summary>
    private const float MinSpacingGain = 0.1f;

    /// <summary>The distance at which a destination counts as reached, in metres, and the smallest angle for a turn, in degrees.</summary>
    private const float ArrivalDistance = 0.4f, TurnThreshold = 12;

    /// <summary>The creature retreats when its target is nearer than this fraction of its preferred distance.</summary>
    private const float RetreatFraction = 0.6f;

    /// <summary>The order in which positions around the target are tried, as multiples of an angle. 0 is where the creature comes from.</summary>
    private static readonly int[] sides = [0, 1, -1, 2, -2, 3, -3, 4, -4, 5, -5];

    private readonly World world = around.World;
    private readonly Ground ground = around.Ground;
    private readonly PathFollower pathFollower = new(around.Ground);
    private readonly (float Below, float Pace, Skill[] Skills)[] phases =
        [.. kind.AllPhases.Select(phase => (phase.HealthBelow, phase.Speed, Array.ConvertAll(phase.Skills, name => around.Numbers.Skills[name])))];

    private Entity? entity;
    private double defeatedAt, lastMoveReport;
    private bool isReturning;

    public event Action? Defeated;

    /// <summary>Whether the creature has been removed for good.</summary>
    public bool IsRemoved { get; private set; }

    /// <summary>Whether it is day here. Neither daylight nor lanterns reach the vaults.</summary>
    private bool IsDay => realm == 0 && around.Hours.IsDay;

    private bool IsRespawnBlocked => IsDay || (realm == 0 && around.Lanterns.IsProtected(home.Spot));

    public void Think()
    {
        if (entity is null)
        {
            if (!IsDay && (defeatedAt == 0 || (world.Now > defeatedAt + kind.RespawnSeconds && !IsRespawnBlocked))) Spawn();
        }
        else if (entity.VisibleEntities.Count == 0)
        {
            ResetUnobserved(entity);
        }
        else if (entity.Character.IsDown)
        {
            UpdateCorpse(entity);
        }
        else if (IsDay)
        {
            around.Combat.Damage(entity, (int)entity.Character.Health);
        }
        else if (world.Now >= entity.CombatState.BusyUntil)
        {
            UpdateBehaviour(entity);
        }
    }

    private void Spawn()
    {
        var place = home.Clone();
        place.Y = ground.HeightAt(home.Spot, home.Y);
        entity = new Entity(new Character { Id = world.CreateId(), Kind = kind.Id, Place = place, Health = (uint)kind.Health, MostHealth = (uint)kind.Health }) { InstanceId = realm };
        (defeatedAt, isReturning) = (0, false);
        world.Add(entity);
    }

    private void Despawn(Entity being)
    {
        world.Remove(being);
        this.entity = null;
        IsRemoved = realm != 0;
    }

    private void UpdateCorpse(Entity being)
    {
        if (defeatedAt == 0)
        {
            defeatedAt = world.Now;
            if (being.CombatState.DamageByAttacker.Count > 0) around.Drops.DropLoot(being, kind);
            Defeated?.Invoke();
        }

        if (world.Now > defeatedAt + CorpseSeconds) Despawn(being);
    }

    /// <summary>Resets a creature that no player sees: it is at its home again with full health.</summary>
    private void ResetUnobserved(Entity being)
    {
        if (realm != 0 || being.Character.IsDown)
        {
            if (defeatedAt == 0) defeatedAt = world.Now;
            Despawn(being);
            return;
        }

        Combat.ResetCombat(being);
        if (being.Spot == home.Spot) return;
        being.Character.Speed = 0;
        MoveTo(being, home.Spot);
    }

    private void UpdateBehaviour(Entity being)
    {
        float health = being.Character.Health / (float)being.Character.MostHealth;
        var (_, pace, skills) = phases.Last(phase => health <= phase.Below);
        isReturning |= Vector2.Distance(being.Spot, home.Spot) > kind.LeashRange;
        if (!isReturning && FindTarget(being) is { } foe)
        {
            if (!TryUseSkill(being, foe, skills)) Approach(being, foe, pace);
            return;
        }

        if (Vector2.Distance(being.Spot, home.Spot) > ArrivalDistance)
        {
            Walk(being, home.Spot, pace);
            return;
        }

        isReturning = false;
        Combat.ResetCombat(being);
        Stand(being, being.Character.Place.Yaw);
    }

    /// <summary>Returns the target: entities that have damaged the creature first, at any distance, then the nearest one that it notices.</summary>
    private Entity? FindTarget(Entity being) => being.VisibleEntities
        .Where(other => !other.Character.IsDown && (being.CombatState.DamageByAttacker.ContainsKey(other) || being.DistanceTo(other) < kind.AggroRange))
        .MinBy(other => (!being.CombatState.DamageByAttacker.ContainsKey(other), being.DistanceTo(other)));

    private bool TryUseSkill(Entity being, Entity foe, Skill[] skills)
    {
        float distance = being.DistanceTo(foe);
        var landing = being.Spot;
        if (skills.FirstOrDefault(IsOfUse) is not { } skill) return false;
        Halt(being);
        var place = foe.Character.Place.Clone();
        place.Yaw = PlaceMath.YawFromDirection(foe.Spot - being.Spot);
        if (skill.MovesUser) (place.X, place.Z) = landing;
        around.Combat.Begin(being, skill, foe, place);
        return true;

        bool IsOfUse(Skill skill)
        {
            if (distance > skill.Range || !being.CombatState.IsReady(skill, world.Now)) return false;
            if (!skill.MovesUser) return true;
            if (distance > LeapDistance) landing = FindAttackPosition(being, foe, LeapDistance, OtherAttackers(being, foe));
            return ground.IsWalkable(being.Spot, landing);
        }
    }

    /// <summary>
    /// Moves to the creature's preferred distance from the target, beside other attackers, and retreats when the target comes much nearer.
    /// </summary>
    private void Approach(Entity being, Entity foe, float pace)
    {
        float distance = being.DistanceTo(foe);
        var others = OtherAttackers(being, foe);
        var place = FindAttackPosition(being, foe, kind.PreferredDistance, others);
        if (distance >= kind.PreferredDistance * RetreatFraction && distance <= kind.PreferredDistance + ArrivalDistance)
        {
            // Of two creatures at the same position, the one with the lower id stays; in a crowd, all do.
            float room = SpacingAt(being.Spot, others.Where(other => other.Id < being.Id));
            if (room >= MinSpacing || SpacingAt(place, others) < room + MinSpacingGain)
            {
                Stand(being, PlaceMath.YawFromDirection(foe.Spot - being.Spot));
                return;
            }
        }

        Walk(being, place, pace);
        isReturning = pathFollower.IsUnreachable && distance > kind.PreferredDistance + ArrivalDistance;
    }

    /// <summary>Returns the first walkable position at a distance from the target that has enough space, or else the one with the most.</summary>
    private Vector2 FindAttackPosition(Entity being, Entity foe, float distance, Entity[] others)
    {
        float bearing = PlaceMath.YawFromDirection(being.Spot - foe.Spot);
        float step = float.RadiansToDegrees(MathF.Asin(MathF.Min(1, MinSpacing / 2 / distance))) + 1;
        return sides.Select(side => foe.Spot + (PlaceMath.DirectionFromYaw(bearing + (side * step)) * distance)).MaxBy(place => ground.IsWalkable(place) ? SpacingAt(place, others) : -1);
    }

    private static Entity[] OtherAttackers(Entity being, Entity foe) => [.. foe.VisibleEntities.Where(other => other.Session is null && other != being && !other.Character.IsDown)];

    /// <summary>Returns the distance from a position to the nearest other creature, at most the minimum spacing.</summary>
    private static float SpacingAt(Vector2 place, IEnumerable<Entity> others) =>
        others.Select(other => Vector2.Distance(other.Spot, place)).Append(MinSpacing).Min();

    // ---- Moving ----------------------------------------------------------------------------------------------

    private void Walk(Entity being, Vector2 to, float pace)
    {
        to = pathFollower.NextWaypoint(being.Spot, to, world.Now);
        if (to == being.Spot)
        {
            Halt(being);
            return;
        }

        var character = being.Character;
        character.Place.Yaw = PlaceMath.YawFromDirection(to - being.Spot);
        MoveTo(being, PlaceMath.MoveTowards(being.Spot, to, pace * CreatureManager.ThinkInterval));
        if (character.Speed > 0 && world.Now < lastMoveReport + MoveReportInterval) return;
        (character.Speed, lastMoveReport) = (pace, world.Now);
        World.BroadcastToOthers(being, new Move { Character = being.Id, Place = character.Place, Speed = pace });
    }

    private void Stand(Entity being, float yaw)
    {
        Halt(being);
        if (PlaceMath.AngleBetween(being.Character.Place.Yaw, yaw) < TurnThreshold) return;
        being.Character.Place.Yaw = yaw;
        World.BroadcastToOthers(being, new Turn { Character = being.Id, Yaw = yaw });
    }

    private static void Halt(Entity being)
    {
        if (being.Character.Speed == 0) return;
        being.Character.Speed = 0;
        World.BroadcastToOthers(being, new Stop { Character = being.Id, Place = being.Character.Place });
    }

    private void MoveTo(Entity being, Vector2 spot) => world.MoveTo(being, new Place { X = spot.X, Y = ground.HeightAt(spot, being.Character.Place.Y), Z = spot.Y, Yaw = being.Character.Place.Yaw });
}
