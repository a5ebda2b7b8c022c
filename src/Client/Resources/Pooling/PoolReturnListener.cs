namespace Framework;

/// <summary>Hangs on something that may go, for good or back to its pool, and hears of that before.</summary>
internal sealed class PoolReturnListener : Behaviour
{
    public Action? Released { get; set; }

    /// <summary>Tells all that hang on a thing.</summary>
    public static void RaiseReleased(GameObject host)
    {
        var guests = new List<PoolReturnListener>();
        host.GetComponentsInChildren(guests, includeInactive: true);
        foreach (var guest in guests) guest.Released?.Invoke();
    }

    /// <summary>Whether somebody still has what a piece belongs to. If it is switched off then, it is only hidden.</summary>
    public static bool IsHostInUse(Component piece) => piece.GetComponentInParent<PoolReturnListener>(includeInactive: true) is { Released: not null };

    protected override void OnDestroy() => Released?.Invoke();
}
