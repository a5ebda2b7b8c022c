using KX.Manager;

namespace KX.Core;

/// <summary>A panel of the interface. It is hidden by setting its scale to 0.</summary>
[Exposed]
public class UIView : View
{
    internal bool IsVisible => Transform.LocalScale == Vector3.One;

    public virtual void OnCreate()
    {
    }

    public virtual void OnShow()
    {
    }

    public virtual void OnHide()
    {
    }

    public virtual void OnClose()
    {
    }

    public virtual void OnEscape()
    {
    }

    public virtual void OnDestroyUI(bool force) => Facade.GetManager<UIManager>().DestroyUIView(this);

    public virtual void HideUI(bool force) => Transform.LocalScale = Vector3.Zero;

    [Exposed]
    public void Show()
    {
        Transform.LocalScale = Vector3.One;
        OnShow();
    }

    [Exposed]
    public void Hide()
    {
        Transform.LocalScale = Vector3.Zero;
        OnHide();
    }

    /// <summary>Returns a component of the child at a path. Throws an exception when the child or the component is missing.</summary>
    protected T Find<T>(string path) where T : Component =>
        Transform.Find(path)?.GetComponent<T>() ?? throw new MissingMemberException($"{Name} has no {typeof(T).Name} at {path}.");
}
