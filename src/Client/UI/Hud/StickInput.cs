namespace Velmora.Panel;

/// <summary>The state of a joystick that is pulled by a finger: its direction, and the position of its knob. In units of the interface.</summary>
/// <param name="Reach">The maximum distance of the knob from the centre.</param>
internal readonly record struct StickInput(Vector2 Center, Vector2 Finger, float Reach)
{
    private Vector2 Offset => Finger - Center;

    private bool IsFull => Offset.LengthSquared() >= Reach * Reach;

    public Vector2 Knob => IsFull ? Center + (Direction * Reach) : Finger;

    private Vector2 Direction => Offset == default ? default : Vector2.Normalize(Offset);

    /// <param name="onlyDirection">Whether the result has length 1 however far the knob is pulled.</param>
    public Vector2 GetValue(bool onlyDirection) => onlyDirection || IsFull ? Direction : Offset / Reach;
}

/// <summary>Detects that the device is shaken, from the changes of its acceleration within a time window.</summary>
internal struct ShakeDetector
{
    private double startTime;
    private float sum;
    private Vector3 last;

    public void Reset(double now) => (startTime, sum, last) = (now, 0, default);

    /// <summary>Returns true when the changes add up to more than the threshold, and then starts again from 0.</summary>
    public bool Detect(Vector3 acceleration, double now, float window, float threshold)
    {
        if (now - startTime > window) Reset(now);
        sum += Vector3.DistanceSquared(last, acceleration);
        last = acceleration;
        if (sum <= threshold) return false;
        Reset(now);
        return true;
    }
}
