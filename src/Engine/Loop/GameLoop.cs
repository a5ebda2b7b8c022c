namespace Engine.Loop;

/// <summary>The main loop: runs each frame as a sequence of systems by phase, with the hooks of all behaviours between them.</summary>
public static class GameLoop
{
    /// <summary>
    /// The maximum number of fixed steps in one frame. Further ones are dropped, so that a slow frame doesn't make the next one slower
    /// still.
    /// </summary>
    private const int MaxFixedSteps = 8;

    private static readonly string[] phaseNames = Enum.GetNames<FramePhase>();

    /// <summary>The systems of each phase. A removed system leaves an empty slot until the end of the phase, which may be running.</summary>
    private static readonly List<Action?>[] phases = CreatePhases();
    private static double fixedStepDebt;

    /// <summary>Registers a system for a phase. Systems of a phase run in the order of registration.</summary>
    public static void Add(FramePhase phase, Action step) => phases[(int)phase].Add(step);

    public static void Remove(FramePhase phase, Action step)
    {
        var steps = phases[(int)phase];
        int index = steps.IndexOf(step);
        if (index >= 0) steps[index] = null;
    }

    /// <summary>Runs one frame.</summary>
    /// <param name="seconds">Real time since the last frame.</param>
    public static void RunFrame(double seconds)
    {
        Profiler.BeginFrame();
        Time.Advance(seconds);
        SystemEvents.Pump();
        Run(FramePhase.Events);
        MainThread.RunPosted();
        Run(FramePhase.Visibility);

        RunFixedSteps();
        Run(FramePhase.Navigation);

        FrameHooks.RunFirstFrames();
        FrameHooks.RunFrames();
        DelayedCall.RunDue();
        Run(FramePhase.AfterFrame);
        RoutineRunner.Advance(RoutineMoment.Frame);
        Run(FramePhase.Animation);
        FrameHooks.RunLateFrames();
        Run(FramePhase.Layout);

        Run(FramePhase.BeforeRender);
        Run(FramePhase.Render);
        Run(FramePhase.Interface);
        Run(FramePhase.Gui);

        Run(FramePhase.EndOfFrame);
        RoutineRunner.Advance(RoutineMoment.EndOfFrame);
        Run(FramePhase.Present);
        DestructionQueue.Run();
        Profiler.EndFrame();
    }

    /// <summary>Discards the time accumulated for fixed steps: the next one runs when a full step has passed from now.</summary>
    internal static void ForgetPassedTime() => fixedStepDebt = 0;

    private static void RunFixedSteps()
    {
        fixedStepDebt = Math.Min(fixedStepDebt + Time.DeltaTime, Time.FixedStep * MaxFixedSteps);
        while (fixedStepDebt >= Time.FixedStep)
        {
            fixedStepDebt -= Time.FixedStep;
            Time.FixedTime = Time.GameTime - fixedStepDebt;
            FrameHooks.RunFirstFrames();
            Run(FramePhase.FixedStep);
            FrameHooks.RunFixedSteps();
            RoutineRunner.Advance(RoutineMoment.FixedStep);
        }

        Time.StepFraction = (float)(fixedStepDebt / Time.FixedStep);
    }

    private static void Run(FramePhase phase)
    {
        var steps = phases[(int)phase];
        if (steps.Count == 0) return;
        using var region = Profiler.Region(phaseNames[(int)phase]);
        for (int i = 0; i < steps.Count; i++)
        {
            try
            {
                steps[i]?.Invoke();
            }
            catch (Exception exception)
            {
                Log.Exception(exception);
            }
        }

        steps.RemoveAll(static step => step is null);
    }

    private static List<Action?>[] CreatePhases()
    {
        var all = new List<Action?>[Enum.GetValues<FramePhase>().Length];
        for (int i = 0; i < all.Length; i++) all[i] = [];
        return all;
    }
}
