/*
 * Answers sweeps, rays and box searches against a fixed set of triangles in the mesh's own space.
 * The public constructors check and copy the geometry, then have the tree built, which also puts
 * the triangles into tree order; Read instead takes tree and triangles as Write stored them.
 * Queries walk the tree with BvhTraversal, whose leaves are ranges of triangles, and test only
 * those. A triangle's number is its place in that order, and it travels in Impact.Triangle until
 * GetTextureCoordinate turns it back into corners.
 */
using System.Runtime.CompilerServices;
using Engine.Assets;
using Engine.Graphics;

namespace Engine.Physics;

/// <summary>A triangle mesh for collisions, with a bounding volume hierarchy. Built once, by the packer or at run time, and shared.</summary>
/// <remarks>Rays and sweeps hit only the front of a triangle, where its vertices run clockwise.</remarks>
public sealed class CollisionMesh : EngineObject
{
    /// <summary>
    /// Stored ahead of the data, and Read rejects any other number. Raise it when the blocks or the
    /// layout of BvhNode4 change, since the nodes are stored as they are.
    /// </summary>
    private const int Version = 1;

    private Vector3[] vertices = [];
    /// <summary>
    /// The leaves in the nodes refer to ranges of this array, so the two must be replaced together
    /// and never reordered alone.
    /// </summary>
    private int[] indices = [];
    private Vector2[] textureCoordinates = [];
    /// <summary>
    /// Without nodes there is no root at index 0, so a traversal ends at once and an empty mesh is
    /// never hit.
    /// </summary>
    private BvhNode4[] nodes = [];
    private Bounds bounds;

    /// <summary>Creates an empty mesh, to be filled from stored data.</summary>
    public CollisionMesh()
    {
    }

    public CollisionMesh(ReadOnlySpan<Vector3> vertices, ReadOnlySpan<int> indices, ReadOnlySpan<Vector2> textureCoordinates = default)
    {
        if (indices.Length % 3 != 0) throw new ArgumentException("The number of indices must be a multiple of 3.", nameof(indices));
        if (textureCoordinates.Length != 0 && textureCoordinates.Length != vertices.Length)
            throw new ArgumentException("There must be a texture coordinate for every vertex, or none.", nameof(textureCoordinates));
        // The cast also catches negative indices: -1 becomes 4294967295, which is beyond any
        // length.
        foreach (int index in indices)
            if ((uint)index >= vertices.Length) throw new ArgumentException($"The index {index} is out of range: there are {vertices.Length} vertices.", nameof(indices));

        this.vertices = vertices.ToArray();
        this.textureCoordinates = textureCoordinates.ToArray();
        (nodes, this.indices) = TriangleTreeBuilder.Build(vertices, indices);
        // Reads the fields, so it must come after the vertices and indices are set.
        bounds = FindBounds();
    }

    /// <summary>Copies the triangles and the first texture coordinates of a render mesh.</summary>
    public CollisionMesh(Mesh mesh) : this(mesh.Vertices, FindTriangles(mesh), mesh.Uvs) => Name = mesh.Name;

    public ReadOnlySpan<Vector3> Vertices => vertices;

    /// <summary>Three vertex indices per triangle, in the order of the bounding volume hierarchy.</summary>
    public ReadOnlySpan<int> Indices => indices;

    public int TriangleCount => indices.Length / 3;

    public Bounds Bounds => bounds;

    public override long MemoryEstimate =>
        (vertices.LongLength * 12) + (indices.LongLength * 4) + (textureCoordinates.LongLength * 8) + (nodes.LongLength * Unsafe.SizeOf<BvhNode4>());

    /// <summary>
    /// Weights the corners' coordinates by the point's position in the triangle. With corners
    /// (0,0,0), (1,0,0), (0,1,0) and the point (0.25,0.5,0), partB is 0.25 and partC 0.5, which
    /// leaves 0.25 for the first corner. An offset along the normal cancels out, so the point may
    /// lie slightly off the plane.
    /// </summary>
    public Vector2 GetTextureCoordinate(int triangle, Vector3 point)
    {
        if (textureCoordinates.Length == 0) return Vector2.Zero;
        var (ia, ib, ic) = (indices[triangle * 3], indices[(triangle * 3) + 1], indices[(triangle * 3) + 2]);
        var b = vertices[ib] - vertices[ia];
        var c = vertices[ic] - vertices[ia];
        var p = point - vertices[ia];
        var normal = Vector3.Cross(b, c);
        float square = normal.LengthSquared();
        // A triangle without area has no such weights, and the division would fail.
        if (square == 0) return textureCoordinates[ia];
        float partB = Vector3.Dot(Vector3.Cross(p, c), normal) / square;
        float partC = Vector3.Dot(Vector3.Cross(b, p), normal) / square;
        return (textureCoordinates[ia] * (1 - partB - partC)) + (textureCoordinates[ib] * partB) + (textureCoordinates[ic] * partC);
    }

    // ---- Storing ---------------------------------------------------------------------------------------------

    public void Write(DataWriter into)
    {
        into.Write(Version);
        into.WriteBlock<Vector3>(vertices);
        into.WriteBlock<int>(indices);
        into.WriteBlock<Vector2>(textureCoordinates);
        into.WriteBlock<BvhNode4>(nodes);
    }

    public static CollisionMesh Read(DataReader from)
    {
        int version = from.Read<int>();
        if (version != Version) throw new InvalidDataException($"A collision mesh of version {version} can't be read; this is version {Version}.");
        // The initializers run from top to bottom and must keep the order in which Write stores
        // the blocks.
        var mesh = new CollisionMesh
        {
            vertices = from.ReadBlock<Vector3>(),
            indices = from.ReadBlock<int>(),
            textureCoordinates = from.ReadBlock<Vector2>(),
            nodes = from.ReadBlock<BvhNode4>(),
        };
        // The bounds aren't stored, but follow from the vertices and indices.
        mesh.bounds = mesh.FindBounds();
        return mesh;
    }

    // ---- For colliders, in the mesh's local space ------------------------------------------------------------

    /// <summary>Returns a copy that is scaled along its axes.</summary>
    internal CollisionMesh CopyScaled(Vector3 scale)
    {
        var stretched = Array.ConvertAll(vertices, vertex => vertex * scale);
        // The swap below works in place, so it needs its own array; this mesh may be shared.
        var turned = indices.AsSpan().ToArray();
        // Mirroring along one or three axes reverses the winding, which would turn the fronts
        // inward; swapping two corners restores it. A scale of (-1,-1,1) has a positive product:
        // it is a half turn and needs no swap.
        if (scale.X * scale.Y * scale.Z < 0)
            for (int i = 0; i < turned.Length; i += 3) (turned[i + 1], turned[i + 2]) = (turned[i + 2], turned[i + 1]);
        // The copy gets a new tree, so its triangle numbers needn't match those of this mesh.
        return new CollisionMesh(stretched, turned, textureCoordinates) { Name = Name };
    }

    [SkipLocalsInit]
    internal void Meet(in Sweep sweep, ref Impact nearest)
    {
        if (sweep.IsRay)
        {
            MeetByRay(sweep, ref nearest);
            return;
        }

        var hits = new SweepHits(nearest.Distance);
        int first = -1, grazed = -1;
        var walk = new BvhTraversal(nodes, sweep, stackalloc BvhTraversal.Branch[BvhTraversal.MaxPending]);
        // The limit is read again for each leaf, so every nearer hit lets the traversal skip more
        // branches.
        while (walk.Next(hits.First.Distance, out int start, out int count))
        {
            uint reached = walk.Reach(GetTriangles(start, count).Boxes, hits.First.Distance, out _);
            // Each round clears the lowest set bit. With start 8 and the bits 1010, triangles 9
            // and 11 are tested.
            for (; reached != 0; reached &= reached - 1)
            {
                int triangle = start + BitOperations.TrailingZeroCount(reached);
                // MeetFace isn't told the triangle's number, so a distance that has dropped shows
                // that this triangle set the hit.
                float before = hits.First.Distance, beforeGrazed = hits.Grazed.Distance;
                int i = triangle * 3;
                ReadOnlySpan<Vector3> corners = [vertices[indices[i]], vertices[indices[i + 1]], vertices[indices[i + 2]]];
                sweep.MeetFace(corners, ref hits);
                if (hits.First.Distance < before) first = triangle;
                if (hits.Grazed.Distance < beforeGrazed) grazed = triangle;
            }
        }

        hits.First.Triangle = first;
        hits.Grazed.Triangle = grazed;
        if (!hits.StartsInside && hits.Grazed.Distance < hits.First.Distance) hits.First = hits.Grazed;
        // On a tie the earlier impact stays, perhaps one from another collider.
        if (hits.First.Distance < nearest.Distance) nearest = hits.First;
    }

    /// <summary>Finds the first triangle that a ray hits. Simpler than a sweep, since a ray has no radius that could touch an edge.</summary>
    [SkipLocalsInit]
    private void MeetByRay(in Sweep ray, ref Impact nearest)
    {
        float within = nearest.Distance;
        int found = -1;
        var walk = new BvhTraversal(nodes, ray, stackalloc BvhTraversal.Branch[BvhTraversal.MaxPending]);
        while (walk.Next(within, out int start, out int count))
        {
            uint met = GetTriangles(start, count).Meet(ray, within, out var distances);
            for (; met != 0; met &= met - 1)
            {
                int place = BitOperations.TrailingZeroCount(met);
                float distance = distances[place];
                // The bits were computed with the limit from before this loop. If a leaf has hits
                // at 4 and 6, the second still has its bit after the first has lowered the limit
                // to 4.
                if (distance >= within) continue;
                within = distance;
                found = start + place;
            }
        }

        if (found < 0) return;
        var (_, a, b, c) = GetTriangle(found);
        // The normal is computed only once, for the winning triangle.
        nearest = new Impact(within, ray.Origin + (ray.Direction * within), Vector3.Normalize(Vector3.Cross(b - a, c - a))) { Triangle = found };
    }

    /// <summary>Appends the triangles whose bounding boxes touch a given box.</summary>
    [SkipLocalsInit]
    internal void Find(in Bounds around, List<Triangle> into)
    {
        var walk = new BvhTraversal(nodes, around, stackalloc BvhTraversal.Branch[BvhTraversal.MaxPending]);
        while (walk.Next(0, out int start, out int count))
        {
            for (int index = start; index < start + count; index++)
            {
                var triangle = GetTriangle(index);
                // A leaf's box encloses several triangles, some of which may lie outside the given
                // box.
                if (triangle.Bounds.Overlaps(around)) into.Add(triangle);
            }
        }
    }

    private Bounds FindBounds()
    {
        var all = Bounds.Empty;
        // Goes through the indices, so vertices that no triangle uses don't enlarge the box.
        foreach (int index in indices) all = all.Include(vertices[index]);
        return indices.Length == 0 ? default : all;
    }

    private static int[] FindTriangles(Mesh mesh)
    {
        var corners = new List<int>(mesh.Indices.Length);
        foreach (var part in mesh.SubMeshes)
        {
            if (part.Topology != MeshTopology.Triangles) continue;
            // A part's indices count from its base vertex: with a base of 100, corner 2 becomes
            // vertex 102.
            foreach (int corner in mesh.Indices.Slice(part.Start, part.Count)) corners.Add(corner + part.BaseVertex);
        }

        return [.. corners];
    }

    /// <summary>
    /// Converts a range of triangles to indices: first 8 and count 3 give 9 indices from 24 on.
    /// </summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private TriangleFour GetTriangles(int first, int count) => new(vertices, indices.AsSpan(first * 3, count * 3));

    private Triangle GetTriangle(int index)
    {
        int i = index * 3;
        return new Triangle(index, vertices[indices[i]], vertices[indices[i + 1]], vertices[indices[i + 2]]);
    }
}
