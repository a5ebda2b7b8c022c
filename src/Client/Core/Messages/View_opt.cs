namespace KX.Core;

/// <summary>A view that is no component: it serves an object that somebody else sets up and tears down, and is told so by them.</summary>
public class View_opt(GameObject obj, Transform tran) : IView
{
    public readonly Transform transform = tran;
    public readonly GameObject gameObject = obj;

    public virtual Facade facade => Facade.instance!;

    public virtual string[] messages => [];

    public virtual void OnMessage(IMessage message)
    {
    }

    /// <summary>Its owner calls this when the object is set up.</summary>
    public virtual void OnAdded()
    {
        if (messages is { Length: > 0 } names) Controller.instance.RegisterViewCommand(this, names);
    }

    /// <summary>Its owner calls this when the object is torn down.</summary>
    public virtual void OnDestroy()
    {
        if (messages is { Length: > 0 } names) Controller.instance.RemoveViewCommand(this, names);
    }
}
