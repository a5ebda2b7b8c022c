namespace Addons.Springs;

/// <summary>A collider that spring bones avoid: a capsule from this object to <see cref="End"/>.</summary>
public class SpringBody : Component
{
    /// <summary>The other end of the capsule; null for a sphere.</summary>
    [Stored] public Transform? End { get; set; }

    [Stored] public float Radius { get; set; } = 0.1f;

    /// <summary>Moves a point out of the collider, to a minimum distance from its surface.</summary>
    internal Vector3 KeepOut(Vector3 point, float distance)
    {
        var start = Transform.Position;
        var nearest = End ? Mathx.NearestOnSegment(point, start, End.Position) : start;
        var way = point - nearest;
        float length = way.Length(), least = Radius + distance;
        return length >= least || length < 1e-5f ? point : nearest + (way * (least / length));
    }
}
