namespace KX.Core;

/// <summary>A component that is subscribed to messages from the first activation of its object until its destruction.</summary>
/// <remarks>An instance created with <c>new</c> has no game object and no life cycle: its creator subscribes and unsubscribes it.</remarks>
[Exposed]
public class View : Behaviour, IView
{
    [Exposed] public virtual Facade facade => Facade.instance!;

    [Exposed] public virtual string[] messages => [];

    [Exposed]
    public virtual void OnMessage(IMessage message)
    {
    }

    protected override void OnAdded()
    {
        if (messages is { Length: > 0 } names) Controller.instance.RegisterViewCommand(this, names);
    }

    protected override void OnDestroy()
    {
        if (messages is { Length: > 0 } names) Controller.instance.RemoveViewCommand(this, names);
    }
}
