using GameServer.Fights;
using GameServer.Land;
using GameServer.Messages;

namespace GameServer.Creatures;

/// <summary>The AI of one creature and its respawning: it waits at its home, attacks players nearby, and returns when led too far away.</summary>
/// <param name="realm">The creature's instance. In a private one, it doesn't respawn.</param>
internal sealed class Creature(Surroundings around, CreatureKind kind, Place home, uint realm = 0)
{
    /// <summary>Seconds until a defeated creature despawns.</summary>
    private const double Lies = 5;

    /// <summary>Seconds between two position updates while moving.</summary>
    private const double Interval = 0.2;

    /// <summary>The distance to the target after a leap, in metres.</summary>
    private const float ArmsLength = 1.5f;

    /// <summary>The minimum distance between attackers, if there is room, so that their target stays visible.</summary>
    private const float Elbowroom = 1.3f;

    /// <summary>The minimum gain of spacing, in metres, for which a creature moves to another position.</summary>
    private const float Worthwhile = 0.1f;

    /// <summary>The distance at which a destination counts as reached, in metres, and the smallest angle for a turn, in degrees.</summary>
    private const float Near = 0.4f, Aside = 12;

    /// <summary>The creature retreats when its target is nearer than this fraction of its preferred distance.</summary>
    private const float Crowded = 0.6f;

    /// <summary>The order in which positions around the target are tried, as multiples of an angle. 0 is where the creature comes from.</summary>
    private static readonly int[] sides = [0, 1, -1, 2, -2, 3, -3, 4, -4, 5, -5];

    private readonly World world = around.World;
    private readonly Ground ground = around.Ground;
    private readonly Guide guide = new(around.Ground);
    private readonly (float Below, float Pace, Skill[] Skills)[] phases =
        [.. kind.AllPhases.Select(phase => (phase.Below, phase.Pace, Array.ConvertAll(phase.Skills, name => around.Numbers.Skills[name])))];

    private Being? being;
    private double fell, told;
    private bool hasGivenUp;

    public event Action? Fell;

    /// <summary>Whether the creature has been removed for good.</summary>
    public bool IsOver { get; private set; }

    /// <summary>Whether it is day here. Neither daylight nor lanterns reach the vaults.</summary>
    private bool IsDay => realm == 0 && around.Hours.IsDay;

    private bool IsKeptAway => IsDay || (realm == 0 && around.Lanterns.Keep(home.Spot));

    public void Think()
    {
        if (being is null)
        {
            if (!IsDay && (fell == 0 || (world.Now > fell + kind.Returns && !IsKeptAway))) Come();
        }
        else if (being.Near.Count == 0)
        {
            Sleep(being);
        }
        else if (being.Character.IsDown)
        {
            Lie(being);
        }
        else if (IsDay)
        {
            around.Combat.Harm(being, (int)being.Character.Health);
        }
        else if (world.Now >= being.Fighter.BusyUntil)
        {
            Live(being);
        }
    }

    private void Come()
    {
        var place = home.Clone();
        place.Y = ground.HeightAt(home.Spot, home.Y);
        being = new Being(new Character { Id = world.CreateId(), Kind = kind.Id, Place = place, Health = (uint)kind.Health, MostHealth = (uint)kind.Health }) { Realm = realm };
        (fell, hasGivenUp) = (0, false);
        world.Add(being);
    }

    private void Go(Being being)
    {
        world.Remove(being);
        this.being = null;
        IsOver = realm != 0;
    }

    private void Lie(Being being)
    {
        if (fell == 0)
        {
            fell = world.Now;
            if (being.Fighter.HarmedBy.Count > 0) around.Drops.Leave(being, kind);
            Fell?.Invoke();
        }

        if (world.Now > fell + Lies) Go(being);
    }

    /// <summary>Resets a creature that no player sees: it is at its home again with full health.</summary>
    private void Sleep(Being being)
    {
        if (realm != 0 || being.Character.IsDown)
        {
            if (fell == 0) fell = world.Now;
            Go(being);
            return;
        }

        Combat.Mend(being);
        if (being.Spot == home.Spot) return;
        being.Character.Speed = 0;
        PutAt(being, home.Spot);
    }

    private void Live(Being being)
    {
        float health = being.Character.Health / (float)being.Character.MostHealth;
        var (_, pace, skills) = phases.Last(phase => health <= phase.Below);
        hasGivenUp |= Vector2.Distance(being.Spot, home.Spot) > kind.Strays;
        if (!hasGivenUp && FindFoe(being) is { } foe)
        {
            if (!TryStrike(being, foe, skills)) Approach(being, foe, pace);
            return;
        }

        if (Vector2.Distance(being.Spot, home.Spot) > Near)
        {
            Walk(being, home.Spot, pace);
            return;
        }

        hasGivenUp = false;
        Combat.Mend(being);
        Stand(being, being.Character.Place.Yaw);
    }

    /// <summary>Returns the target: entities that have damaged the creature first, at any distance, then the nearest one that it notices.</summary>
    private Being? FindFoe(Being being) => being.Near
        .Where(other => !other.Character.IsDown && (being.Fighter.HarmedBy.ContainsKey(other) || being.DistanceTo(other) < kind.Notices))
        .MinBy(other => (!being.Fighter.HarmedBy.ContainsKey(other), being.DistanceTo(other)));

    private bool TryStrike(Being being, Being foe, Skill[] skills)
    {
        float distance = being.DistanceTo(foe);
        var landing = being.Spot;
        if (skills.FirstOrDefault(IsOfUse) is not { } skill) return false;
        Halt(being);
        var place = foe.Character.Place.Clone();
        place.Yaw = Places.YawOf(foe.Spot - being.Spot);
        if (skill.Carries) (place.X, place.Z) = landing;
        around.Combat.Begin(being, skill, foe, place);
        return true;

        bool IsOfUse(Skill skill)
        {
            if (distance > skill.Reach || !being.Fighter.IsReady(skill, world.Now)) return false;
            if (!skill.Carries) return true;
            if (distance > ArmsLength) landing = FindRoom(being, foe, ArmsLength, OthersAround(being, foe));
            return ground.IsFree(being.Spot, landing);
        }
    }

    /// <summary>
    /// Moves to the creature's preferred distance from the target, beside other attackers, and retreats when the target comes much nearer.
    /// </summary>
    private void Approach(Being being, Being foe, float pace)
    {
        float distance = being.DistanceTo(foe);
        var others = OthersAround(being, foe);
        var place = FindRoom(being, foe, kind.Keeps, others);
        if (distance >= kind.Keeps * Crowded && distance <= kind.Keeps + Near)
        {
            // Of two creatures at the same position, the one with the lower id stays; in a crowd, all do.
            float room = RoomAt(being.Spot, others.Where(other => other.Id < being.Id));
            if (room >= Elbowroom || RoomAt(place, others) < room + Worthwhile)
            {
                Stand(being, Places.YawOf(foe.Spot - being.Spot));
                return;
            }
        }

        Walk(being, place, pace);
        hasGivenUp = guide.IsAtEnd && distance > kind.Keeps + Near;
    }

    /// <summary>Returns the first walkable position at a distance from the target that has enough space, or else the one with the most.</summary>
    private Vector2 FindRoom(Being being, Being foe, float distance, Being[] others)
    {
        float bearing = Places.YawOf(being.Spot - foe.Spot);
        float step = float.RadiansToDegrees(MathF.Asin(MathF.Min(1, Elbowroom / 2 / distance))) + 1;
        return sides.Select(side => foe.Spot + (Places.WayOf(bearing + (side * step)) * distance)).MaxBy(place => ground.IsFree(place) ? RoomAt(place, others) : -1);
    }

    private static Being[] OthersAround(Being being, Being foe) => [.. foe.Near.Where(other => other.Player is null && other != being && !other.Character.IsDown)];

    /// <summary>Returns the distance from a position to the nearest other creature, at most the minimum spacing.</summary>
    private static float RoomAt(Vector2 place, IEnumerable<Being> others) =>
        others.Select(other => Vector2.Distance(other.Spot, place)).Append(Elbowroom).Min();

    // ---- Moving ----------------------------------------------------------------------------------------------

    private void Walk(Being being, Vector2 to, float pace)
    {
        to = guide.Lead(being.Spot, to, world.Now);
        if (to == being.Spot)
        {
            Halt(being);
            return;
        }

        var character = being.Character;
        character.Place.Yaw = Places.YawOf(to - being.Spot);
        PutAt(being, Places.Towards(being.Spot, to, pace * Wildlife.Step));
        if (character.Speed > 0 && world.Now < told + Interval) return;
        (character.Speed, told) = (pace, world.Now);
        World.TellOthers(being, new Move { Character = being.Id, Place = character.Place, Speed = pace });
    }

    private void Stand(Being being, float yaw)
    {
        Halt(being);
        if (Places.Between(being.Character.Place.Yaw, yaw) < Aside) return;
        being.Character.Place.Yaw = yaw;
        World.TellOthers(being, new Turn { Character = being.Id, Yaw = yaw });
    }

    private static void Halt(Being being)
    {
        if (being.Character.Speed == 0) return;
        being.Character.Speed = 0;
        World.TellOthers(being, new Stop { Character = being.Id, Place = being.Character.Place });
    }

    private void PutAt(Being being, Vector2 spot) => world.Put(being, new Place { X = spot.X, Y = ground.HeightAt(spot, being.Character.Place.Y), Z = spot.Y, Yaw = being.Character.Place.Yaw });
}
