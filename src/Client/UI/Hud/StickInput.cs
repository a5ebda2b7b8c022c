namespace Velmora.Panel;

/// <summary>
/// Calculates the direction and the knob position of a joystick from the position of the finger. All positions are in the joystick's local space.
/// </summary>
/// <param name="Reach">The maximum distance of the knob from the centre.</param>
internal readonly record struct StickInput(Vector2 Center, Vector2 Finger, float Reach)
{
    private Vector2 Offset => Finger - Center;

    private bool IsFull => Offset.LengthSquared() >= Reach * Reach;

    public Vector2 Knob => IsFull ? Center + (Direction * Reach) : Finger;

    private Vector2 Direction => Offset == default ? default : Vector2.Normalize(Offset);

    /// <summary>
    /// Returns the direction in which the joystick is pulled. Its length is the pulled fraction of <see cref="Reach"/>, up to 1.
    /// </summary>
    /// <param name="onlyDirection">Whether the length is 1 however far the joystick is pulled.</param>
    public Vector2 GetValue(bool onlyDirection) => onlyDirection || IsFull ? Direction : Offset / Reach;
}

/// <summary>Detects that the device is shaken, from the sum of the squared changes of its acceleration within a time window.</summary>
internal struct ShakeDetector
{
    private double startTime;
    private float sum;
    private Vector3 last;

    public void Reset(double now) => (startTime, sum, last) = (now, 0, default);

    /// <summary>
    /// Returns whether the device is being shaken: the squared changes of its acceleration within the time window add up to more than the threshold.
    /// After that, the sum restarts at 0.
    /// </summary>
    /// <param name="acceleration">In multiples of gravity.</param>
    /// <param name="window">The length of the time window in seconds.</param>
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
