namespace Engine.Navigation;

/// <summary>The result of a path search.</summary>
public enum PathStatus
{
    /// <summary>No path: nothing was searched yet, or the start isn't on a navigation mesh.</summary>
    None,

    /// <summary>The path ends at the reachable point nearest to the destination.</summary>
    Partial,

    /// <summary>The path leads to the destination, or to the point on the mesh nearest to it.</summary>
    Complete,
}

/// <summary>A path over a navigation mesh, as a list of waypoints. Can be reused for further searches.</summary>
public sealed class NavigationPath
{
    private readonly List<Vector3> corners = [];
    private readonly List<int> links = [];

    public PathStatus Status { get; internal set; }

    /// <summary>The waypoints, including start and end.</summary>
    public IReadOnlyList<Vector3> Corners => corners;

    /// <summary>The total length along the waypoints.</summary>
    public float Length
    {
        get
        {
            float length = 0;
            for (int i = 1; i < corners.Count; i++) length += Vector3.Distance(corners[i - 1], corners[i]);
            return length;
        }
    }

    public void Clear()
    {
        corners.Clear();
        links.Clear();
        Status = PathStatus.None;
    }

    /// <summary>Whether the segment that ends at a waypoint is an off-mesh link.</summary>
    internal bool IsLinkTo(int corner) => links.Contains(corner);

    internal void Add(Vector3 corner, bool byLink = false)
    {
        if (byLink) links.Add(corners.Count);
        else if (corners.Count > 0 && Vector3.DistanceSquared(corners[^1], corner) < 1e-6f) return;
        corners.Add(corner);
    }
}
