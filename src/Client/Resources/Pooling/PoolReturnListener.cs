namespace Framework;

/// <summary>Raises an event before the object it is attached to is destroyed or returned to its pool.</summary>
internal sealed class PoolReturnListener : Behaviour
{
    public Action? Released { get; set; }

    /// <summary>Raises <see cref="Released"/> of all listeners on an object and its children.</summary>
    public static void RaiseReleased(GameObject host)
    {
        var listeners = new List<PoolReturnListener>();
        host.GetComponentsInChildren(listeners, includeInactive: true);
        foreach (var listener in listeners) listener.Released?.Invoke();
    }

    /// <summary>Returns whether the pooled effect with a component is in use: while it is, <see cref="Released"/> has a subscriber.</summary>
    public static bool IsHostInUse(Component piece) => piece.GetComponentInParent<PoolReturnListener>(includeInactive: true) is { Released: not null };

    protected override void OnDestroy() => Released?.Invoke();
}
