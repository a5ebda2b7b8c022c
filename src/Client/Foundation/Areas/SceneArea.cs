using Engine.Physics;

namespace Framework;

/// <summary>A trigger area on the ground, a rectangle or polygon, that notifies its actions when objects enter or leave.</summary>
/// <remarks>Only objects that were added with <see cref="AddObject"/> and have the area's own tag count. Their height is ignored.</remarks>
public class SceneArea : Behaviour
{
    private static readonly List<Transform> objects = [];

    /// <summary>The vertices of the outline: local x and z. After a change, call <see cref="CheckIsRect"/> and <see cref="CalcRaduis"/>.</summary>
    public Vector2[] points = [];

    /// <summary>The lower limit of the area's height. Stored, but never evaluated.</summary>
    public float minY;

    public float maxY = 1;

    private readonly List<SceneAreaActionBase> actions = [];
    private readonly HashSet<Transform> currentObjects = [];
    private bool isRect = true;
    private float radiusSq;

    // ---- The objects tracked by all areas --------------------------------------------------------------------

    public static void AddObject(Transform t)
    {
        if (!objects.Contains(t)) objects.Add(t);
    }

    public static void RemoveObject(Transform t) => objects.Remove(t);

    public static void ClearObjects() => objects.Clear();

    // ---- The outline -----------------------------------------------------------------------------------------

    public bool Contains(Vector3 position)
    {
        var offset = position - Transform.Position;
        if ((offset.X * offset.X) + (offset.Z * offset.Z) > radiusSq) return false;
        var local = Transform.InverseTransformPoint(position);
        return isRect ? PointInRect(local.X, local.Z) : PointInPolygen(local.X, local.Z);
    }

    public bool Contains(float x, float z) => Contains(new Vector3(x, maxY, z));

    /// <summary>Determines whether the outline is a rectangle along the local axes, which is faster to test.</summary>
    public void CheckIsRect() => isRect = points is [var p0, var p1, var p2, var p3]
        && p0.X == p1.X && p0.Y == p3.Y && p2.X == p3.X && p2.Y == p1.Y;

    /// <summary>Calculates the radius of the circle around the area's position that contains the outline, for a fast first test.</summary>
    public void CalcRaduis()
    {
        radiusSq = 0;
        foreach (var point in points)
        {
            var corner = Transform.TransformVector(new Vector3(point.X, maxY, point.Y));
            radiusSq = MathF.Max(radiusSq, (corner.X * corner.X) + (corner.Z * corner.Z));
        }
    }

    protected override void OnAdded()
    {
        CheckIsRect();
        CalcRaduis();
        GameObject.GetComponents(actions);
    }

    protected override void OnFrame()
    {
        for (int i = objects.Count - 1; i >= 0; i--)
        {
            // An enter or leave handler may remove other objects from the list, or all.
            if (i >= objects.Count) continue;
            var tracked = objects[i];
            if (!tracked)
            {
                objects.RemoveAt(i);
                continue;
            }

            if (tracked.Tag != Tag) continue;
            bool inside = Contains(tracked.Position);
            if (inside && currentObjects.Add(tracked)) OnObjectEnter(tracked);
            else if (!inside && currentObjects.Remove(tracked)) OnObjectLeave(tracked);
        }
    }

    protected virtual void OnObjectEnter(Transform t)
    {
        foreach (var action in actions) ErrorIsolation.Run(action, action => action.OnObjectEnter(t));
    }

    protected virtual void OnObjectLeave(Transform t)
    {
        foreach (var action in actions) ErrorIsolation.Run(action, action => action.OnObjectLeave(t));
    }

    private bool PointInRect(float x, float y)
    {
        var min = Vector2.Min(points[0], points[2]);
        var max = Vector2.Max(points[0], points[2]);
        return x >= min.X && x <= max.X && y >= min.Y && y <= max.Y;
    }

    private bool PointInPolygen(float x, float y) => FlatPolygon.Contains(points, new Vector2(x, y));
}
