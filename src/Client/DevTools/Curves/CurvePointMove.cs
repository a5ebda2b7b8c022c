namespace Framework;

/// <summary>A control point that recalculates its curve after it has been moved, ten times a second at most.</summary>
public sealed class CurvePointMove : Behaviour
{
    private const float ShortestPause = 0.1f;

    /// <summary>The curve to recalculate. If not set, the nearest one among the ancestors of the control point.</summary>
    public CurveDrawLine? line;

    private Vector3 curPos;
    private float timer;
    private bool isUpdate;

    protected override void OnEnable()
    {
        if (!line) line = GetComponentInParent<CurveDrawLine>();
        curPos = Transform.Position;
    }

    protected override void OnFrame()
    {
        timer += Time.DeltaTime;
        if (isUpdate)
        {
            isUpdate = false;
            line.OrNull()?.Draw();
        }

        if (timer < ShortestPause || Mathx.AreEqual(Transform.Position, curPos)) return;
        timer = 0;
        curPos = Transform.Position;
        isUpdate = true;
    }
}
