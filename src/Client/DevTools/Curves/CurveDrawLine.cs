namespace Framework;

/// <summary>A curve in a scene that is defined by a list of control-point objects.</summary>
public class CurveDrawLine : Behaviour
{
    /// <summary>The wanted number of control points. Points are added or removed at the end of the list in the next frame.</summary>
    public int MaxCount;

    /// <summary>The template of new control points. Without one, none are added.</summary>
    public GameObject? controlItem;

    public List<Transform> controlList = [];
    public Color curveColor = Color.Green;

    /// <summary>The world positions of the control points when <see cref="InitCurve"/> was last called.</summary>
    [Runtime] public List<Vector3> curvePoint = [];

    /// <summary>The sampled points of the curve in world space.</summary>
    [Runtime] public List<Vector3> points = [];

    [Runtime] public ILinerPath? line;

    public float speed = 2;
    public int pathIndex;
    [Runtime] public float timer;

    public void Draw()
    {
        InitCurve();
        CaculateCurve();
    }

    public Vector3 GetPoint(float t) => line!.GetPoint(t);

    /// <summary>Has no effect: a curve is exported together with its neighbours, by their <see cref="CurveDrawLineManager"/>.</summary>
    public void ExportLua()
    {
    }

    /// <summary>Overridden to calculate <see cref="line"/> from the current positions of the control points. Does nothing by itself.</summary>
    public virtual void InitCurve()
    {
    }

    /// <summary>Overridden to fill <see cref="points"/> with samples of the curve from <see cref="InitCurve"/>. Does nothing by itself.</summary>
    public virtual void CaculateCurve()
    {
    }

    protected override void OnFrame()
    {
        if (MaxCount == controlList.Count) return;
        while (controlList.Count > Math.Max(0, MaxCount)) RemoveLast();
        while (controlList.Count < MaxCount && controlItem) AddControlPoint();
        MaxCount = controlList.Count;
        InitCurve();
    }

    protected void ReadControlPoints()
    {
        curvePoint.Clear();
        foreach (var control in controlList) curvePoint.Add(control.Position);
    }

    /// <summary>Adds a control point at the position of the last one; the first one at the origin of the curve's object.</summary>
    private void AddControlPoint()
    {
        var position = controlList.Count > 0 ? controlList[^1].LocalPosition : Vector3.Zero;
        var copy = GameObject.Instantiate(controlItem!, Transform);
        copy.Transform.LocalPosition = position;
        copy.SetActive(true);
        controlList.Add(copy.Transform);
    }

    private void RemoveLast()
    {
        DestroyNow(controlList[^1].GameObject);
        controlList.RemoveAt(controlList.Count - 1);
    }
}
