namespace Velmora.Panel;

/// <summary>How a finger pulls a stick: which way that points, and where the knob is. In units of the interface.</summary>
/// <param name="Reach">How far the knob can follow.</param>
internal readonly record struct StickInput(Vector2 Center, Vector2 Finger, float Reach)
{
    private Vector2 Way => Finger - Center;

    private bool IsFull => Way.LengthSquared() >= Reach * Reach;

    public Vector2 Knob => IsFull ? Center + (Direction * Reach) : Finger;

    private Vector2 Direction => Way == default ? default : Vector2.Normalize(Way);

    /// <param name="onlyDirection">As long as 1 however far the knob is pulled.</param>
    public Vector2 GetValue(bool onlyDirection) => onlyDirection || IsFull ? Direction : Way / Reach;
}

/// <summary>Feels whether somebody shakes the device, by how much its acceleration changes within a while.</summary>
internal struct ShakeDetector
{
    private double startTime;
    private float sum;
    private Vector3 last;

    public void Reset(double now) => (startTime, sum, last) = (now, 0, default);

    /// <summary>True when the changes add up to more than the threshold, and from then on it feels anew.</summary>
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
