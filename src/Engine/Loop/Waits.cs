namespace Engine.Loop;

/// <summary>Waits for a number of seconds of game time from its creation, and at least until the next frame. Not reusable.</summary>
[Exposed]
[method: Exposed]
public sealed class WaitSeconds(float seconds) : IWait
{
    private readonly double dueTime = Time.GameTime + seconds;

    public bool KeepWaiting => Time.GameTime < dueTime;
}

/// <summary>Waits for a number of seconds of real time from its creation, regardless of the time scale. Not reusable.</summary>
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

/// <summary>Resumes the routine when this frame is completely rendered.</summary>
[Exposed]
public sealed class WaitEndOfFrame
{
    [Exposed] public static readonly WaitEndOfFrame Instance = new();
}
