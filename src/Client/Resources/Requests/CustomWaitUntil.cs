using KX.Core;
using KX.Manager;
namespace KX.Utility;

/// <summary>Waits until something is true, then acts once. Routines can yield it too.</summary>
[Exposed]
public sealed class CustomWaitUntil : IWait
{
    private readonly Func<bool> predicate;
    private readonly object? subject;
    private Action? action;

    /// <param name="target">Whatever the wait is about, for whoever asks it.</param>
    [Exposed]
    public CustomWaitUntil(Func<bool> predicate, object? target = null)
    {
        this.predicate = predicate;
        subject = target;
    }

    [Exposed] public object? target => subject;

    [Exposed] public bool isDone => predicate();

    /// <summary>What a routine yields to go on when the wait is over.</summary>
    [Exposed] public IWait enumerator => this;

    bool IWait.KeepWaiting => !isDone;

    /// <summary>Sets what is done when the wait is over.</summary>
    [Exposed] public void AddAction(Action action) => this.action = action;

    /// <summary>Begins to look every frame.</summary>
    [Exposed] public void Start() => Facade.GetManager<AsyncRequestManager>().HoldWait(this);

    [Exposed]
    public void Update()
    {
        if (isDone) RunAction();
    }

    /// <summary>Runs the action, once.</summary>
    internal void RunAction()
    {
        var action = this.action;
        this.action = null;
        action?.Invoke();
    }
}
