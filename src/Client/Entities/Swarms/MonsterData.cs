using Engine.Physics;
using KX.Const;
using Scripting;

namespace KX.Entites;

/// <summary>
/// The configuration of one kind of monster, in metres and seconds. Scripts give distances, times and the speed of circling in tenths of these units.
/// </summary>
internal sealed class MowAttr(LuaTable table)
{
    public readonly float warngDis = Tenths(table, "warngDis"), colliderRat = Tenths(table, "colliderRatio");
    public readonly int nokSpeed = table.Get("nokSpeed", 0), forwardSpeed = table.Get("forwardSpeed", 0), speed = table.Get("speed", 0), blockAngle = table.Get("blockAngle", 0);
    private readonly int backSpeedMin = table.Get("backSpeedMin", 0), backSpeedMax = table.Get("backSpeedMax", 0);
    private readonly Span fight = new(table, "fightDis"), back = new(table, "backTime"), pace = new(table, "wmoveSpeed"), stay = new(table, "moveTime");

    /// <summary>Returns a random distance to the hero at which a monster ends its charge and attacks.</summary>
    public float GetFightRange() => fight.Choose();

    public float GetbackTime() => back.Choose();

    public int GetbackSpeed() => SharedRandom.Range(backSpeedMin, backSpeedMax);

    public float GetmoveSpeed() => pace.Choose();

    public float GetmoveTime() => stay.Choose();

    private static float Tenths(LuaTable table, string key) => table.Get(key, 0) * 0.1f;

    private readonly struct Span(LuaTable table, string key)
    {
        private readonly float least = Tenths(table, key + "Min"), most = Tenths(table, key + "Max");

        public float Choose() => SharedRandom.Range(least, most);
    }
}

/// <summary>The state of a monster of a swarm, with what it perceives.</summary>
internal sealed class MonsterData(long id, MowAttr attr, MAnimator animator)
{
    private const float CrossFadeSeconds = 0.3f;

    /// <summary>The state of each behaviour tree node for this monster.</summary>
    public readonly BTContext[] contexts = new BTContext[MonsterTree.Nodes];
    public readonly long id = id;
    public readonly MowAttr attr = attr;
    public readonly MAnimator animator = animator;

    public Vector3 place;

    /// <summary>In degrees.</summary>
    public float yaw;

    public float deltaTime;

    /// <summary>The distance to the hero, in metres.</summary>
    public float distance;

    // ---- Neighbours ------------------------------------------------------------------------------------------

    /// <summary>Whether another monster is in the way, and whether one is so near in front that this one has to back off.</summary>
    public bool isBlocked, blockAway;

    /// <summary>Whether other monsters are close ahead of this one on the right, and on the left.</summary>
    public bool boolr, booll;

    // ---- Decisions -------------------------------------------------------------------------------------------

    public bool wasBorn;

    /// <summary>Whether the monster has decided to attack, and whether it has attacked since then.</summary>
    public bool targetted, attacked;

    /// <summary>The distance to the hero at which the monster ends its charge and attacks, in metres.</summary>
    public float fightDis = attr.GetFightRange();

    /// <summary>The remaining seconds for which the monster stays near the hero, and for which it backs off after an attack.</summary>
    public float moveTime, backTime;

    /// <summary>The direction in which the monster circles the hero: 1 to its own right, -1 to its own left, 0 for none.</summary>
    public int side;

    public float speed;

    /// <summary>Whether the monster runs at the hero, whether it steps back from others, and whether it can't because something is behind it.</summary>
    public bool isCharging, isGivingWay, isCornered;

    // ---- Home ------------------------------------------------------------------------------------------------

    public Vector3 home;

    /// <summary>The greatest distance of the monster from its home, in metres; 0 for no limit.</summary>
    public float leashDistance;

    /// <summary>Whether the hero is farther from the monster's home than it can run.</summary>
    public bool IsAtEndOfLeash => leashDistance > 0 && Vector3.Distance(place with { Y = 0 }, home with { Y = 0 }) > leashDistance - 0.1f && Vector3.Dot(place - home, Forward) > 0;

    public float warngDis => attr.warngDis;

    public Vector3 Forward { get; private set; }

    public Vector3 Right => new(Forward.Z, 0, -Forward.X);

    public void Face(float degrees)
    {
        yaw = degrees;
        var (sine, cosine) = MathF.SinCos(degrees * Mathx.DegreesToRadians);
        Forward = new Vector3(sine, 0, cosine);
    }

    /// <summary>Moves the monster in this step: along walls instead of into them, and not farther from its home than its leash allows.</summary>
    /// <param name="way">The velocity in metres per second.</param>
    /// <returns>Whether it moved. False if something holds it back.</returns>
    public bool Move(Vector3 way)
    {
        var (last, wish) = (place, way);
        if (FindWall(way) is { } wall)
        {
            way -= wall * MathF.Min(0, Vector3.Dot(way, wall));
            // In a corner, the way along one wall leads into the other.
            if (FindWall(way) is not null) way = default;
        }

        place += way * deltaTime;
        var off = (place - home) with { Y = 0 };
        if (leashDistance > 0 && off.LengthSquared() > leashDistance * leashDistance) place -= off * (1 - (leashDistance / off.Length()));
        return Vector3.Distance(place, last) > wish.Length() * deltaTime / 2;
    }

    /// <summary>Chooses how the monster circles the hero next, and for how long.</summary>
    public void BeginStay() => (side, moveTime, speed) = (ChooseSide(), attr.GetmoveTime(), attr.GetmoveSpeed());

    /// <summary>Cross-fades to an animation, or changes to it at once after "spawn". Does nothing if one of its kind is playing already.</summary>
    /// <param name="kind">A part of the names of all animations of this kind; by default the whole name.</param>
    public void ChangeTo(string movement, string? kind = null)
    {
        if (animator.Playing.Contains(kind ?? movement)) return;
        if (animator.Playing == "spawn") animator.Play(movement);
        else animator.Crossfade(movement, CrossFadeSeconds);
    }

    /// <summary>
    /// Returns a <see cref="side"/> for circling the hero: the last one while it is free, or away from neighbours ahead, otherwise random, and
    /// sometimes 0 to stand.
    /// </summary>
    private int ChooseSide()
    {
        if (SharedRandom.Range(0, 20) == 19) return 0;
        if (booll != boolr) return booll ? 1 : -1;
        if (side != 0) return side;
        return SharedRandom.Range(0, 3) == 2 ? 1 : -1;
    }

    /// <summary>Returns the horizontal normal of a wall close to the monster in a direction; null if there is none.</summary>
    private Vector3? FindWall(Vector3 direction)
    {
        const float knee = 0.3f, reach = 0.7f;
        if (direction.Length() < 0.001f) return null;
        var ray = new Ray(place + new Vector3(0, knee, 0), Vector3.Normalize(direction));
        bool isWall = PhysicsWorld.Raycast(ray, reach, LayerDefine.MoveColliderLayers, out var hit) && hit.Normal.Y < 0.5f;
        return isWall ? Mathx.NormalizeOrZero(hit.Normal with { Y = 0 }) : null;
    }
}
