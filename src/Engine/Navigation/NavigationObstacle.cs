namespace Engine.Navigation;

/// <summary>A box that is cut out of the navigation mesh while <see cref="IsCarving"/> is true.</summary>
[Exposed]
public sealed class NavigationObstacle : Behaviour
{
    private Footprint? footprint;
    private bool stale;

    /// <summary>In local space.</summary>
    [Exposed, Stored] public Vector3 Center { get; set => Reshape(ref field, value); }

    [Exposed, Stored] public Vector3 Size { get; set => Reshape(ref field, value); } = Vector3.One;

    /// <summary>Whether the obstacle is cut out of the mesh. Otherwise it has no effect and agents walk through it.</summary>
    [Exposed, Stored] public bool IsCarving { get; set => Reshape(ref field, value); } = true;

    protected internal override void OnEnable()
    {
        Transform.Moved += MarkStale;
        NavigationWorld.Add(this);
        MarkStale();
    }

    protected internal override void OnDisable()
    {
        Transform.Moved -= MarkStale;
        NavigationWorld.Remove(this);
    }

    /// <summary>Returns the ground that the obstacle blocks, or null when it isn't carving. Tiny moves don't change the result.</summary>
    internal Footprint? GetFootprint(NavigationSettings settings)
    {
        if (!stale) return footprint;
        stale = false;
        if (!IsCarving) return footprint = null;

        Span<Vector3> corners = stackalloc Vector3[8];
        for (int i = 0; i < 8; i++)
        {
            var side = new Vector3((i & 1) - 0.5f, ((i >> 1) & 1) - 0.5f, (i >> 2) - 0.5f);
            corners[i] = Transform.TransformPoint(Center + (Size * side));
        }

        var now = new Footprint(corners, settings.AgentRadius, settings);
        if (footprint is null || !footprint.IsLike(now)) footprint = now;
        return footprint;
    }

    /// <summary>Marks the footprint for an update before the next query.</summary>
    internal void MarkStale()
    {
        stale = true;
        NavigationWorld.ObstaclesChanged();
    }

    private void Reshape<T>(ref T measure, T value)
    {
        if (EqualityComparer<T>.Default.Equals(measure, value)) return;
        measure = value;
        if (IsActiveAndEnabled) MarkStale();
    }
}
