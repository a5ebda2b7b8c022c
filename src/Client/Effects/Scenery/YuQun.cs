using KX.Core;
using KX.Manager;
using Scripting;

namespace KX.Game;

/// <summary>A school of fish, simulated by flocking. Scripts provide the settings of each <see cref="fishType"/>.</summary>
public class YuQun : Behaviour
{
    private const string Config = "kx.ClientAnimalsManager.getFishConfig";

    public int fishType = 1;

    /// <summary>The template of the fish.</summary>
    public GameObject? fishPre;

    /// <summary>The object to which the fish swim; null for none.</summary>
    public GameObject? Food;

    /// <summary>The object from which the fish flee; null for none.</summary>
    public GameObject? enemy;

    /// <summary>The maximum distance above and below the school at which fish spawn.</summary>
    public float rangeY = 2;

    /// <summary>The weight of the alignment with the direction of the other fish.</summary>
    public float keepFriendSpeedWeight;

    /// <summary>The number of fish in the school. Scripts set this and all other settings down to <see cref="maxCD"/>.</summary>
    [Runtime] public int fishNum = 5;
    [Runtime] public float scale = 1;
    [Runtime] public float range = 2;
    [Runtime] public float escapeDis;
    [Runtime] public float escapeWeight;
    [Runtime] public float predationDis;
    [Runtime] public float predationWeight;
    [Runtime] public float keepCreaterWeight;
    [Runtime] public float findFriendDis;
    [Runtime] public float toFriendsCenterWeight;
    [Runtime] public float keepFriendDis;
    [Runtime] public float keepFriendDisWeight;
    [Runtime] public float randWeight;
    [Runtime] public float maxSpeed;
    [Runtime] public float maxTurnSpeed;
    [Runtime] public float maxAcceleration;
    [Runtime] public float minCD;
    [Runtime] public float maxCD;

    [Runtime] public List<Yu> yuqun = [];

    protected override void OnFirstFrame()
    {
        if (Facade.GetManager<LuaManager>().CallFunction<int, LuaTable>(Config, fishType) is { } table) Read(table);
        else fishNum = 0;
    }

    /// <summary>Adds one fish per frame, until the school is complete.</summary>
    protected override void OnFrame()
    {
        if (!fishPre || yuqun.Count >= fishNum) return;
        var fish = GameObject.Instantiate(fishPre, Transform);
        fish.Transform.LocalPosition = new Vector3(SharedRandom.Range(-range, range), SharedRandom.Range(-rangeY, rangeY), SharedRandom.Range(-range, range));
        fish.Transform.LocalRotation = SharedRandom.Rotation;
        fish.Transform.LocalScale = new Vector3(scale);
        fish.SetActive(true);
        var swimmer = fish.AddComponent<Yu>();
        swimmer.yuqun = this;
        yuqun.Add(swimmer);
    }

    private void Read(LuaTable table)
    {
        fishNum = table.Get("fishNum", 0);
        (scale, range) = (table.Get("scale", 0f), table.Get("range", 0f));
        (escapeDis, escapeWeight) = (table.Get("escapeDis", 0f), table.Get("escapeWeight", 0f));
        (predationDis, predationWeight) = (table.Get("predationDis", 0f), table.Get("predationWeight", 0f));
        keepCreaterWeight = table.Get("keepCreaterWeight", 0f);
        (findFriendDis, toFriendsCenterWeight) = (table.Get("findFriendDis", 0f), table.Get("toFriendsCenterWeight", 0f));
        (keepFriendDis, keepFriendDisWeight) = (table.Get("keepFriendDis", 0f), table.Get("keepFriendDisWeight", 0f));
        randWeight = table.Get("randWeight", 0f);
        (maxSpeed, maxTurnSpeed, maxAcceleration) = (table.Get("maxSpeed", 0f), table.Get("maxTurnSpeed", 0f), table.Get("maxAcceleration", 0f));
        (minCD, maxCD) = (table.Get("minCD", 0f), table.Get("maxCD", 0f));
    }
}

/// <summary>One fish: it wanders, stays with its school, swims to food and flees from enemies.</summary>
public class Yu : Behaviour
{
    /// <summary>Seconds after which a fish chooses its next velocity.</summary>
    private const float ChoiceInterval = 0.3f;

    /// <summary>How much the countdown to the next random direction decreases per <see cref="ChoiceInterval"/>.</summary>
    private const float WanderStep = 0.02f;

    /// <summary>The maximum distance at which a fish notices food.</summary>
    private const float MaxPerceptionDistance = 9999;

    /// <summary>The square of this factor scales the influence of food and enemies on a fish.</summary>
    private const float ReactionFactor = 1.5f;

    public YuQun? yuqun { get; set; }

    private Vector3 velocity;
    private Vector3 curVelocity;
    private Vector3 randVelocity;
    private float t;
    private float curTime = 99;

    protected override void OnFixedStep()
    {
        if (!yuqun) return;
        if (curTime >= ChoiceInterval) (curVelocity, curTime) = (ChooseVelocity(yuqun), 0);
        velocity = Mathx.RotateTowards(velocity, curVelocity, yuqun.maxTurnSpeed * Time.FixedStep * Mathx.RadiansToDegrees, yuqun.maxAcceleration * Time.FixedStep);
        curTime += Time.FixedStep;
    }

    protected override void OnFrame()
    {
        Transform.Position += velocity * Time.DeltaTime;
        if (velocity != default) Transform.Forward = velocity;
    }

    /// <summary>Returns the horizontal velocity to which the fish turns next.</summary>
    private Vector3 ChooseVelocity(YuQun school)
    {
        var place = Transform.Position;
        var way = Wander(school) + ((school.Transform.Position - place) * (0.1f * school.keepCreaterWeight)) + GetFlockingVelocity(school, place);
        if (school.Food && Vector3.Distance(school.Food.Transform.Position, place) < MaxPerceptionDistance)
            way += Mathx.NormalizeOrZero(school.Food.Transform.Position - place) * (ReactionFactor * ReactionFactor * school.predationWeight);
        if (school.enemy && school.escapeDis > 0)
        {
            float fear = ReactionFactor * Math.Clamp(1 - (Vector3.Distance(school.enemy.Transform.Position, place) / school.escapeDis), 0, 1);
            way += Mathx.NormalizeOrZero(place - school.enemy.Transform.Position) * (fear * fear * school.escapeWeight);
        }

        if (school.maxSpeed <= 0) return default;
        way = way with { Y = 0 } / (school.maxSpeed * 7);
        return way.Length() > school.maxSpeed ? Vector3.Normalize(way) * school.maxSpeed : way;
    }

    private Vector3 Wander(YuQun school)
    {
        t -= WanderStep;
        if (t > 0) return randVelocity;
        t = SharedRandom.Range(school.minCD, school.maxCD);
        return randVelocity = Mathx.NormalizeOrZero(SharedRandom.InsideUnitSphere) * school.randWeight;
    }

    /// <summary>
    /// Returns the flocking velocity: it aligns the fish with its neighbours, draws it to their centre, and keeps its distance from the nearest one.
    /// </summary>
    /// <param name="place">The position of this fish.</param>
    private Vector3 GetFlockingVelocity(YuQun school, Vector3 place)
    {
        Vector3 center = default, theirWay = default, nearest = default;
        float dis = MaxPerceptionDistance;
        int count = 0;
        foreach (var other in school.yuqun)
        {
            if (!other || other == this) continue;
            float away = Vector3.Distance(other.Transform.Position, place);
            if (away >= school.findFriendDis) continue;
            count++;
            center += other.Transform.Position;
            theirWay += other.velocity;
            if (away < dis) (dis, nearest) = (away, other.Transform.Position);
        }

        if (count == 0) return default;
        float room = school.keepFriendDis > 0 ? Math.Clamp((dis - school.keepFriendDis) / school.keepFriendDis, -1, 1) : 0;
        return (Mathx.NormalizeOrZero(theirWay) * school.keepFriendSpeedWeight)
            + (Mathx.NormalizeOrZero((center / count) - place) * school.toFriendsCenterWeight)
            + (Mathx.NormalizeOrZero(nearest - place) * (room * school.keepFriendDisWeight));
    }
}
