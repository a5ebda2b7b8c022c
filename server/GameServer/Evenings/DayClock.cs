using GameServer.Messages;

namespace GameServer.Evenings;

/// <summary>The time of day. It runs in phases, and stands still in the night until a player defeats the boss of the vaults.</summary>
/// <param name="clock">The clock for the date of each evening.</param>
internal sealed class DayClock(EveningConfig config, TimeProvider clock)
{
    private readonly int nightIndex = Array.FindIndex(config.Phases, static stretch => stretch.Seconds == 0);
    private int phaseIndex;
    private float phaseStartHour = config.StartHour;
    private double phaseStartTime;
    private uint eveningDate = DateOf(clock);

    /// <summary>Raised when the last phase is over and the first one begins again.</summary>
    public event Action? DayEnded;

    /// <summary>Whether it is day, from the end of the night until the next evening. Creatures can't survive in daylight.</summary>
    public bool IsDay => phaseIndex > nightIndex;

    private DayPhase CurrentPhase => config.Phases[phaseIndex];

    public TimeOfDay At(double now) => new() { Hour = HourAt(now) % 24, DayLength = CurrentPhase.EndHour == phaseStartHour ? 0 : CurrentPhase.Seconds * 24 / (CurrentPhase.EndHour - phaseStartHour), EveningDate = eveningDate };

    /// <summary>Begins the next phase if it is due, and returns whether it did.</summary>
    public bool Update(double now)
    {
        if (CurrentPhase.Seconds == 0 || now < phaseStartTime + CurrentPhase.Seconds) return false;
        BeginPhase(phaseIndex + 1, CurrentPhase.EndHour, now);
        return true;
    }

    /// <summary>Ends the night at once, or skips it if it is still evening. Returns false if it is day already.</summary>
    public bool EndNight(double now)
    {
        if (IsDay) return false;
        BeginPhase(nightIndex + 1, HourAt(now), now);
        return true;
    }

    /// <summary>Returns the current date (UTC) in days since 1970-01-01.</summary>
    private static uint DateOf(TimeProvider clock) => (uint)(clock.GetUtcNow() - DateTimeOffset.UnixEpoch).Days;

    /// <summary>Returns the time of day in hours. After midnight it continues beyond 24, as in the configuration.</summary>
    private float HourAt(double now) => CurrentPhase.Seconds == 0 ? phaseStartHour : phaseStartHour + ((CurrentPhase.EndHour - phaseStartHour) * (float)Math.Clamp((now - phaseStartTime) / CurrentPhase.Seconds, 0, 1));

    private void BeginPhase(int next, float hour, double now)
    {
        (phaseIndex, phaseStartHour, phaseStartTime) = (next, hour, now);
        if (next < config.Phases.Length) return;
        (phaseIndex, phaseStartHour, eveningDate) = (0, config.StartHour, DateOf(clock));
        DayEnded?.Invoke();
    }
}
