using System.Collections;

namespace Engine.Objects;

/// <summary>A component that can be switched off and takes part in the frame through the hooks it overrides.</summary>
[Exposed]
public abstract class Behaviour : Component
{
    private bool enabled = true;
    private bool added;
    private List<Routine>? routines;

    /// <summary>Whether the component wants to work; it does so while its object is active too.</summary>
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

    /// <summary>True between <see cref="OnEnable"/> and <see cref="OnDisable"/>.</summary>
    [Exposed] public bool IsActiveAndEnabled { get; private set; }

    internal bool FirstFrameDone { get; set; }

    /// <summary>Its scene is at rest, and so is it.</summary>
    internal bool IsAtRest => Scene.Resting > 0 && GameObject is { Scene.IsAtRest: true };

    // ---- The hooks, in the order of a life -------------------------------------------------------------------

    /// <summary>Once: inside the adding or copying when the object is active, else when it first becomes so.</summary>
    protected internal virtual void OnAdded() { }

    protected internal virtual void OnEnable() { }

    /// <summary>Once, before the first fixed step or frame after the component was first enabled.</summary>
    protected internal virtual void OnFirstFrame() { }

    protected internal virtual void OnFixedStep() { }

    protected internal virtual void OnFrame() { }

    /// <summary>After every <see cref="OnFrame"/>, every routine and the animation of this frame.</summary>
    protected internal virtual void OnLateFrame() { }

    /// <summary>Draws and reads the immediate-mode interface, once a frame after everything else is drawn.</summary>
    protected internal virtual void OnGui() { }

    protected internal virtual void OnDisable() { }

    /// <summary>Once, if <see cref="OnAdded"/> ran. The object's other components are still alive.</summary>
    protected internal virtual void OnDestroy() { }

    /// <summary>A renderer on the same object came into view of some camera, by its bounds.</summary>
    protected internal virtual void OnVisible() { }

    protected internal virtual void OnInvisible() { }

    protected internal virtual void OnAppFocus(bool focused) { }

    protected internal virtual void OnAppPause(bool paused) { }

    /// <summary>Before anything is destroyed at the end of the program.</summary>
    protected internal virtual void OnAppQuit() { }

    // ---- Work that goes on over several frames ---------------------------------------------------------------

    /// <summary>Starts a routine and runs its first step inside the call. It ends when the object stops being active.</summary>
    [Exposed]
    public Routine StartRoutine(IEnumerator steps)
    {
        if (GameObject is null || !GameObject.ActiveInHierarchy)
            throw new InvalidOperationException($"{this} can't start a routine: its object is not active.");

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

    /// <summary>Calls an action once, after scaled seconds. Goes on while the object is inactive, ends with its destruction.</summary>
    public DelayedCall After(float seconds, Action action) => DelayedCall.Schedule(this, seconds, action);

    internal void Remember(Routine routine) => (routines ??= []).Add(routine);

    internal void Forget(Routine routine) => routines?.Remove(routine);

    // ---- The life cycle --------------------------------------------------------------------------------------

    internal override void Activate()
    {
        if (!added)
        {
            added = true;
            Guarded.Run(this, static self => self.OnAdded());
        }

        UpdateActivity();
    }

    internal override void Deactivate()
    {
        StopRoutines();
        UpdateActivity();
    }

    internal override void Farewell()
    {
        StopRoutines();
        if (added) Guarded.Run(this, static self => self.OnDestroy());
    }

    private void UpdateActivity()
    {
        bool active = added && enabled && !IsDestroyed && GameObject is { ActiveInHierarchy: true, IsLeaving: false };
        if (active == IsActiveAndEnabled) return;

        IsActiveAndEnabled = active;
        if (active)
        {
            FrameHooks.Enter(this);
            Guarded.Run(this, static self => self.OnEnable());
        }
        else
        {
            FrameHooks.Leave(this);
            Guarded.Run(this, static self => self.OnDisable());
        }
    }

    internal void DisableForDestruction()
    {
        if (!IsActiveAndEnabled) return;
        IsActiveAndEnabled = false;
        FrameHooks.Leave(this);
        Guarded.Run(this, static self => self.OnDisable());
    }
}
