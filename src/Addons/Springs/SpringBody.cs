namespace Addons.Springs;

/// <summary>A limb that hangs in the way of spring bones: everything within a radius of the line from its bone to another.</summary>
public class SpringBody : Component
{
    /// <summary>Where the limb ends; without one it is a ball.</summary>
    [Stored] public Transform? End { get; set; }

    [Stored] public float Radius { get; set; } = 0.1f;

    /// <summary>Pushes a point out until it is so far from the surface.</summary>
    internal Vector3 KeepOut(Vector3 point, float distance)
    {
        var start = Transform.Position;
        var nearest = End ? Mathx.NearestOnSegment(point, start, End.Position) : start;
        var way = point - nearest;
        float length = way.Length(), least = Radius + distance;
        return length >= least || length < 1e-5f ? point : nearest + (way * (least / length));
    }
}
