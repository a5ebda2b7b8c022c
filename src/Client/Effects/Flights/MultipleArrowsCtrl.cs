using Engine.Rendering;

namespace KX.Game;

/// <summary>A direction in which an arrow may fly.</summary>
[Record]
public sealed class MultipleArrowsPathData
{
    /// <summary>The index of this direction in <see cref="MultipleArrowsCtrl.pathDatas"/>. Only stored.</summary>
    public int id;

    /// <summary>The angle to the right of straight ahead, in degrees.</summary>
    public float offsetAngle;

    /// <summary>The weight of this direction in the random choice.</summary>
    public float weightRatio;

    internal bool isValid;
}

/// <summary>Shoots a fan of arrows each time it is enabled, by default in random directions from a list.</summary>
public class MultipleArrowsCtrl : Behaviour
{
    /// <summary>The factor that converts the weights of directions to whole numbers for the random choice.</summary>
    private const int WeightFactor = 1000;

    /// <summary>Whether all arrows are shot at once, instead of one after the other.</summary>
    public bool isOpenOnce;

    /// <summary>Whether the arrows only appear, and stay at the start position until the effect is disabled.</summary>
    public bool isNoUpdatePos;

    /// <summary>Seconds between two arrows.</summary>
    public float delayTime = 0.04f;
    public float flySpeed = 15;
    public int arrowCount = 6;

    /// <summary>Whether each arrow always takes the direction with its own index, instead of a random one.</summary>
    public bool isFixed;

    /// <summary>Seconds for which each arrow flies before it disappears.</summary>
    public float flyCloseTime = 2;

    /// <summary>The minimum number of different directions; the maximum is <see cref="randomMax"/>. Surplus arrows reuse directions.</summary>
    public int randomMin = 4;
    public int randomMax = 5;
    public Vector3 startOffset;
    public List<MultipleArrowsPathData> pathDatas = [];
    public List<GameObject> effectObjs = [];

    [Runtime] public List<NewPathData> newPathDatas = [];
    [Runtime] public bool isFlyCountDown;
    [Runtime] public int arrowPathNum;
    [Runtime] public int curFlyIndex;

    private IntervalTimer timer;

    protected override void OnAdded()
    {
        foreach (var arrow in effectObjs)
        {
            arrow.Transform.LocalPosition = startOffset;
            arrow.SetActive(false);
            if (newPathDatas.Count < arrowCount) newPathDatas.Add(new NewPathData(arrow, startOffset, isNoUpdatePos));
        }
    }

    protected override void OnEnable()
    {
        isFlyCountDown = newPathDatas.Count > 0;
        curFlyIndex = 0;
        timer.Begin(atOnce: true);
        foreach (var arrow in newPathDatas) arrow.Rest();
        if (!isFixed) ChooseDirections();
        else
        {
            for (int i = 0; i < Math.Min(newPathDatas.Count, pathDatas.Count); i++) newPathDatas[i].Take(pathDatas[i]);
        }
    }

    protected override void OnFrame()
    {
        for (int due = isFlyCountDown ? timer.Advance(delayTime) : 0; due > 0 && isFlyCountDown; due--)
        {
            do newPathDatas[curFlyIndex++].Fly(Time.GameTime + flyCloseTime);
            while (isOpenOnce && curFlyIndex < newPathDatas.Count);
            isFlyCountDown = curFlyIndex < newPathDatas.Count;
        }

        foreach (var arrow in newPathDatas) arrow.Advance(flySpeed * Time.DeltaTime);
    }

    protected override void OnDisable()
    {
        foreach (var arrow in newPathDatas) arrow.Rest();
    }

    /// <summary>Assigns different random directions to the first arrows. The others reuse these directions.</summary>
    private void ChooseDirections()
    {
        foreach (var path in pathDatas) path.isValid = true;
        arrowPathNum = Math.Min(newPathDatas.Count, SharedRandom.Range(randomMin, randomMax + 1));
        for (int i = 0; i < newPathDatas.Count; i++)
        {
            if (i == arrowPathNum)
            {
                foreach (var path in pathDatas) path.isValid = !path.isValid;
            }

            if (Draw() is not { } drawn) continue;
            drawn.isValid = false;
            newPathDatas[i].Take(drawn);
        }
    }

    private MultipleArrowsPathData? Draw()
    {
        int all = 0;
        foreach (var path in pathDatas) all += WeightOf(path);
        int left = SharedRandom.Range(0, all);
        foreach (var path in pathDatas)
        {
            left -= WeightOf(path);
            if (left < 0) return path;
        }

        return pathDatas.Count > 0 ? pathDatas[0] : null;
    }

    private static int WeightOf(MultipleArrowsPathData path) => path.isValid ? (int)(path.weightRatio * WeightFactor) : 0;

    /// <summary>One arrow of the fan, with its object and direction.</summary>
    public sealed class NewPathData
    {
        private readonly List<TrailRenderer> trailRenderers = [];
        private readonly Vector3 startOffset;
        private readonly bool isNoUpdatePos;
        private double closeTime;
        private bool isFlying;

        internal NewPathData(GameObject effectObj, Vector3 startOffset, bool isNoUpdatePos)
        {
            (this.effectObj, this.startOffset, this.isNoUpdatePos) = (effectObj, startOffset, isNoUpdatePos);
            effectObj.GetComponentsInChildren(trailRenderers, includeInactive: true);
        }

        public GameObject effectObj { get; }

        public int pathId { get; private set; }

        public float offsetAngle { get; private set; }

        internal void Take(MultipleArrowsPathData path) => (pathId, offsetAngle) = (path.id, path.offsetAngle);

        internal void Rest()
        {
            (pathId, offsetAngle, isFlying) = (0, 0, false);
            effectObj.SetActive(false);
            effectObj.Transform.LocalPosition = startOffset;
            foreach (var trail in trailRenderers) trail.Clear();
        }

        internal void Fly(double closeTime)
        {
            (this.closeTime, isFlying) = (closeTime, !isNoUpdatePos);
            effectObj.Transform.LocalPosition = startOffset;
            effectObj.Transform.LocalEulerAngles = new Vector3(0, offsetAngle, 0);
            effectObj.SetActive(true);
        }

        internal void Advance(float way)
        {
            if (!isFlying) return;
            effectObj.Transform.Translate(new Vector3(0, 0, way));
            if (Time.GameTime < closeTime) return;
            isFlying = false;
            effectObj.SetActive(false);
        }
    }
}
