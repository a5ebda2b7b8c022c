namespace Engine.Objects;

/// <summary>A component with state that must not reach the next user of its pooled object, such as a target or a callback.</summary>
public interface IPooledComponent
{
    /// <summary>Called after the object was returned to its pool, and deactivated.</summary>
    void OnReturnedToPool();

    /// <summary>Calls <see cref="OnReturnedToPool"/> of all components on an object and its children. Object pools call this.</summary>
    static void NotifyReturned(GameObject returned)
    {
        var components = new List<IPooledComponent>();
        returned.GetComponentsInChildren(components, includeInactive: true);
        foreach (var component in components) component.OnReturnedToPool();
    }
}
