using KX.Utility;

namespace Velmora.Panel;

/// <summary>Time that runs out: which share of it is left, and a text only when that reads differently.</summary>
internal struct Countdown
{
    /// <summary>More seconds than this are not written.</summary>
    private const double MaxSeconds = 999;

    private double end;
    private int written;

    /// <summary>Seconds that the whole of it takes. Nobody has to know them when it begins.</summary>
    public double Length { get; set; }

    /// <param name="end">The moment at which it is over.</param>
    public void Begin(double end) => (this.end, written) = (end, int.MinValue);

    /// <summary>From 1 to 0. Without a length nothing has to be waited for.</summary>
    public readonly float ShareAt(double now) => Length > 0 ? (float)Math.Clamp((end - now) / Length, 0, 1) : 0;

    /// <summary>Writes what is left: whole seconds, and tenths in the last one. False when that stands there already.</summary>
    public bool TryWrite(double now, SpeedString into)
    {
        float left = (float)(end - now);
        int reading = left <= 0 || left > MaxSeconds ? 0 : left < 1 ? -1 - (int)(left * 10) : (int)left;
        if (reading == written) return false;
        written = reading;
        into.Clear();
        if (reading is > 0 and < 10) into.Append(" ");
        if (reading < 0) into.Append("0.");
        if (reading != 0) into.Append(reading < 0 ? -1 - reading : reading);
        return true;
    }
}
