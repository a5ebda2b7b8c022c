namespace KX.Game;

/// <summary>Lets copies of an object fly from a wide disc to one point ahead.</summary>
public class EffectXifengciHelper : Behaviour
{
    /// <summary>The centre of the disc on which the copies start, in the local space of the effect.</summary>
    public Vector3 startOffset;

    /// <summary>Whether the copies fly to <see cref="targetPos"/>, in local space, instead of to the tip of a cone ahead of the effect.</summary>
    public bool isUseFlyTargetPos;
    public Vector3 targetPos;
    public float radius = 3;

    /// <summary>
    /// Half the angle at the tip of the cone of flight paths, in degrees. Its base has the <see cref="radius"/>. Unused with
    /// <see cref="isUseFlyTargetPos"/>.
    /// </summary>
    public float angle = 12;

    /// <summary>Twice the flight time of each copy of <see cref="effectObj"/>, in seconds.</summary>
    public float flyTime = 0.3f;

    /// <summary>The total number of copies of <see cref="effectObj"/> that fly.</summary>
    public int totalCount = 30;

    /// <summary>The number of copies of <see cref="effectObj"/> that start at the same time.</summary>
    public int initPerFrame = 1;

    /// <summary>The time from one start of copies of <see cref="effectObj"/> to the next, in sixtieths of a second.</summary>
    public int intervalFrame = 1;
    public GameObject? effectObj;
    public List<XifengciData> xifengciDatas = [];

    private readonly List<Data> flying = [];
    private CopyPool? copies;
    private IntervalTimer timer;
    private int curShowCount;

    protected override void OnAdded() => effectObj.OrNull()?.SetActive(false);

    protected override void OnEnable()
    {
        curShowCount = 0;
        timer.Begin(atOnce: true);
        XifengciData.SetHeight(Transform, xifengciDatas);
    }

    protected override void OnFrame()
    {
        var goal = isUseFlyTargetPos ? targetPos : new Vector3(0, 0, XifengciData.GetConeHeight(radius, angle));
        for (int i = flying.Count - 1; i >= 0; i--)
        {
            var blade = flying[i];
            blade.Time += Time.DeltaTime * 2;
            if (blade.Time < flyTime)
            {
                flying[i] = blade;
                Put(blade, goal);
                continue;
            }

            copies!.Return(blade.Go);
            flying.RemoveAt(i);
        }

        if (!effectObj || curShowCount >= totalCount) return;
        copies ??= new CopyPool(effectObj, Transform);
        for (int due = timer.Advance(intervalFrame * IntervalTimer.Frame) * initPerFrame; due > 0 && curShowCount < totalCount; due--, curShowCount++)
        {
            var blade = new Data(copies.Rent(), XifengciData.GetRandomPointOnDisc(radius) + startOffset);
            flying.Add(blade);
            Put(blade, goal);
            blade.Go.SetActive(true);
        }
    }

    protected override void OnDisable()
    {
        foreach (var blade in flying) copies!.Return(blade.Go);
        flying.Clear();
    }

    private void Put(in Data blade, Vector3 goal)
    {
        blade.Go.Transform.LocalPosition = Vector3.Lerp(blade.StartPos, goal, flyTime > 0 ? blade.Time / flyTime : 1);
        blade.Go.Transform.LookAt(Transform.TransformPoint(goal));
    }

    /// <summary>A flying copy of <see cref="effectObj"/>, with the local position at which it started.</summary>
    private record struct Data(GameObject Go, Vector3 StartPos)
    {
        public float Time { get; set; }
    }
}
