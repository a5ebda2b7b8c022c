namespace KX.Game;

/// <summary>Lightning between two entities: a line with new random bends in each frame.</summary>
public class ZhangXinLei : ZhangXinLeiBase
{
    /// <summary>The maximum number of segments, for a <see cref="detail"/> of 0.</summary>
    private const int MaxSegments = 1024;

    /// <summary>The displacement below which a segment of the line is no longer subdivided.</summary>
    public float detail = 1;

    /// <summary>How strongly the lightning bends: its middle is displaced by up to half this value on each axis.</summary>
    public float displacement = 2;

    public override void CollectLinPos()
    {
        CollectLinPos(startPos, targetPos, displacement);
        _linePosList.Add(targetPos);
    }

    private void CollectLinPos(Vector3 from, Vector3 to, float strays)
    {
        if (strays < detail || strays <= displacement / MaxSegments)
        {
            _linePosList.Add(from);
            return;
        }

        var middle = ((from + to) / 2) + (strays * new Vector3(SharedRandom.Value - 0.5f, SharedRandom.Value - 0.5f, SharedRandom.Value - 0.5f));
        CollectLinPos(from, middle, strays / 2);
        CollectLinPos(middle, to, strays / 2);
    }
}

/// <summary>A curved ribbon between two entities.</summary>
public class DeathMermaidCtrl : ZhangXinLeiBase
{
    /// <summary>
    /// The curve's control point in the local space of the start. If its y is 0, half the start's height above the target is used as y. All its
    /// coordinates change sign if the start is on the left of the target.
    /// </summary>
    public Vector3 centerOffsetPos = new(8, 0, 0);
    public int segmentNum = 10;

    [Runtime] public Vector3 centerPos;

    public override void CollectLinPos()
    {
        var way = startPos - targetPos;
        var bend = centerOffsetPos.Y == 0 ? centerOffsetPos with { Y = way.Y / 2 } : centerOffsetPos;
        float side = Vector3.Cross(target!.Forward, way).Y;
        centerPos = start!.TransformPoint(side < 0 ? -bend : bend);
        int segments = Math.Max(segmentNum, 1);
        for (int i = 0; i <= segments; i++) _linePosList.Add(BezierUtil.PointAt((float)i / segments, startPos, centerPos, targetPos));
    }
}

/// <summary>A link effect without a line: it shows one list of objects at the start, and another one at the target.</summary>
public class ZhangXinLei_Extra : ZhangXinLeiBase
{
    public List<Transform> startParticleObjs = [];
    public List<Transform> targetParticlesObjs = [];

    public override void OnSelfOnEnable()
    {
        base.OnSelfOnEnable();
        Show(false);
    }

    public override void OnSelfUpdate()
    {
        bool isWhole = IsActive(start) && IsActive(target);
        if (isWhole) FindEnds(start!, target!);
        Show(isWhole);
    }

    private void Show(bool shown)
    {
        ShowAt(startParticleObjs, startPos, shown);
        ShowAt(targetParticlesObjs, targetPos, shown);
    }

    /// <summary>Shows or hides objects at one end of the link. Hides them by a scale of 0, so that their particles continue.</summary>
    private static void ShowAt(List<Transform> things, Vector3 place, bool shown)
    {
        foreach (var thing in things)
        {
            if (!thing) continue;
            thing.LocalScale = shown ? Vector3.One : default;
            if (shown) thing.Position = place;
        }
    }
}
