namespace KX.Core;

/// <summary>A component that listens to messages from its creation to its destruction.</summary>
/// <remarks>One made with <c>new</c> has no object and no hooks: whoever makes it registers and removes its names.</remarks>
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
