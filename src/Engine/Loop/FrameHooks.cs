namespace Engine.Loop;

/// <summary>Registers the active behaviours and calls their frame and application hooks.</summary>
internal static class FrameHooks
{
    private static readonly HookList fixedSteps = new(nameof(Behaviour.OnFixedStep));
    private static readonly HookList frames = new(nameof(Behaviour.OnFrame));
    private static readonly HookList lateFrames = new(nameof(Behaviour.OnLateFrame));
    private static readonly HookList guis = new(nameof(Behaviour.OnGui));
    private static readonly HookList focusChanges = new(nameof(Behaviour.OnAppFocus));
    private static readonly HookList pauses = new(nameof(Behaviour.OnAppPause));
    private static readonly HookList quits = new(nameof(Behaviour.OnAppQuit));
    private static readonly Queue<Behaviour> firstFrames = new();
    private static readonly Queue<Behaviour> waitingForScenes = new();

    private static readonly (HookKinds Kind, HookList List)[] lists =
    [
        (HookKinds.FixedStep, fixedSteps),
        (HookKinds.Frame, frames),
        (HookKinds.LateFrame, lateFrames),
        (HookKinds.Gui, guis),
        (HookKinds.AppFocus, focusChanges),
        (HookKinds.AppPause, pauses),
        (HookKinds.AppQuit, quits),
    ];

    /// <summary>Registers a behaviour that became active. Its <see cref="Behaviour.OnFirstFrame"/> is called before its other frame and
    /// application hooks.</summary>
    public static void Enter(Behaviour behaviour)
    {
        if (behaviour.FirstFrameDone) Join(behaviour);
        else firstFrames.Enqueue(behaviour);
    }

    public static void Leave(Behaviour behaviour)
    {
        if (!behaviour.FirstFrameDone) return;
        var table = HookTable.Of(behaviour.GetType());
        foreach (var (kind, list) in lists)
            if (table.Has(kind)) list.Remove(behaviour, table.Order);
    }

    public static void RunFirstFrames()
    {
        while (firstFrames.TryDequeue(out var behaviour))
        {
            // It may have been disabled meanwhile, or be queued twice after being disabled and enabled again.
            if (!behaviour.IsActiveAndEnabled || behaviour.FirstFrameDone) continue;
            if (behaviour.IsSuspended)
            {
                waitingForScenes.Enqueue(behaviour);
                continue;
            }

            behaviour.FirstFrameDone = true;
            Join(behaviour);
            if (HookTable.Of(behaviour.GetType()).Has(HookKinds.FirstFrame))
                ErrorIsolation.Run(behaviour, static self => self.OnFirstFrame());
        }

        while (waitingForScenes.TryDequeue(out var later)) firstFrames.Enqueue(later);
    }

    public static void RunFixedSteps() => fixedSteps.Run(static behaviour => behaviour.OnFixedStep());

    public static void RunFrames() => frames.Run(static behaviour => behaviour.OnFrame());

    public static void RunLateFrames() => lateFrames.Run(static behaviour => behaviour.OnLateFrame());

    /// <summary>Calls <paramref name="draw"/> for each enabled behaviour that draws an immediate-mode interface.</summary>
    /// <param name="draw">Calls <see cref="Behaviour.OnGui"/>, with the setup and clean-up that it needs.</param>
    public static void RunGuis(Action<Behaviour> draw) => guis.Run(draw);

    public static void RunQuits() => quits.Run(static behaviour => behaviour.OnAppQuit());

    public static void RaiseFocusChanged(bool focused) => focusChanges.Run(behaviour => behaviour.OnAppFocus(focused));

    public static void RaisePauseChanged(bool paused) => pauses.Run(behaviour => behaviour.OnAppPause(paused));

    private static void Join(Behaviour behaviour)
    {
        var table = HookTable.Of(behaviour.GetType());
        foreach (var (kind, list) in lists)
            if (table.Has(kind)) list.Add(behaviour, table.Order);
    }
}
