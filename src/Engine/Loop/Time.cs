using System.Diagnostics;

namespace Engine.Loop;

/// <summary>The game's clocks. Within a frame, only <see cref="RealTime"/> advances, and <see cref="FixedTime"/> with each fixed step.</summary>
[Exposed]
public static class Time
{
    private static readonly long start = Stopwatch.GetTimestamp();

    /// <summary>The maximum frame duration in seconds. Longer frames (debugger, suspended machine) are clamped, so that nothing jumps far.</summary>
    private const double MaxFrameDuration = 1.0 / 3;

    /// <summary>
    /// The period of <see cref="ShaderTime"/> in seconds. Both a whole number and, since 710 s are 113 periods of a sine, a multiple of its period.
    /// So scrolling textures and waves don't jump when the time starts again at 0, if their speeds are multiples of 0.02.
    /// </summary>
    private const double ShaderTimePeriod = 50 * 710;

    /// <summary>The duration of this frame in seconds of game time; 0 while the time scale is 0.</summary>
    [Exposed] public static float DeltaTime { get; private set; }

    [Exposed] public static float UnscaledDeltaTime { get; private set; }

    /// <summary><see cref="DeltaTime"/>, smoothed over several frames.</summary>
    [Exposed] public static float SmoothDeltaTime { get; private set; }

    /// <summary>Seconds of game time since the start.</summary>
    [Exposed] public static double GameTime { get; private set; }

    /// <summary>
    /// <see cref="GameTime"/> for shaders. Starts again at 0 every ten hours, because after days a float would advance in visible steps.
    /// </summary>
    public static float ShaderTime => (float)(GameTime % ShaderTimePeriod);

    [Exposed] public static double UnscaledTime { get; private set; }

    /// <summary>Seconds of real time since the start. Also advances within a frame.</summary>
    [Exposed] public static double RealTime => Stopwatch.GetElapsedTime(start).TotalSeconds;

    /// <summary>Seconds of game time since a loaded scene last replaced the others.</summary>
    [Exposed] public static double TimeSinceLevelLoad => GameTime - LevelLoadTime;

    /// <summary>The duration of a fixed step in seconds. Must be positive, otherwise a frame would never complete its steps.</summary>
    [Exposed]
    public static float FixedStep
    {
        get;
        set => field = value > 0 ? value : throw new ArgumentOutOfRangeException(nameof(value), value, "A fixed step must be longer than 0 seconds.");
    } = 0.02f;

    /// <summary>Game time of the last fixed step, in seconds.</summary>
    [Exposed] public static double FixedTime { get; internal set; }

    /// <summary>The fraction of a fixed step that has passed since the last one, 0 to 1: the factor to interpolate between the last two.</summary>
    public static float StepFraction { get; internal set; }

    /// <summary>The speed of game time: 1 is real time, 0 pauses the game.</summary>
    [Exposed]
    public static float TimeScale
    {
        get;
        set => field = value is >= 0 and <= 1000 ? value : throw new ArgumentOutOfRangeException(nameof(value), value, "The time scale must be between 0 and 1000.");
    } = 1;

    [Exposed] public static int FrameCount { get; private set; }

    /// <summary>The maximum number of frames a second; 0 or less for no limit. Some effects advance by frames, so it affects their speed.</summary>
    [Exposed] public static int FrameCap { get; set; } = 60;

    /// <summary>A fixed duration for every frame in seconds, for recording videos and screenshots. 0 uses the real duration.</summary>
    public static double FrameLength { get; set; }

    internal static double LevelLoadTime { get; set; }

    internal static void Advance(double seconds)
    {
        double unscaled = FrameLength > 0 ? FrameLength : Math.Min(seconds, MaxFrameDuration);
        UnscaledDeltaTime = (float)unscaled;
        DeltaTime = (float)(unscaled * TimeScale);
        SmoothDeltaTime = FrameCount == 0 ? DeltaTime : SmoothDeltaTime + ((DeltaTime - SmoothDeltaTime) * 0.2f);
        UnscaledTime += unscaled;
        GameTime += DeltaTime;
        FrameCount++;
    }
}
