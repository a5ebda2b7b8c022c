namespace KX.Core;

/// <summary>The time of the game server.</summary>
internal static class ServerClock
{
    private static double ahead;

    static ServerClock() => Facade.Over += static () => ahead = 0;

    /// <summary>In seconds; until the server has told its time, that since the start.</summary>
    public static double Now
    {
        get => Time.RealTime + ahead;
        set => ahead = value - Time.RealTime;
    }
}
