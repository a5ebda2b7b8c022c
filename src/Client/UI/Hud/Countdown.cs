using KX.Utility;

namespace Velmora.Panel;

/// <summary>A countdown: returns its remaining fraction, and writes its remaining time as text, but only when the text changes.</summary>
internal struct Countdown
{
    /// <summary>The longest remaining time that is written, in seconds. For a longer time, the text is empty.</summary>
    private const double MaxSeconds = 999;

    private double end;
    private int lastReading;

    /// <summary>The total duration in seconds. <see cref="Begin"/> doesn't change it.</summary>
    public double Length { get; set; }

    /// <param name="end">The time at which the countdown ends, in seconds, on the same clock as the current time in the other methods.</param>
    public void Begin(double end) => (this.end, lastReading) = (end, int.MinValue);

    /// <summary>Returns the remaining fraction, from 1 to 0. Without a length it is 0.</summary>
    public readonly float GetFraction(double now) => Length > 0 ? (float)Math.Clamp((end - now) / Length, 0, 1) : 0;

    /// <summary>
    /// Writes the remaining time: whole seconds, tenths in the last second, and an empty text at the end. Returns false when the text
    /// hasn't changed since the last call.
    /// </summary>
    public bool TryWrite(double now, SpeedString into)
    {
        float left = (float)(end - now);
        int reading = left <= 0 || left > MaxSeconds ? 0 : left < 1 ? -1 - (int)(left * 10) : (int)left;
        if (reading == lastReading) return false;
        lastReading = reading;
        into.Clear();
        if (reading is > 0 and < 10) into.Append(" ");
        if (reading < 0) into.Append("0.");
        if (reading != 0) into.Append(reading < 0 ? -1 - reading : reading);
        return true;
    }
}
