using GameServer.Messages;

namespace GameServer.Evenings;

/// <summary>The time of day. It goes by in stretches, and in one of them it stands still until somebody brings the dawn.</summary>
internal sealed class Hours(EveningNumbers numbers)
{
    private readonly int night = Array.FindIndex(numbers.Stretches, static stretch => stretch.Seconds == 0);
    private int stretch;
    private float from = numbers.First;
    private double begun;

    /// <summary>The day is over, and all begins anew.</summary>
    public event Action? Over;

    /// <summary>From dawn until the next evening no creature of the mist can bear the light.</summary>
    public bool IsDay => stretch > night;

    private Stretch Present => numbers.Stretches[stretch];

    public TimeOfDay At(double now) => new() { Hour = Reckon(now) % 24, DayLength = Present.To == from ? 0 : Present.Seconds * 24 / (Present.To - from) };

    /// <summary>Whether another stretch begins now.</summary>
    public bool Update(double now)
    {
        if (Present.Seconds == 0 || now < begun + Present.Seconds) return false;
        Begin(stretch + 1, Present.To, now);
        return true;
    }

    /// <summary>Lets the night end, at once or before it has come. False in the morning and by day.</summary>
    public bool Dawn(double now)
    {
        if (IsDay) return false;
        Begin(night + 1, Reckon(now), now);
        return true;
    }

    /// <summary>The hour as the stretches count it: on from the first evening.</summary>
    private float Reckon(double now) => Present.Seconds == 0 ? from : from + ((Present.To - from) * (float)Math.Clamp((now - begun) / Present.Seconds, 0, 1));

    private void Begin(int next, float hour, double now)
    {
        (stretch, from, begun) = (next, hour, now);
        if (next < numbers.Stretches.Length) return;
        (stretch, from) = (0, numbers.First);
        Over?.Invoke();
    }
}
