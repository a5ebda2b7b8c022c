namespace Engine.Navigation;

/// <summary>The navigation mesh of all loaded scenes, and queries on it.</summary>
/// <remarks>Queries use the current obstacles.</remarks>
public static class NavigationWorld
{
    private static readonly NavigationMesh mesh = new();
    private static readonly PathSearch search = new();
    private static readonly List<NavigationObstacle> obstacles = [];
    private static readonly List<NavigationLink> links = [];
    private static readonly Dictionary<NavigationObstacle, Footprint> carved = [];
    private static bool obstaclesChanged;
    private static bool linksChanged;
    private static bool stale;

    static NavigationWorld()
    {
        GameLoop.Add(FramePhase.Navigation, AgentAvoidance.Plan);
        GameLoop.Add(FramePhase.AfterFrame, AgentAvoidance.Move);
    }

    /// <summary>Increases whenever the mesh changes. Compare it with a stored value to detect changes.</summary>
    public static int Version => Mesh.Version;

    internal static NavigationMesh Mesh
    {
        get
        {
            if (obstaclesChanged) UpdateObstacles();
            if (linksChanged) UpdateLinks();
            if (stale)
            {
                stale = false;
                mesh.Update([.. carved.Values], links);
            }

            return mesh;
        }
    }

    public static void Add(NavigationMeshData data)
    {
        mesh.Add(data);
        stale = true;

        // The mesh may be for agents of another size, which keep another distance from obstacles.
        foreach (var obstacle in obstacles) obstacle.MarkStale();
    }

    public static void Remove(NavigationMeshData data)
    {
        mesh.Remove(data);
        stale = true;
    }

    /// <summary>Finds the point on the mesh nearest to a given one. False when none is within the distance.</summary>
    /// <param name="distance">Maximum distance; may be infinite.</param>
    public static bool SamplePosition(Vector3 point, float distance, out NavigationHit hit)
    {
        var now = Mesh;
        int area = now.FindNearest(point, distance, -1, out var nearest);
        hit = area < 0 ? default : new NavigationHit(nearest, now.GetNormal(area, nearest), Vector3.Distance(point, nearest), 1);
        return area >= 0;
    }

    /// <summary>Finds a path from one point to another, or to the reachable point nearest to that.</summary>
    /// <returns>False when no navigation mesh is within an agent's height of the start.</returns>
    public static bool FindPath(Vector3 from, Vector3 to, NavigationPath path) => search.TryFind(Mesh, from, to, path);

    /// <summary>Adds the whole mesh to lists as flat triangles. To draw it on the ground, use <see cref="NavigationOverlay"/>.</summary>
    public static void Triangulate(List<Vector3> vertices, List<int> indices)
    {
        var now = Mesh;
        for (int i = 0; i < now.AreaCount; i++)
        {
            var corners = now.GetArea(i).Corners;
            int first = vertices.Count;
            vertices.AddRange(corners);
            for (int corner = 2; corner < corners.Length; corner++) indices.AddRange([first, first + corner - 1, first + corner]);
        }
    }

    internal static void Add(NavigationLink link)
    {
        links.Add(link);
        stale = linksChanged = true;
    }

    internal static void Remove(NavigationLink link)
    {
        links.Remove(link);
        stale = true;
    }

    internal static void Add(NavigationObstacle obstacle) => obstacles.Add(obstacle);

    internal static void Remove(NavigationObstacle obstacle)
    {
        obstacles.Remove(obstacle);
        if (!carved.Remove(obstacle, out var footprint)) return;
        mesh.MarkStale(footprint);
        stale = true;
    }

    internal static void ObstaclesChanged() => obstaclesChanged = true;

    internal static void LinksChanged() => linksChanged = true;

    private static void UpdateObstacles()
    {
        obstaclesChanged = false;
        foreach (var obstacle in obstacles)
        {
            var before = carved.GetValueOrDefault(obstacle);
            var now = obstacle.GetFootprint(mesh.Settings);
            if (ReferenceEquals(before, now)) continue;
            stale = true;
            if (before is not null) mesh.MarkStale(before);
            carved.Remove(obstacle);
            if (now is null) continue;
            mesh.MarkStale(now);
            carved[obstacle] = now;
        }
    }

    private static void UpdateLinks()
    {
        linksChanged = false;
        foreach (var link in links) stale |= link.Refresh();
    }
}
