namespace Framework;

/// <summary>A curve in a scene that is defined by a list of control-point objects.</summary>
public class CurveDrawLine : Behaviour
{
    /// <summary>The wanted number of control points.</summary>
    public int MaxCount;

    /// <summary>The template of new control points.</summary>
    public GameObject? controlItem;

    public List<Transform> controlList = [];
    public Color curveColor = Color.Green;

    /// <summary>The positions of the control points when the path was last calculated.</summary>
    [Runtime] public List<Vector3> curvePoint = [];

    /// <summary>The sampled points of the curve.</summary>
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

    /// <summary>Calculates the path from the control points.</summary>
    public virtual void InitCurve()
    {
    }

    /// <summary>Fills <see cref="points"/> with samples of the path.</summary>
    public virtual void CaculateCurve()
    {
    }

    protected override void OnFrame()
    {
        if (MaxCount == controlList.Count) return;
        while (controlList.Count > Math.Max(0, MaxCount)) RemoveLast();
        while (controlList.Count < MaxCount && controlItem) AddCopy();
        MaxCount = controlList.Count;
        InitCurve();
    }

    protected void ReadControlPoints()
    {
        curvePoint.Clear();
        foreach (var control in controlList) curvePoint.Add(control.Position);
    }

    /// <summary>Adds a control point at the position of the last one.</summary>
    private void AddCopy()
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
