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
        var line = End ? End.Position - start : default;
        float along = line.LengthSquared() is > 0 and var square ? Math.Clamp(Vector3.Dot(point - start, line) / square, 0, 1) : 0;
        var nearest = start + (line * along);
        var way = point - nearest;
        float length = way.Length(), least = Radius + distance;
        return length >= least || length < 1e-5f ? point : nearest + (way * (least / length));
    }
}
