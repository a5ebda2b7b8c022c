using System.Diagnostics;

namespace Engine.Loop;

/// <summary>The clocks of the game. All but <see cref="RealTime"/> stand still within a frame.</summary>
[Exposed]
public static class Time
{
    private static readonly long start = Stopwatch.GetTimestamp();

    /// <summary>Longer frames (a debugger, a suspended machine) count as this long, so that nothing tunnels or explodes.</summary>
    private const double LongestFrame = 1.0 / 3;

    /// <summary>Seconds of game time that this frame advances by; 0 while the game is paused by its time scale.</summary>
    [Exposed] public static float DeltaTime { get; private set; }

    [Exposed] public static float UnscaledDeltaTime { get; private set; }

    /// <summary>The frame time with its jitter taken out.</summary>
    [Exposed] public static float SmoothDeltaTime { get; private set; }

    /// <summary>Seconds of game time since the start.</summary>
    [Exposed] public static double GameTime { get; private set; }

    [Exposed] public static double UnscaledTime { get; private set; }

    /// <summary>Seconds since the start as they pass, also within a frame.</summary>
    [Exposed] public static double RealTime => Stopwatch.GetElapsedTime(start).TotalSeconds;

    /// <summary>Seconds of game time since the active scene was loaded.</summary>
    [Exposed] public static double TimeSinceLevelLoad => GameTime - LevelLoadTime;

    /// <summary>The length of a fixed step in seconds: more than 0, or a frame would never have enough of them.</summary>
    [Exposed]
    public static float FixedStep
    {
        get;
        set => field = value > 0 ? value : throw new ArgumentOutOfRangeException(nameof(value), value, "A fixed step takes some time.");
    } = 0.02f;

    /// <summary>Game time at the last fixed step.</summary>
    [Exposed] public static double FixedTime { get; internal set; }

    /// <summary>How much of the next fixed step has passed in this frame, 0 to 1: what moves by steps is shown that far between the last two.</summary>
    public static float StepFraction { get; internal set; }

    /// <summary>How fast game time passes: 1 is real time, 0 stands still.</summary>
    [Exposed]
    public static float TimeScale
    {
        get;
        set => field = value is >= 0 and <= 1000 ? value : throw new ArgumentOutOfRangeException(nameof(value), value, "Time passes from 0 to 1000 times as fast as it does.");
    } = 1;

    [Exposed] public static int FrameCount { get; private set; }

    /// <summary>The most frames a second, or -1 for as many as possible. Some rules of the game count frames.</summary>
    [Exposed] public static int FrameCap { get; set; } = 60;

    /// <summary>What every frame counts as in seconds, however long it takes, for whoever makes pictures of the game; 0 is what it takes.</summary>
    public static double FrameLength { get; set; }

    internal static double LevelLoadTime { get; set; }

    internal static void Advance(double seconds)
    {
        double unscaled = FrameLength > 0 ? FrameLength : Math.Min(seconds, LongestFrame);
        UnscaledDeltaTime = (float)unscaled;
        DeltaTime = (float)(unscaled * TimeScale);
        SmoothDeltaTime = FrameCount == 0 ? DeltaTime : SmoothDeltaTime + ((DeltaTime - SmoothDeltaTime) * 0.2f);
        UnscaledTime += unscaled;
        GameTime += DeltaTime;
        FrameCount++;
    }
}
