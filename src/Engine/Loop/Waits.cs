namespace Engine.Loop;

/// <summary>Waits for seconds of game time, and for the next frame at least.</summary>
[Exposed]
[method: Exposed]
public sealed class WaitSeconds(float seconds) : IWait
{
    private readonly double dueTime = Time.GameTime + seconds;

    public bool KeepWaiting => Time.GameTime < dueTime;
}

/// <summary>Waits for seconds of real time, whatever the time scale is.</summary>
[Exposed]
[method: Exposed]
public sealed class WaitRealSeconds(float seconds) : IWait
{
    private readonly double dueTime = Time.RealTime + seconds;

    public bool KeepWaiting => Time.RealTime < dueTime;
}

/// <summary>Resumes the routine after the next fixed step.</summary>
[Exposed]
public sealed class WaitFixedStep
{
    [Exposed] public static readonly WaitFixedStep Instance = new();
}

/// <summary>Resumes the routine when this frame's picture is complete.</summary>
[Exposed]
public sealed class WaitEndOfFrame
{
    [Exposed] public static readonly WaitEndOfFrame Instance = new();
}
