namespace Framework;

/// <summary>Hangs on something that may go, for good or back to its pool, and hears of that before.</summary>
internal sealed class PoolGuest : Behaviour
{
    public Action? HostGoes { get; set; }

    /// <summary>Tells all that hang on a thing.</summary>
    public static void TellBelow(GameObject host)
    {
        var guests = new List<PoolGuest>();
        host.GetComponentsInChildren(guests, includeInactive: true);
        foreach (var guest in guests) guest.HostGoes?.Invoke();
    }

    /// <summary>Whether somebody still has what a piece belongs to. If it is switched off then, it is only hidden.</summary>
    public static bool IsHad(Component piece) => piece.GetComponentInParent<PoolGuest>(includeInactive: true) is { HostGoes: not null };

    protected override void OnDestroy() => HostGoes?.Invoke();
}
