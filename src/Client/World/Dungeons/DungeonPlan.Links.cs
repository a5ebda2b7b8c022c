using Cell = KX.Manager.GenDungeon.Cell;

namespace KX.Manager;

internal sealed partial class DungeonPlan
{
    /// <summary>The triangulation of the rooms' centres and of three points around them all: three vertices for each triangle.</summary>
    private readonly List<Vector2> triangles = [];

    /// <summary>The edges, in both directions, on which a triangle was already built: each edge gets only one.</summary>
    private readonly HashSet<(Vector2, Vector2)> edgeSet = [];

    private readonly Dictionary<Vector2, int> vertex2Index = [];

    /// <summary>Connects the rooms by short corridors, and returns the indexes of those that could not be connected.</summary>
    private List<int> LinkRooms()
    {
        DelaunayTrianglation();
        return MST(FindNeighbours());
    }

    // ---- Neighbours ------------------------------------------------------------------------------------------

    /// <summary>Triangulates the centres of the rooms. Rooms that share a triangle are neighbours.</summary>
    private void DelaunayTrianglation()
    {
        // Starts with one triangle around all rooms. Their centres are inserted from left to right.
        Vector2[] around = [new(width / 2, 2 * height), new((1.5f * width) + 1, -2), new(-width / 2, -2)];
        edgeSet.Clear();
        vertex2Index.Clear();
        triangles.Clear();
        triangles.AddRange(around);
        foreach (int index in Enumerable.Range(0, cellList.Count).OrderBy(index => cellList[index].x))
        {
            var cell = cellList[index];
            var middle = new Vector2(cell.x + (cell.w / 2), cell.y + (cell.h / 2));
            vertex2Index[middle] = index;
            AddVertex(middle);
        }
    }

    /// <summary>Inserts a point into the triangulation. It becomes a vertex of new triangles, which replace those around it.</summary>
    private void AddVertex(Vector2 point)
    {
        var edges = new List<(Vector2, Vector2)>();
        for (int i = triangles.Count - 3; i >= 0; i -= 3)
        {
            var (a, b, c) = (triangles[i + 2], triangles[i + 1], triangles[i]);
            var center = CircleCenter(a, b, c);
            // Only triangles whose circumcircle contains the point are replaced.
            if (!(Vector2.DistanceSquared(center, a) > Vector2.DistanceSquared(center, point))) continue;
            edges.AddRange([(a, b), (a, c), (b, c)]);
            triangles.RemoveRange(i, 3);
        }

        foreach (var (from, to) in edges)
            if (edgeSet.Add((from, to)) && edgeSet.Add((to, from))) triangles.AddRange([point, from, to]);
    }

    private static Vector2 CircleCenter(Vector2 a, Vector2 b, Vector2 c)
    {
        var (ab, ac) = (b - a, c - a);
        float g = (b.LengthSquared() - a.LengthSquared()) / 2;
        float h = (c.LengthSquared() - a.LengthSquared()) / 2;
        return new Vector2((g * ac.Y) - (ab.Y * h), (ab.X * h) - (g * ac.X)) / ((ab.X * ac.Y) - (ab.Y * ac.X));
    }

    private List<int>[] FindNeighbours()
    {
        var neighbours = new List<int>[cellList.Count];
        for (int i = 0; i < neighbours.Length; i++) neighbours[i] = [];
        for (int i = 0; i < triangles.Count; i += 3)
        {
            if (!vertex2Index.TryGetValue(triangles[i], out int a) || !vertex2Index.TryGetValue(triangles[i + 1], out int b)
                || !vertex2Index.TryGetValue(triangles[i + 2], out int c)) continue;
            neighbours[a].AddRange([b, c]);
            neighbours[b].AddRange([a, c]);
            neighbours[c].AddRange([a, b]);
        }

        return neighbours;
    }

    // ---- Minimum spanning tree -------------------------------------------------------------------------------

    /// <summary>Connects the rooms by corridors along a minimum spanning tree. Returns the indexes of the rooms that are not connected.</summary>
    private List<int> MST(List<int>[] neighbours)
    {
        // Rooms without doors are left out.
        var unreached = Enumerable.Range(0, cellList.Count).Where(index => HasDoor(rooms[index])).ToList();
        List<int> reached = [unreached.FirstOrDefault()];
        var unreachable = new HashSet<(int From, int To)>();
        unreached.Remove(reached[0]);
        while (unreached.Count > 0)
        {
            // Few rooms, or rooms in a row, have no triangles between them: then any room counts as a neighbour.
            if ((FindNearest(room => neighbours[room].Intersect(unreached)) ?? FindNearest(_ => unreached)) is not { } link)
            {
                // No corridor leads out of the first room: leave it out, and start with the next one.
                if (reached.Count > 1) break;
                reached[0] = unreached[0];
                unreached.RemoveAt(0);
            }
            else if (DigCorridor(link.From, link.To))
            {
                reached.Add(link.To);
                unreached.Remove(link.To);
            }
            else
            {
                unreachable.Add(link);
            }
        }

        return [.. Enumerable.Range(0, cellList.Count).Except(reached)];

        (int From, int To)? FindNearest(Func<int, IEnumerable<int>> candidates)
        {
            (int From, int To)? nearest = null;
            int minDistance = int.MaxValue;
            foreach (int from in reached)
            {
                foreach (int to in candidates(from))
                {
                    int distance = ManhattanDis(cellList[from], cellList[to]);
                    if (distance >= minDistance || unreachable.Contains((from, to))) continue;
                    (nearest, minDistance) = ((from, to), distance);
                }
            }

            return nearest;
        }
    }

    private static int ManhattanDis(Cell a, Cell b) => Math.Abs(a.x + a.w - b.x - b.w) + Math.Abs(a.y + a.h - b.y - b.h);
}
