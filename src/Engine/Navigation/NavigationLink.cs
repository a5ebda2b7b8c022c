namespace Engine.Navigation;

/// <summary>An off-mesh link: connects two points that the ground doesn't, as a jump, a ladder or a ferry does.</summary>
public sealed class NavigationLink : Behaviour
{
    private bool wasTwoWay;

    /// <summary>The start of the link, in local space like <see cref="End"/>.</summary>
    [Stored] public Vector3 Start { get; set => Change(ref field, value); }

    [Stored] public Vector3 End { get; set => Change(ref field, value); } = Vector3.UnitZ;

    [Stored] public bool IsTwoWay { get; set => Change(ref field, value); } = true;

    /// <summary>Start and end in world space, as of the last <see cref="Refresh"/>.</summary>
    internal (Vector3 Start, Vector3 End) Ends { get; private set; }

    protected internal override void OnEnable()
    {
        Transform.Moved += NavigationWorld.LinksChanged;
        NavigationWorld.Add(this);
    }

    protected internal override void OnDisable()
    {
        Transform.Moved -= NavigationWorld.LinksChanged;
        NavigationWorld.Remove(this);
    }

    /// <summary>Applies the current transform and settings. False if they have hardly changed, so that the mesh needs no update.</summary>
    internal bool Refresh()
    {
        const float slack = 0.05f;
        var (start, end) = (Transform.TransformPoint(Start), Transform.TransformPoint(End));
        if (IsTwoWay == wasTwoWay && Vector3.Distance(start, Ends.Start) < slack && Vector3.Distance(end, Ends.End) < slack) return false;
        (Ends, wasTwoWay) = ((start, end), IsTwoWay);
        return true;
    }

    private void Change<T>(ref T setting, T value)
    {
        setting = value;
        if (IsActiveAndEnabled) NavigationWorld.LinksChanged();
    }
}
