namespace Engine.Loop;

/// <summary>Runs one frame after the other: the systems of the layer by phase, and the hooks of all behaviours between them.</summary>
public static class GameLoop
{
    /// <summary>More fixed steps than this in one frame are dropped, or a slow frame would make the next one slower still.</summary>
    private const int MostFixedSteps = 8;

    private static readonly string[] phaseNames = Enum.GetNames<FramePhase>();
    private static readonly List<Action>[] phases = CreatePhases();
    private static double fixedStepDebt;

    /// <summary>Adds a system's step to a phase, behind those already there.</summary>
    public static void Add(FramePhase phase, Action step) => phases[(int)phase].Add(step);

    public static void Remove(FramePhase phase, Action step) => phases[(int)phase].Remove(step);

    /// <summary>Runs one frame that is the given real seconds long.</summary>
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

    /// <summary>Lets the next fixed step come a full step from now.</summary>
    internal static void ForgetPassedTime() => fixedStepDebt = 0;

    private static void RunFixedSteps()
    {
        fixedStepDebt = Math.Min(fixedStepDebt + Time.DeltaTime, Time.FixedStep * MostFixedSteps);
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
                steps[i]();
            }
            catch (Exception exception)
            {
                Log.Exception(exception);
            }
        }
    }

    private static List<Action>[] CreatePhases()
    {
        var all = new List<Action>[Enum.GetValues<FramePhase>().Length];
        for (int i = 0; i < all.Length; i++) all[i] = [];
        return all;
    }
}
