namespace KX.Core;

/// <summary>The synchronized time of the game server.</summary>
internal static class ServerClock
{
    private static double offset;

    static ServerClock() => Facade.Over += static () => offset = 0;

    /// <summary>The server time in seconds. Synchronized by setting it; until then, the time since the program started.</summary>
    public static double Now
    {
        get => Time.RealTime + offset;
        set => offset = value - Time.RealTime;
    }
}
