using GameServer.Fights;
using GameServer.Land;
using GameServer.Loot;
using GameServer.Messages;

namespace GameServer.Creatures;

/// <summary>Who lives at one home: waits there for people, fights them, gives up, falls, and comes back.</summary>
internal sealed class Creature(World world, Combat combat, Drops drops, Ground ground, CreatureKind kind, Skill[] skills, Vector2 home)
{
    /// <summary>How long one who has fallen still lies there, in seconds.</summary>
    private const double Lies = 5;

    /// <summary>Seconds between two reports on the way.</summary>
    private const double Interval = 0.2;

    /// <summary>Whoever leaps comes down so far before the one he leaps at.</summary>
    private const float ArmsLength = 0.8f;

    /// <summary>So near to where one wants to be is near enough, and so far off is a look that is worth a turn, in degrees.</summary>
    private const float Near = 0.4f, Aside = 12;

    private readonly Guide guide = new(ground);
    private Being? being;
    private double fell, told;
    private bool hasGivenUp;

    public void Think(float seconds)
    {
        if (being is null)
        {
            if (fell == 0 || world.Now > fell + kind.Returns) Come();
        }
        else if (being.Character.IsDown)
        {
            Lie(being);
        }
        else if (being.Near.Count == 0)
        {
            Sleep(being);
        }
        else if (world.Now >= being.Fighter.BusyUntil)
        {
            Live(being, seconds);
        }
    }

    private void Come()
    {
        var place = new Place { X = home.X, Y = ground.HeightAt(home, 0), Z = home.Y, Yaw = Random.Shared.Next(360) };
        being = new Being(new Character { Id = world.CreateId(), Kind = kind.Id, Place = place, Health = (uint)kind.Health, MostHealth = (uint)kind.Health });
        (fell, hasGivenUp) = (0, false);
        world.Add(being);
    }

    private void Lie(Being being)
    {
        if (fell == 0)
        {
            fell = world.Now;
            drops.Leave(being, kind);
        }

        if (world.Now < fell + Lies) return;
        world.Remove(being);
        this.being = null;
    }

    /// <summary>Where nobody is, everything is as it was.</summary>
    private void Sleep(Being being)
    {
        if (being.Spot == home) return;
        Combat.Mend(being);
        being.Character.Speed = 0;
        PutAt(being, home);
    }

    private void Live(Being being, float seconds)
    {
        hasGivenUp |= Vector2.Distance(being.Spot, home) > kind.Strays;
        if (!hasGivenUp && FindFoe(being) is { } foe)
        {
            if (!TryStrike(being, foe)) Approach(being, foe, seconds);
            return;
        }

        if (Vector2.Distance(being.Spot, home) > Near)
        {
            Go(being, home, seconds);
            return;
        }

        hasGivenUp = false;
        Combat.Mend(being);
        Stand(being, being.Character.Place.Yaw);
    }

    /// <summary>Who has harmed it comes first, wherever they stand, and then the nearest.</summary>
    private Being? FindFoe(Being being) => being.Near
        .Where(other => !other.Character.IsDown && (being.Fighter.HarmedBy.ContainsKey(other) || being.DistanceTo(other) < kind.Notices))
        .MinBy(other => (!being.Fighter.HarmedBy.ContainsKey(other), being.DistanceTo(other)));

    private bool TryStrike(Being being, Being foe)
    {
        float distance = being.DistanceTo(foe);
        var landing = Places.Towards(being.Spot, foe.Spot, Math.Max(0, distance - ArmsLength));
        if (skills.FirstOrDefault(IsOfUse) is not { } skill) return false;
        Halt(being);
        var place = foe.Character.Place.Clone();
        place.Yaw = Places.YawOf(foe.Spot - being.Spot);
        if (skill.Carries) (place.X, place.Z) = landing;
        combat.Begin(being, skill, foe, place);
        return true;

        bool IsOfUse(Skill skill) => distance <= skill.Reach && being.Fighter.IsReady(skill, world.Now) && (!skill.Carries || ground.IsFree(being.Spot, landing));
    }

    /// <summary>Comes as near as it likes to be, or goes back to there.</summary>
    private void Approach(Being being, Being foe, float seconds)
    {
        var away = being.Spot - foe.Spot;
        float distance = away.Length();
        if (MathF.Abs(distance - kind.Keeps) <= Near || distance == 0) Stand(being, Places.YawOf(-away));
        else Go(being, foe.Spot + (away * (kind.Keeps / distance)), seconds);
    }

    // ---- Moving ----------------------------------------------------------------------------------------------

    private void Go(Being being, Vector2 to, float seconds)
    {
        var character = being.Character;
        to = guide.Lead(being.Spot, to, world.Now);
        if (to == being.Spot)
        {
            Halt(being);
            return;
        }

        character.Place.Yaw = Places.YawOf(to - being.Spot);
        PutAt(being, Places.Towards(being.Spot, to, kind.Pace * seconds));
        if (character.Speed > 0 && world.Now < told + Interval) return;
        (character.Speed, told) = (kind.Pace, world.Now);
        World.TellNear(being, new Move { Character = being.Id, Place = character.Place, Speed = kind.Pace });
    }

    private void Stand(Being being, float yaw)
    {
        Halt(being);
        if (Places.Between(being.Character.Place.Yaw, yaw) < Aside) return;
        being.Character.Place.Yaw = yaw;
        World.TellNear(being, new Turn { Character = being.Id, Yaw = yaw });
    }

    private static void Halt(Being being)
    {
        if (being.Character.Speed == 0) return;
        being.Character.Speed = 0;
        World.TellNear(being, new Stop { Character = being.Id, Place = being.Character.Place });
    }

    private void PutAt(Being being, Vector2 spot) => world.Put(being, new Place { X = spot.X, Y = ground.HeightAt(spot, being.Character.Place.Y), Z = spot.Y, Yaw = being.Character.Place.Yaw });
}
