using Scripting;

namespace KX.Entites;

/// <summary>What the scripts say of a kind of monsters, once for all of them. They count in tenths.</summary>
internal sealed class MowAttr(LuaTable table)
{
    public readonly float warngDis = Tenths(table, "warngDis"), colliderRat = Tenths(table, "colliderRatio");
    public readonly int nokSpeed = table.Get("nokSpeed", 0), forwardSpeed = table.Get("forwardSpeed", 0), speed = table.Get("speed", 0), blockAngle = table.Get("blockAngle", 0);
    private readonly int backSpeedMin = table.Get("backSpeedMin", 0), backSpeedMax = table.Get("backSpeedMax", 0);
    private readonly Span fight = new(table, "fightDis"), back = new(table, "backTime"), pace = new(table, "wmoveSpeed"), stay = new(table, "moveTime");

    /// <summary>How near it comes to strike.</summary>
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

/// <summary>What a monster of a crowd knows and feels.</summary>
internal sealed class MonsterData(long id, MowAttr attr, MAnimator animator)
{
    /// <summary>What the nodes of the tree remember of it.</summary>
    public readonly BTContext[] contexts = new BTContext[MonsterTree.Nodes];
    public readonly long id = id;
    public readonly MowAttr attr = attr;
    public readonly MAnimator animator = animator;

    public Vector3 place;

    /// <summary>In degrees.</summary>
    public float yaw;

    public float deltaTime;

    /// <summary>How far the hero is.</summary>
    public float distance;

    // ---- Who is near it --------------------------------------------------------------------------------------

    /// <summary>Somebody stands in its way, or so near that it has to give way.</summary>
    public bool isBlocked, blockAway;

    public bool boolr, booll;

    // ---- What it has in mind ---------------------------------------------------------------------------------

    public bool wasBorn;

    /// <summary>It wants to strike, and has struck since then.</summary>
    public bool targetted, attacked;

    /// <summary>The distance from which it strikes next.</summary>
    public float fightDis = attr.GetFightRange();

    /// <summary>How long it still stays, and backs off.</summary>
    public float moveTime, backTime;

    /// <summary>Which way it goes round the hero: 1 to its right, -1 to its left.</summary>
    public int side;

    public float speed;

    /// <summary>The way out of a wall that it runs into; zero while there is none.</summary>
    public Vector3 wall;

    // ---- Where it belongs ------------------------------------------------------------------------------------

    public Vector3 home;

    /// <summary>It never goes further from there; 0 lets it go anywhere.</summary>
    public float strays;

    public float warngDis => attr.warngDis;

    public Vector3 Forward { get; private set; }

    public Vector3 Right => new(Forward.Z, 0, -Forward.X);

    public void Face(float degrees)
    {
        yaw = degrees;
        var (sine, cosine) = MathF.SinCos(degrees * Mathx.DegreesToRadians);
        Forward = new Vector3(sine, 0, cosine);
    }

    /// <param name="way">In metres a second.</param>
    public bool Move(Vector3 way)
    {
        way -= wall * MathF.Min(0, Vector3.Dot(way, wall));
        place += way * deltaTime;
        var off = (place - home) with { Y = 0 };
        if (strays > 0 && off.LengthSquared() > strays * strays) place -= off * (1 - (strays / off.Length()));
        return true;
    }

    public void ChangeTo(string movement, float over) => ChangeTo(movement, movement, over);

    /// <summary>Goes over into a movement, unless it does something of that kind already.</summary>
    public void ChangeTo(string kind, string movement, float over)
    {
        if (animator.Playing.Contains(kind)) return;
        if (over > 0 && animator.Playing != "spawn") animator.Crossfade(movement, over);
        else animator.Play(movement);
    }

    /// <summary>To where there is room; now and then it stands still.</summary>
    public int ChooseSide()
    {
        if (SharedRandom.Range(0, 20) == 19) return 0;
        if (booll != boolr) return booll ? 1 : -1;
        return SharedRandom.Range(0, 3) == 2 ? 1 : -1;
    }
}
