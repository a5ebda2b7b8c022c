namespace Engine.Objects;

/// <summary>A part of a game object.</summary>
/// <remarks>A component made with <c>new</c> has no object, and none of its hooks runs.</remarks>
[Exposed]
public abstract class Component : EngineObject
{
    private bool isAwake;

    /// <summary>The object this is a part of; null for a component that was made on its own.</summary>
    [Exposed] public GameObject GameObject { get; private set; } = null!;

    /// <summary>That of its object.</summary>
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

    /// <summary>Follows the activity of the object. Telling the same thing twice does nothing.</summary>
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

    /// <summary>Runs when the object stops being active, and before destruction.</summary>
    internal virtual void Deactivate()
    {
    }

    /// <summary>The last word of the component itself. Its neighbours still live.</summary>
    internal virtual void Farewell()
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
