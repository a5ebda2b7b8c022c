using Engine.Graphics;

namespace Crafts.Shapes;

/// <summary>Mesh simplification: reduces the number of triangles for a lower level of detail (LOD). Uses only existing vertices.</summary>
/// <remarks>
/// Repeatedly collapses the edge with the smallest error, by moving one of its points onto the other. The error is the distance from the
/// faces that met in the point (quadric error metric), and the change of colour and normal.
/// </remarks>
public sealed class Simplifier
{
    /// <summary>A complete change of colour counts as much as moving the surface by this distance, in metres.</summary>
    private const float ColorDent = 0.03f;

    /// <summary>The minimum number of triangles for <see cref="AddTinyLod"/>: a smaller mesh would gain nothing by a level of detail.</summary>
    private const int MinTriangles = 80;

    private readonly Mesh mesh;
    private readonly int[] corners;
    private readonly int[] pointOf;
    private readonly List<Point> points = [];
    private readonly PriorityQueue<(int From, int To, int Version), float> moves = new();
    private int left;

    private Simplifier(Mesh mesh)
    {
        this.mesh = mesh;
        corners = mesh.Indices.ToArray();
        left = corners.Length / 3;
        pointOf = new int[mesh.VertexCount];
        var numbers = new Dictionary<Vector3, int>();
        for (int i = 0; i < pointOf.Length; i++)
        {
            var place = mesh.Vertices[i];
            if (!numbers.TryGetValue(place, out pointOf[i]))
            {
                numbers.Add(place, pointOf[i] = points.Count);
                points.Add(new Point { Place = place });
            }

            points[pointOf[i]].Vertices.Add(i);
        }
    }

    private sealed class Point
    {
        public Vector3 Place;
        public readonly List<int> Vertices = [];

        /// <summary>The adjacent triangles, by the index of their first corner.</summary>
        public readonly List<int> Faces = [];

        /// <summary>The error quadric: the sum of the squared distances from the adjacent faces, weighted by area.</summary>
        public Matrix4x4 Distances;
        public int Version;
    }

    /// <summary>
    /// Adds one level of detail with two fifths of the triangles, for objects that are tiny on the screen. Returns the same mesh. Does nothing
    /// for a mesh with fewer than <see cref="MinTriangles"/>.
    /// </summary>
    /// <remarks>Nearer objects keep all triangles: missing ones show sooner on stones and boards than on characters.</remarks>
    public static Mesh AddTinyLod(Mesh mesh)
    {
        int triangles = mesh.Indices.Length / 3;
        if (triangles >= MinTriangles) AddLods(mesh, triangles, triangles * 2 / 5);
        return mesh;
    }

    /// <summary>
    /// Adds lower levels of detail to a mesh without submeshes. Sorts their vertices to the front: only these need skinning for a distant
    /// character.
    /// </summary>
    /// <param name="triangles">The number of triangles for objects that are small on the screen.</param>
    /// <param name="tiny">The number for even smaller objects; 0 for no further level.</param>
    public static void AddLods(Mesh mesh, int triangles, int tiny = 0)
    {
        int[] all = mesh.Indices.ToArray(), far = Simplify(mesh, triangles), least = tiny > 0 ? Simplify(mesh, tiny) : [];
        int[] order = [.. least.Concat(far).Concat(all).Concat(Enumerable.Range(0, mesh.VertexCount)).Distinct()];
        int[] places = new int[order.Length];
        for (int i = 0; i < order.Length; i++) places[order[i]] = i;

        mesh.Vertices = InOrder(mesh.Vertices);
        mesh.Normals = InOrder(mesh.Normals);
        mesh.Tangents = InOrder(mesh.Tangents);
        mesh.Colors = InOrder(mesh.Colors);
        mesh.BoneWeights = InOrder(mesh.BoneWeights);
        for (int channel = 0; channel < Mesh.UvChannels; channel++) mesh.SetUvs(channel, InOrder(mesh.GetUvs(channel)));
        mesh.SetTriangles(Moved(all));
        mesh.SetFarTriangles(Moved(far), Moved(least));

        T[] InOrder<T>(ReadOnlySpan<T> list)
        {
            var sorted = new T[list.Length];
            for (int i = 0; i < sorted.Length; i++) sorted[i] = list[order[i]];
            return sorted;
        }

        int[] Moved(int[] corners) => Array.ConvertAll(corners, corner => places[corner]);
    }

    /// <summary>Returns the vertex indices of a simplified mesh. It has more triangles than requested if no further edge can be collapsed.</summary>
    public static int[] Simplify(Mesh mesh, int triangles)
    {
        var work = new Simplifier(mesh);
        work.MeetFaces();
        for (int i = 0; i < work.points.Count; i++) work.Propose(i);
        while (work.left > triangles && work.moves.TryDequeue(out var move, out _))
            if (work.points[move.From].Version + work.points[move.To].Version == move.Version && work.LossOf(move.From, move.To) < float.MaxValue) work.Move(move.From, move.To);
        return [.. work.corners.Where(static corner => corner >= 0)];
    }

    private void MeetFaces()
    {
        for (int face = 0; face < corners.Length; face += 3)
        {
            var normal = Normal(face, -1, default);
            for (int k = 0; k < 3; k++)
            {
                PointAt(face + k).Faces.Add(face);
                PointAt(face + k).Distances += DistancesFrom(normal, PointAt(face).Place, normal.Length());
            }
        }

        for (int corner = 0; corner < corners.Length; corner++) KeepOpenEdge(corner);
    }

    /// <summary>Penalizes moving the edge that starts at a corner, if no other triangle shares it. This prevents gaps to adjacent surfaces.</summary>
    private void KeepOpenEdge(int corner)
    {
        int face = corner - (corner % 3), next = corner % 3 == 2 ? face : corner + 1;
        var (a, b) = (PointAt(corner), PointAt(next));
        if (a.Faces.Exists(other => other != face && Has(other, pointOf[corners[next]]))) return;
        var edge = b.Place - a.Place;
        var distances = DistancesFrom(Vector3.Cross(edge, Normal(face, -1, default)), a.Place, edge.LengthSquared());
        a.Distances += distances;
        b.Distances += distances;
    }

    private static Matrix4x4 DistancesFrom(Vector3 normal, Vector3 place, float weight)
    {
        normal = Mathx.NormalizeOrZero(normal * 1e6f);
        var plane = new Vector4(normal, -Vector3.Dot(normal, place));
        return new Matrix4x4 { X = plane * plane.X * weight, Y = plane * plane.Y * weight, Z = plane * plane.Z * weight, W = plane * plane.W * weight };
    }

    private void Propose(int number)
    {
        foreach (int neighbour in Neighbours(number))
        {
            int version = points[number].Version + points[neighbour].Version;
            moves.Enqueue((number, neighbour, version), LossOf(number, neighbour));
            moves.Enqueue((neighbour, number, version), LossOf(neighbour, number));
        }
    }

    private float LossOf(int from, int to)
    {
        var (old, target) = (points[from], points[to]);
        var place = new Vector4(target.Place, 1);
        float loss = Vector4.Dot(place, Vector4.Transform(place, old.Distances + target.Distances));
        foreach (int face in old.Faces)
        {
            if (Has(face, to)) continue;
            var (before, after) = (Normal(face, -1, default), Normal(face, from, target.Place));
            // The triangle would flip over.
            if (Vector3.Dot(before, after) <= 0.2f * before.Length() * after.Length()) return float.MaxValue;
            loss += after.Length() * ColorDent * ColorDent * Nearest(CornerAt(face, from), target).Difference;
        }

        return loss + (1e-7f * Vector3.DistanceSquared(old.Place, target.Place));
    }

    private void Move(int from, int to)
    {
        var (old, target) = (points[from], points[to]);
        foreach (int face in old.Faces)
        {
            if (Has(face, to))
            {
                for (int k = 0; k < 3; k++)
                    if (pointOf[corners[face + k]] != from) PointAt(face + k).Faces.Remove(face);
                corners.AsSpan(face, 3).Fill(-1);
                left--;
                continue;
            }

            int corner = CornerAt(face, from);
            corners[corner] = Nearest(corner, target).Vertex;
            target.Faces.Add(face);
        }

        old.Faces.Clear();
        target.Distances += old.Distances;
        (old.Version, target.Version) = (int.MinValue / 2, target.Version + 1);
        Propose(to);
    }

    /// <summary>Returns which vertex of a point is most similar to a corner in colour and normal, and their difference.</summary>
    private (int Vertex, float Difference) Nearest(int corner, Point target)
    {
        var (best, least) = (-1, float.MaxValue);
        foreach (int vertex in target.Vertices)
        {
            float difference = Vector4.DistanceSquared((Color)mesh.Colors[vertex], (Color)mesh.Colors[corners[corner]])
                + (0.1f * (1 - Vector3.Dot(mesh.Normals[vertex], mesh.Normals[corners[corner]])));
            if (difference < least) (best, least) = (vertex, difference);
        }

        return (best, least);
    }

    private HashSet<int> Neighbours(int number)
    {
        var found = new HashSet<int>();
        foreach (int face in points[number].Faces)
            for (int k = 0; k < 3; k++) found.Add(pointOf[corners[face + k]]);
        found.Remove(number);
        return found;
    }

    private Point PointAt(int corner) => points[pointOf[corners[corner]]];

    private bool Has(int face, int point) => pointOf[corners[face]] == point || pointOf[corners[face + 1]] == point || pointOf[corners[face + 2]] == point;

    private int CornerAt(int face, int point) => pointOf[corners[face]] == point ? face : pointOf[corners[face + 1]] == point ? face + 1 : face + 2;

    /// <summary>Returns the normal of a face after one of its points has moved. Its length is twice the area of the face.</summary>
    /// <param name="moved">The moved point, by its index in <see cref="points"/>; -1 for none.</param>
    /// <param name="place">The new position of that point.</param>
    private Vector3 Normal(int face, int moved, Vector3 place)
    {
        var (a, b, c) = (At(face), At(face + 1), At(face + 2));
        return Vector3.Cross(b - a, c - a);

        Vector3 At(int corner) => pointOf[corners[corner]] == moved ? place : PointAt(corner).Place;
    }
}
