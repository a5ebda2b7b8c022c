using System.Diagnostics;

namespace Engine.Navigation;

/// <summary>Finds short ways over a navigation mesh (A*, then the funnel algorithm). Keeps its memory from search to search.</summary>
internal sealed class PathSearch
{
    private const int None = -1;

    /// <summary>How much the way that is left counts against the way behind. Over 1 the search looks less to the sides: it is done a
    /// fifth sooner, and paths get longer by a thousandth.</summary>
    private const float Eagerness = 1.05f;

    private struct Visit
    {
        /// <summary>The search that this belongs to: older ones count as never made.</summary>
        public int Search;
        public bool IsClosed;
        public int From;
        public int Portal;
        public float Way;
        public Vector3 At;
    }

    private readonly PriorityQueue<int, float> open = new();
    private readonly List<Portal> ways = [];
    private Visit[] visits = [];
    private int search;

    /// <summary>Fills a path from one point to another, or as near to it as one can come.</summary>
    public bool TryFind(NavigationMesh mesh, Vector3 from, Vector3 to, NavigationPath path)
    {
        path.Clear();
        int start = mesh.FindNearest(from, mesh.Settings.AgentHeight, None, out var first);
        if (start == None) return false;

        // What hangs together is known, so a search never looks for a way that isn't there.
        int end = mesh.FindNearest(to, float.PositiveInfinity, None, out var last);
        if (end == None) return false;
        bool reachable = mesh.GetIsland(end) == mesh.GetIsland(start);
        if (!reachable) end = mesh.FindNearest(to, float.PositiveInfinity, mesh.GetIsland(start), out last);

        int reached = Search(mesh, start, end, first, last);
        if (reached != end) last = visits[reached].At;
        path.Status = reachable && reached == end ? PathStatus.Complete : PathStatus.Partial;
        CollectWays(mesh, reached);
        Pull(mesh, first, last, path);
        return true;
    }

    /// <summary>Goes from area to area, always on from the one that promises the shortest way. Gives the end, or the area nearest to it.</summary>
    private int Search(NavigationMesh mesh, int start, int end, Vector3 from, Vector3 to)
    {
        search++;
        if (visits.Length < mesh.AreaCount) visits = new Visit[mesh.AreaCount * 2];
        open.Clear();
        visits[start] = new Visit { Search = search, From = None, At = from };
        open.Enqueue(start, 0);
        int nearest = start;
        float least = Vector3.Distance(from, to);
        while (open.TryDequeue(out int area, out _))
        {
            if (area == end) return end;
            ref var visit = ref visits[area];
            if (visit.IsClosed) continue;
            visit.IsClosed = true;
            float left = Vector3.Distance(visit.At, to);
            if (left < least) (least, nearest) = (left, area);

            var portals = mesh.GetPortals(area);
            for (int i = 0; i < portals.Length; i++)
            {
                ref readonly var portal = ref portals[i];
                if (portal.Target == visit.From) continue;
                ref var next = ref visits[portal.Target];
                bool isNew = next.Search != search;
                if (!isNew && next.IsClosed) continue;

                var at = portal.IsLink ? portal.Right : Cross(portal, visit.At, to);
                float way = visit.Way + Vector3.Distance(visit.At, at);
                if (!isNew && way >= next.Way) continue;
                next = new Visit { Search = search, From = area, Portal = i, Way = way, At = at };
                open.Enqueue(portal.Target, way + (Vector3.Distance(at, to) * Eagerness));
            }
        }

        return nearest;
    }

    /// <summary>Where the straight line to the goal goes through a portal, or the end of the portal that it passes by.</summary>
    private static Vector3 Cross(in Portal portal, Vector3 from, Vector3 to)
    {
        float left = Plane.Turn(from, to, portal.Left), right = Plane.Turn(from, to, portal.Right);
        if (left >= 0) return portal.Left;
        if (right <= 0) return portal.Right;
        return Vector3.Lerp(portal.Left, portal.Right, left / (left - right));
    }

    private void CollectWays(NavigationMesh mesh, int end)
    {
        ways.Clear();
        Debug.Assert(visits[end].Search == search, "The way back stays within this search.");
        for (int area = end; visits[area].From != None; area = visits[area].From)
            ways.Add(mesh.GetPortals(visits[area].From)[visits[area].Portal]);
        ways.Reverse();
    }

    // ---- From areas to corners -------------------------------------------------------------------------------

    /// <summary>Pulls the way tight like a string, stretch by stretch between the links.</summary>
    private void Pull(NavigationMesh mesh, Vector3 from, Vector3 to, NavigationPath path)
    {
        path.Add(from);
        int start = 0;
        for (int i = 0; i < ways.Count; i++)
        {
            if (!ways[i].IsLink) continue;
            PullTight(start, i, from, ways[i].Left, path);
            path.Add(ways[i].Right, byLink: true);
            from = ways[i].Right;
            start = i + 1;
        }

        PullTight(start, ways.Count, from, to, path);
    }

    /// <summary>Looks ahead through the portals between two lines of sight; where one meets the other, the way turns.</summary>
    private void PullTight(int start, int end, Vector3 from, Vector3 to, NavigationPath path)
    {
        var (apex, left, right) = (from, from, from);
        int leftAt = start, rightAt = start;
        for (int i = start; i <= end; i++)
        {
            var (nextLeft, nextRight) = i == end ? (to, to) : (ways[i].Left, ways[i].Right);
            if (Plane.Turn(apex, right, nextRight) <= 0)
            {
                if (apex == right || Plane.Turn(apex, left, nextRight) >= 0)
                {
                    (right, rightAt) = (nextRight, i);
                }
                else
                {
                    path.Add(left);
                    i = leftAt;
                    (apex, right, rightAt) = (left, left, leftAt);
                    continue;
                }
            }

            if (Plane.Turn(apex, left, nextLeft) < 0) continue;
            if (apex == left || Plane.Turn(apex, right, nextLeft) <= 0)
            {
                (left, leftAt) = (nextLeft, i);
            }
            else
            {
                path.Add(right);
                i = rightAt;
                (apex, left, leftAt) = (right, right, rightAt);
            }
        }

        path.Add(to);
    }
}
