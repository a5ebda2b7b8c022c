using GameServer.Messages;

namespace GameServer.Evenings;

/// <summary>The time of day. It runs in phases, and stands still in the night until a player defeats the boss of the vaults.</summary>
internal sealed class Hours(EveningNumbers numbers)
{
    private readonly int night = Array.FindIndex(numbers.Stretches, static stretch => stretch.Seconds == 0);
    private int stretch;
    private float from = numbers.First;
    private double begun;

    /// <summary>Raised when the last phase is over and the first one begins again.</summary>
    public event Action? Over;

    /// <summary>Whether it is day, from dawn until the next evening. Creatures can't survive in daylight.</summary>
    public bool IsDay => stretch > night;

    private Stretch Present => numbers.Stretches[stretch];

    public TimeOfDay At(double now) => new() { Hour = Reckon(now) % 24, DayLength = Present.To == from ? 0 : Present.Seconds * 24 / (Present.To - from) };

    /// <summary>Begins the next phase if it is due, and returns whether it did.</summary>
    public bool Update(double now)
    {
        if (Present.Seconds == 0 || now < begun + Present.Seconds) return false;
        Begin(stretch + 1, Present.To, now);
        return true;
    }

    /// <summary>Ends the night early, even before it has begun. Returns false if it is day already.</summary>
    public bool Dawn(double now)
    {
        if (IsDay) return false;
        Begin(night + 1, Reckon(now), now);
        return true;
    }

    /// <summary>Returns the hour since midnight before the first evening; it may exceed 24.</summary>
    private float Reckon(double now) => Present.Seconds == 0 ? from : from + ((Present.To - from) * (float)Math.Clamp((now - begun) / Present.Seconds, 0, 1));

    private void Begin(int next, float hour, double now)
    {
        (stretch, from, begun) = (next, hour, now);
        if (next < numbers.Stretches.Length) return;
        (stretch, from) = (0, numbers.First);
        Over?.Invoke();
    }
}
