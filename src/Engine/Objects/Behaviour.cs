using System.Collections;

namespace Engine.Objects;

/// <summary>A component that can be enabled and disabled, and takes part in the frame through the hooks it overrides.</summary>
[Exposed]
public abstract class Behaviour : Component
{
    private bool enabled = true;
    private bool added;
    private List<Routine>? routines;

    /// <summary>Whether the component is enabled. It is active only while its object is active too.</summary>
    [Exposed, Stored]
    public bool Enabled
    {
        get => enabled;
        set
        {
            if (enabled == value) return;
            enabled = value;
            UpdateActivity();
        }
    }

    /// <summary>
    /// Whether the component is enabled on an active object. Changes just before <see cref="OnEnable"/> and <see cref="OnDisable"/> are called.
    /// </summary>
    [Exposed] public bool IsActiveAndEnabled { get; private set; }

    internal bool FirstFrameDone { get; set; }

    /// <summary>Whether the component exists and its object is active. The component itself may be disabled.</summary>
    internal bool CanRunRoutines => !IsDestroyed && GameObject is { ActiveInHierarchy: true };

    /// <summary>Whether the component's scene is being activated or unloaded. See <see cref="Scene.IsSuspended"/>.</summary>
    internal bool IsSuspended => Scene.SuspendedCount > 0 && GameObject is { Scene.IsSuspended: true };

    // ---- Lifecycle hooks, in the order in which they run -----------------------------------------------------

    /// <summary>Called once, as soon as the component has been added and its object is active. The component itself may be disabled.</summary>
    protected internal virtual void OnAdded() { }

    protected internal virtual void OnEnable() { }

    /// <summary>Called once, before the first fixed step or frame after the component was first enabled.</summary>
    protected internal virtual void OnFirstFrame() { }

    protected internal virtual void OnFixedStep() { }

    protected internal virtual void OnFrame() { }

    /// <summary>Called once a frame, after <see cref="OnFrame"/> and the animation of all objects.</summary>
    protected internal virtual void OnLateFrame() { }

    /// <summary>Draws and reads the immediate-mode interface. Called once a frame, after everything else is drawn.</summary>
    protected internal virtual void OnGui() { }

    protected internal virtual void OnDisable() { }

    /// <summary>Called once when the component is destroyed, if <see cref="OnAdded"/> was. The object's other components still exist.</summary>
    protected internal virtual void OnDestroy() { }

    /// <summary>Called when the bounds of a renderer on the same object come into view. Not called again while any camera has them in
    /// view.</summary>
    protected internal virtual void OnVisible() { }

    protected internal virtual void OnInvisible() { }

    protected internal virtual void OnAppFocus(bool focused) { }

    protected internal virtual void OnAppPause(bool paused) { }

    /// <summary>Called when the program ends, before anything is destroyed.</summary>
    protected internal virtual void OnAppQuit() { }

    // ---- Routines and delayed calls --------------------------------------------------------------------------

    /// <summary>Starts a routine (coroutine) and runs its first step within the call. It is stopped when the object becomes inactive, but not
    /// when the component is disabled. Throws if the object isn't active or the component is destroyed.</summary>
    [Exposed]
    public Routine StartRoutine(IEnumerator steps)
    {
        if (!CanRunRoutines) throw new InvalidOperationException($"{this} can't start a routine: it is destroyed, or its object is not active.");

        var routine = new Routine(steps, this);
        Remember(routine);
        routine.Begin();
        return routine;
    }

    [Exposed]
    public void StopRoutines()
    {
        if (routines is null) return;
        for (int i = routines.Count - 1; i >= 0; i--)
            if (i < routines.Count) routines[i].Stop();
    }

    /// <summary>
    /// Calls an action once, after a delay in scaled seconds, even if the object is inactive by then. Destruction cancels the call.
    /// </summary>
    public DelayedCall After(float seconds, Action action) => DelayedCall.Schedule(this, seconds, action);

    internal void Remember(Routine routine) => (routines ??= []).Add(routine);

    internal void Forget(Routine routine) => routines?.Remove(routine);

    // ---- Life cycle ------------------------------------------------------------------------------------------

    internal override void Activate()
    {
        if (!added)
        {
            added = true;
            ErrorIsolation.Run(this, static self => self.OnAdded());
        }

        UpdateActivity();
    }

    internal override void Deactivate()
    {
        StopRoutines();
        UpdateActivity();
    }

    internal override void OnBeforeRelease()
    {
        StopRoutines();
        if (!added) return;
        ErrorIsolation.Run(this, static self => self.OnDestroy());
        // OnDestroy may have started or resumed some.
        StopRoutines();
    }

    private void UpdateActivity()
    {
        bool active = added && enabled && !IsDestroyed && GameObject is { ActiveInHierarchy: true, IsBeingDestroyed: false };
        if (active == IsActiveAndEnabled) return;

        IsActiveAndEnabled = active;
        if (active)
        {
            FrameHooks.Enter(this);
            ErrorIsolation.Run(this, static self => self.OnEnable());
        }
        else
        {
            FrameHooks.Leave(this);
            ErrorIsolation.Run(this, static self => self.OnDisable());
        }
    }

    internal void DisableForDestruction()
    {
        if (!IsActiveAndEnabled) return;
        IsActiveAndEnabled = false;
        FrameHooks.Leave(this);
        ErrorIsolation.Run(this, static self => self.OnDisable());
    }
}
