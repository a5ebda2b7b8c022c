namespace Engine.Objects;

/// <summary>A part of a game object.</summary>
/// <remarks>A component created with <c>new</c> has no object, and none of its hooks runs.</remarks>
[Exposed]
public abstract class Component : EngineObject
{
    private bool isAwake;
    private bool isReleasing;

    /// <summary>The object that the component belongs to; null if it was created with <c>new</c>.</summary>
    [Exposed] public GameObject GameObject { get; private set; } = null!;

    /// <summary>The name of the component's object. Setting it renames the object.</summary>
    public override string Name
    {
        get => GameObject is null ? base.Name : GameObject.Name;
        set
        {
            if (GameObject is null) base.Name = value;
            else GameObject.Name = value;
        }
    }

    [Exposed] public Transform Transform => GameObject.Transform;

    [Exposed] public string Tag => GameObject.Tag;

    public T? GetComponent<T>() where T : class => GameObject.GetComponent<T>();

    [Exposed] public Component? GetComponent(Type type) => GameObject.GetComponent(type);

    public T? GetComponentInChildren<T>(bool includeInactive = false) where T : class =>
        GameObject.GetComponentInChildren<T>(includeInactive);

    public T? GetComponentInParent<T>(bool includeInactive = false) where T : class =>
        GameObject.GetComponentInParent<T>(includeInactive);

    public void GetComponentsInChildren<T>(List<T> into, bool includeInactive = false) where T : class =>
        GameObject.GetComponentsInChildren(into, includeInactive);

    internal virtual void Attach(GameObject owner) => GameObject = owner;

    /// <summary>Activates or deactivates the component to match its object. Does nothing if it is in that state already.</summary>
    internal void SetAwake(bool value)
    {
        if (isAwake == value) return;
        isAwake = value;
        if (value) Activate();
        else Deactivate();
    }

    /// <summary>Runs when the object becomes active, or the component is added to an active one.</summary>
    internal virtual void Activate()
    {
    }

    /// <summary>Runs when the object becomes inactive, but not when it is destroyed.</summary>
    internal virtual void Deactivate()
    {
    }

    /// <summary>Runs <see cref="OnBeforeRelease"/>. False if it was run before: destruction hooks may destroy the component again.</summary>
    internal bool BeginRelease()
    {
        if (isReleasing) return false;
        isReleasing = true;
        OnBeforeRelease();
        return true;
    }

    /// <summary>Runs once when the component is destroyed, before its resources are released. The object's other components still exist.</summary>
    internal virtual void OnBeforeRelease()
    {
    }

    /// <summary>Runs on a copy of a component after it has got the stored values of the original.</summary>
    internal virtual void OnCopied(Component original)
    {
    }

    internal override void DestroyCore()
    {
        if (IsDestroyed) return;
        if (GameObject is null)
        {
            base.DestroyCore();
            return;
        }

        GameObject.RemoveComponent(this);
    }
}
