namespace KX.Game;

/// <summary>Releases three souls (<see cref="Youhun"/>) one after the other: two in opposite directions, one upwards.</summary>
public class Youhun_FlyCtrl : Behaviour
{
    /// <summary>The delay before each soul, in seconds.</summary>
    public float flyInterval = 0.1f;

    /// <summary>The objects with the souls, of which at most three are used.</summary>
    public List<GameObject> youhunObjs = [];

    [Runtime] public int curFlyIndex;
    [Runtime] public int allCount = 3;

    /// <summary>The index of the soul that flies in the normal direction: 0 or 1, at random. The third takes the direction of the first.</summary>
    [Runtime] public int normalStartIndex;

    private readonly Youhun?[] youhuns = new Youhun?[3];
    private IntervalTimer timer;

    protected override void OnAdded()
    {
        allCount = Math.Min(youhunObjs.Count, youhuns.Length);
        for (int i = 0; i < allCount; i++) youhuns[i] = youhunObjs[i].GetComponentInChildren<Youhun>(includeInactive: true);
    }

    protected override void OnEnable()
    {
        timer.Begin();
        curFlyIndex = 0;
        normalStartIndex = SharedRandom.Range(0, 2);
        for (int i = 0; i < allCount; i++)
        {
            youhunObjs[i].Transform.LocalPosition = default;
            youhunObjs[i].SetActive(false);
            if (youhuns[i] is not { } soul) continue;
            soul.isOpenUpdateHeight = i == 2;
            soul.isBackFly = (i == 1) != (normalStartIndex == 1);
        }
    }

    protected override void OnFrame()
    {
        for (int due = timer.Advance(flyInterval); due > 0 && curFlyIndex < allCount; due--) youhunObjs[curFlyIndex++].SetActive(true);
    }
}
