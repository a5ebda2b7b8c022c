using KX.Core;
using KX.Manager;
namespace KX.Utility;

/// <summary>Once started, runs an action as soon as a condition holds. A routine can also yield this object to wait for it.</summary>
[Exposed]
public sealed class CustomWaitUntil : IWait
{
    private readonly Func<bool> predicate;
    private readonly object? subject;
    private Action? action;

    /// <summary>Creates a wait that is over when a condition holds.</summary>
    /// <param name="target">Any object that belongs to the wait, for the caller's own use.</param>
    [Exposed]
    public CustomWaitUntil(Func<bool> predicate, object? target = null)
    {
        this.predicate = predicate;
        subject = target;
    }

    [Exposed] public object? target => subject;

    [Exposed] public bool isDone => predicate();

    /// <summary>An object that a routine yields to wait for the condition. <see cref="Start"/> is only needed for the action.</summary>
    [Exposed] public IWait enumerator => this;

    bool IWait.KeepWaiting => !isDone;

    /// <summary>Sets the action that runs when the condition holds. It replaces the previous one.</summary>
    [Exposed] public void AddAction(Action action) => this.action = action;

    /// <summary>Starts to check the condition every frame, until it holds.</summary>
    [Exposed] public void Start() => Facade.GetManager<AsyncRequestManager>().HoldWait(this);

    [Exposed]
    public void Update()
    {
        if (isDone) RunAction();
    }

    /// <summary>Runs the action of the wait, unless it has already run.</summary>
    internal void RunAction()
    {
        var action = this.action;
        this.action = null;
        action?.Invoke();
    }
}
