namespace KX.Game;

/// <summary>Lets objects rain down around the effect, in bursts.</summary>
public class YunShiYu : Behaviour
{
    /// <summary>The template of the falling objects.</summary>
    public GameObject? obj;

    /// <summary>The total number of falling objects is random, from this to <see cref="greaterCount"/>.</summary>
    public int lowCount = 5;
    public int greaterCount = 10;
    public float radius = 4;

    /// <summary>Seconds between two bursts of falling objects.</summary>
    public float onceDelayTime = 0.1f;

    /// <summary>The number of objects in a burst is random, from this to <see cref="delayGreaterCount"/>.</summary>
    public int delayLowCount = 2;
    public int delayGreaterCount = 4;

    /// <summary>
    /// Whether this component lets the objects fall, from <see cref="hight"/> above the effect down to y = 0 in the world. Otherwise they start at
    /// the height of the effect, and move by themselves.
    /// </summary>
    public bool ctrlMove;
    public int hight = 5;
    public float speed = 0.5f;

    /// <summary>The tilt of the objects and of their fall, in degrees.</summary>
    public float angle;

    /// <summary>Whether each use of the effect chooses new random positions, instead of keeping those of the first use.</summary>
    public bool randomPos = true;

    [Runtime] public int allCount;
    [Runtime] public int alreadyCount;
    [Runtime] public Vector3[] postList = [];

    private readonly List<GameObject> falling = [];
    private CopyPool? copies;
    private IntervalTimer timer;

    public void StartPlay()
    {
        EndPlay();
        if (randomPos || postList.Length != greaterCount) CreatePos();
        (alreadyCount, allCount) = (0, Math.Min(SharedRandom.Range(lowCount, greaterCount + 1), greaterCount));
        timer.Begin(atOnce: true);
    }

    public void EndPlay()
    {
        allCount = 0;
        foreach (var one in falling) copies!.Return(one);
        falling.Clear();
    }

    public void CreatePos()
    {
        if (postList.Length != greaterCount) postList = new Vector3[greaterCount];
        foreach (ref var place in postList.AsSpan())
        {
            var point = SharedRandom.InsideUnitCircle * radius;
            place = new Vector3(point.X, ctrlMove ? hight : 0, point.Y);
        }
    }

    protected override void OnEnable() => StartPlay();

    protected override void OnFrame()
    {
        for (int due = timer.Advance(onceDelayTime); due > 0; due--) LetFall();
        if (ctrlMove) Move();
    }

    protected override void OnDisable() => EndPlay();

    /// <summary>Starts the fall of one burst of objects, unless all have fallen.</summary>
    private void LetFall()
    {
        if (!obj || alreadyCount >= allCount) return;
        copies ??= new CopyPool(obj, Transform);
        int most = Math.Min(alreadyCount + SharedRandom.Range(delayLowCount, delayGreaterCount + 1), allCount);
        for (; alreadyCount < most; alreadyCount++)
        {
            var one = copies.Rent();
            one.Transform.LocalPosition = postList[alreadyCount];
            one.Transform.LocalEulerAngles = new Vector3(0, 0, -angle);
            one.SetActive(true);
            falling.Add(one);
        }
    }

    private void Move()
    {
        for (int i = falling.Count - 1; i >= 0; i--)
        {
            var one = falling[i];
            one.Transform.Translate(new Vector3(0, -speed * Time.DeltaTime, 0));
            if (one.Transform.Position.Y > 0) continue;
            copies!.Return(one);
            falling.RemoveAt(i);
        }
    }
}
