namespace Engine.Navigation;

/// <summary>How far a path leads.</summary>
public enum PathStatus
{
    /// <summary>There is none: the start lies on no mesh.</summary>
    None,

    /// <summary>To the place nearest to the goal that can be reached.</summary>
    Partial,

    /// <summary>To the goal itself, or the place on the mesh that lies at it.</summary>
    Complete,
}

/// <summary>A way over a navigation mesh, as the corners at which it turns. Can be filled again and again.</summary>
public sealed class NavigationPath
{
    private readonly List<Vector3> corners = [];
    private readonly List<int> links = [];

    public PathStatus Status { get; internal set; }

    /// <summary>From the start to the end, both included.</summary>
    public IReadOnlyList<Vector3> Corners => corners;

    /// <summary>Along the corners.</summary>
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

    /// <summary>Whether the way to a corner leads over an off-mesh link.</summary>
    internal bool IsLinkTo(int corner) => links.Contains(corner);

    internal void Add(Vector3 corner, bool byLink = false)
    {
        if (byLink) links.Add(corners.Count);
        else if (corners.Count > 0 && Vector3.DistanceSquared(corners[^1], corner) < 1e-6f) return;
        corners.Add(corner);
    }
}
