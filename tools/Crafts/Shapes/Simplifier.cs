using Engine.Graphics;

namespace Crafts.Shapes;

/// <summary>Mesh simplification: reduces the number of triangles for a lower level of detail (LOD). Uses only existing vertices.</summary>
/// <remarks>
/// Repeatedly collapses the edge with the smallest error, by moving one of its points onto the other. The error is the change of shape and
/// colours on the visible part of the surface, and of normals. It ends early rather than make a change that shows.
/// </remarks>
public sealed class Simplifier
{
    /// <summary>
    /// The largest area whose colour one collapse may change completely, as a fraction of the mesh's squared radius: about 2 pixels at the
    /// distance from which <see cref="MeshDetail.Tiny"/> is used.
    /// </summary>
    private const float MaxFlaw = 2e-4f;

    /// <summary>The radius of a mesh at the distance from which <see cref="MeshDetail.Far"/> is used, relative to that for tiny ones.</summary>
    private const float FarScale = 0.48f;

    /// <summary>The weight of surfaces that are hidden in the rest pose: an animation may uncover them.</summary>
    private const float HiddenWeight = 0.12f;

    /// <summary>The weight of a changed normal, relative to a changed colour.</summary>
    private const float NormalWeight = 0.004f;

    /// <summary>The minimum number of triangles for <see cref="AddTinyLod"/>: a smaller mesh would gain nothing by a level of detail.</summary>
    private const int MinTriangles = 80;

    /// <summary>The default of the parameter "colorDistance".</summary>
    private const float ColorDistance = 0.15f;

    private readonly Mesh mesh;
    private readonly float colorWeight;
    private readonly int[] corners;
    private readonly int[] pointOf;
    private readonly List<Point> points = [];
    private readonly PriorityQueue<(int From, int To, int Version), float> moves = new();
    private readonly SurfaceSamples surface;

    // The triangles at the point of the last examined collapse, and those that would replace them.
    private readonly List<SurfaceSamples.Triangle> replaced = [], replacements = [];
    private int left;

    private Simplifier(Mesh mesh, float colorDistance)
    {
        (this.mesh, colorWeight) = (mesh, colorDistance * colorDistance);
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

        for (int corner = 0; corner < corners.Length; corner++) PointAt(corner).Faces.Add(corner - (corner % 3));
        var triangles = new SurfaceSamples.Triangle[left];
        for (int i = 0; i < left; i++) triangles[i] = TriangleOf(i * 3, -1, null);
        surface = new SurfaceSamples(triangles, FindVisibility(triangles), colorDistance);
    }

    private sealed class Point
    {
        public Vector3 Place;
        public readonly List<int> Vertices = [];

        /// <summary>The adjacent triangles, by the index of their first corner.</summary>
        public readonly List<int> Faces = [];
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
    /// <param name="radius">That of the object's bounds, if these are larger than the mesh: half their diagonal, in metres.</param>
    /// <param name="colorDistance">
    /// A complete change of colour counts as much as moving the surface by this distance, in metres. A smaller one keeps finer shapes, such as
    /// locks of hair.
    /// </param>
    public static void AddLods(Mesh mesh, int triangles, int tiny = 0, float radius = 0, float colorDistance = ColorDistance)
    {
        radius = MathF.Max(radius, mesh.Bounds.Extents.Length());
        int[] all = mesh.Indices.ToArray(), far = Simplify(mesh, triangles, radius * FarScale, colorDistance), least = tiny > 0 ? Simplify(mesh, tiny, radius, colorDistance) : [];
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

    /// <summary>Returns the vertex indices of a simplified mesh. It has more triangles than requested if fewer would change its look.</summary>
    /// <param name="radius">The radius of the object, in metres: the larger, the smaller it is on the screen when the result is used.</param>
    public static int[] Simplify(Mesh mesh, int triangles, float radius, float colorDistance = ColorDistance)
    {
        if (triangles >= mesh.Indices.Length / 3) return mesh.Indices.ToArray();
        var work = new Simplifier(mesh, colorDistance);
        for (int i = 0; i < work.points.Count; i++) work.Propose(i);
        float maxLoss = MaxFlaw * radius * radius * work.colorWeight;
        while (work.left > triangles && work.moves.TryDequeue(out var move, out float loss) && loss <= maxLoss)
        {
            if (work.points[move.From].Version + work.points[move.To].Version != move.Version) continue;
            // Other collapses may have changed the triangles around.
            float current = work.LossOf(move.From, move.To);
            if (current <= loss) work.Move(move.From, move.To);
            else if (current < float.MaxValue) work.moves.Enqueue(move, current);
        }

        return [.. work.corners.Where(static corner => corner >= 0)];
    }

    /// <summary>Returns for each triangle the fraction of directions from which it is visible, but at least <see cref="HiddenWeight"/>.</summary>
    private static float[] FindVisibility(SurfaceSamples.Triangle[] triangles)
    {
        const float Reach = 100;
        var (a, b, c) = (Vector3.UnitX, Vector3.UnitY, Vector3.UnitZ);
        Vector3[] corners = [.. triangles.SelectMany(triangle => new[] { triangle.PositionAt(a), triangle.PositionAt(b), triangle.PositionAt(c) })];
        Vector3[] centres = [.. triangles.Select(static triangle => triangle.PositionAt(new Vector3(1 / 3f)))], normals = [.. triangles.Select(static triangle => triangle.Normal)];
        float[] visible = AmbientOcclusionBaker.Bake(new TriangleTree(corners), centres, normals, Reach, rays: 48, onGround: false);
        return Array.ConvertAll(visible, static share => MathF.Max(share, HiddenWeight));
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

    /// <summary>Returns the error of moving a point onto another; <see cref="float.MaxValue"/> if a triangle would flip over.</summary>
    private float LossOf(int from, int to)
    {
        var (old, target) = (points[from], points[to]);
        float loss = 0;
        foreach (int face in old.Faces)
        {
            if (Has(face, to)) continue;
            var (before, after) = (Normal(face, -1, default), Normal(face, from, target.Place));
            if (Vector3.Dot(before, after) <= 0.2f * before.Length() * after.Length()) return float.MaxValue;
            loss += after.Length() * NormalWeight * colorWeight * Nearest(CornerAt(face, from), target).Difference;
        }

        FindReplacements(from, to);
        return loss + surface.GrowthOf(replaced, replacements) + (1e-7f * Vector3.DistanceSquared(old.Place, target.Place));
    }

    private void FindReplacements(int from, int to)
    {
        replaced.Clear();
        replacements.Clear();
        foreach (int face in points[from].Faces)
        {
            replaced.Add(TriangleOf(face, -1, null));
            if (!Has(face, to)) replacements.Add(TriangleOf(face, from, points[to]));
        }
    }

    /// <summary>Returns a triangle after one of its points has moved onto another.</summary>
    /// <param name="moved">The moved point, by its index in <see cref="points"/>; -1 for none.</param>
    private SurfaceSamples.Triangle TriangleOf(int face, int moved, Point? target)
    {
        var (a, b, c) = (VertexAt(face), VertexAt(face + 1), VertexAt(face + 2));
        return new SurfaceSamples.Triangle(face / 3, mesh.Vertices[a], mesh.Vertices[b], mesh.Vertices[c], (Color)mesh.Colors[a], (Color)mesh.Colors[b], (Color)mesh.Colors[c]);

        int VertexAt(int corner) => target is not null && pointOf[corners[corner]] == moved ? Nearest(corner, target).Vertex : corners[corner];
    }

    private void Move(int from, int to)
    {
        var (old, target) = (points[from], points[to]);
        FindReplacements(from, to);
        surface.Replace(replaced, replacements);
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
