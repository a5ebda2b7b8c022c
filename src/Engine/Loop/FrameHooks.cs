using Engine.Physics;

namespace Engine.Loop;

/// <summary>Knows which behaviours take part in the frame, and calls their hooks.</summary>
internal static class FrameHooks
{
    private static readonly HookList fixedSteps = new(nameof(Behaviour.OnFixedStep), static behaviour => behaviour.OnFixedStep());
    private static readonly HookList frames = new(nameof(Behaviour.OnFrame), static behaviour => behaviour.OnFrame());
    private static readonly HookList lateFrames = new(nameof(Behaviour.OnLateFrame), static behaviour => behaviour.OnLateFrame());
    private static readonly HookList guis = new(nameof(Behaviour.OnGui), Gui.GuiPass.Run);
    private static readonly HookList focusChanges = new(nameof(Behaviour.OnAppFocus), static behaviour => behaviour.OnAppFocus(appFocused));
    private static readonly HookList pauses = new(nameof(Behaviour.OnAppPause), static behaviour => behaviour.OnAppPause(appPaused));
    private static readonly HookList quits = new(nameof(Behaviour.OnAppQuit), static behaviour => behaviour.OnAppQuit());
    private static readonly Queue<Behaviour> firstFrames = new();
    private static readonly Queue<Behaviour> waitingForScenes = new();
    private static bool appFocused = true;
    private static bool appPaused;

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

    /// <summary>A behaviour became active. Its frames begin once its first-frame hook has run.</summary>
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
        if (table.Has(HookKinds.Triggers)) TriggerSensors.Remove(behaviour);
    }

    public static void RunFirstFrames()
    {
        while (firstFrames.TryDequeue(out var behaviour))
        {
            // It may have left again before its turn, or stand here twice for having done so and come back.
            if (!behaviour.IsActiveAndEnabled || behaviour.FirstFrameDone) continue;
            if (behaviour.IsAtRest)
            {
                waitingForScenes.Enqueue(behaviour);
                continue;
            }

            behaviour.FirstFrameDone = true;
            Join(behaviour);
            if (HookTable.Of(behaviour.GetType()).Has(HookKinds.FirstFrame))
                Guarded.Run(behaviour, static self => self.OnFirstFrame());
        }

        while (waitingForScenes.TryDequeue(out var later)) firstFrames.Enqueue(later);
    }

    public static void RunFixedSteps() => fixedSteps.Run();

    public static void RunFrames() => frames.Run();

    public static void RunLateFrames() => lateFrames.Run();

    public static void RunGuis()
    {
        if (!Gui.GuiPass.Begin()) return;
        guis.Run();
        Gui.GuiPass.End();
    }

    public static void RunQuits() => quits.Run();

    public static void TellFocus(bool focused)
    {
        appFocused = focused;
        focusChanges.Run();
    }

    public static void TellPause(bool paused)
    {
        appPaused = paused;
        pauses.Run();
    }

    private static void Join(Behaviour behaviour)
    {
        var table = HookTable.Of(behaviour.GetType());
        foreach (var (kind, list) in lists)
            if (table.Has(kind)) list.Add(behaviour, table.Order);
        if (table.Has(HookKinds.Triggers)) TriggerSensors.Add(behaviour);
    }
}
