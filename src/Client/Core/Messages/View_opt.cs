namespace KX.Core;

/// <summary>A message subscriber that is not a component. The owner of its game object calls its life-cycle methods.</summary>
public class View_opt(GameObject obj, Transform tran) : IView
{
    public readonly Transform transform = tran;
    public readonly GameObject gameObject = obj;

    public virtual Facade facade => Facade.instance!;

    public virtual string[] messages => [];

    public virtual void OnMessage(IMessage message)
    {
    }

    /// <summary>Subscribes to the messages. Called by the owner when the game object is set up.</summary>
    public virtual void OnAdded()
    {
        if (messages is { Length: > 0 } names) Controller.instance.RegisterViewCommand(this, names);
    }

    /// <summary>Unsubscribes. Called by the owner when the game object is released.</summary>
    public virtual void OnDestroy()
    {
        if (messages is { Length: > 0 } names) Controller.instance.RemoveViewCommand(this, names);
    }
}
