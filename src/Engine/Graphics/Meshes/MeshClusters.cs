namespace Engine.Graphics;

/// <summary>
/// Divides large meshes into clusters for occlusion culling. A single bounding box would be mostly empty, and so rarely hidden
/// completely.
/// </summary>
internal static class MeshClusters
{
    /// <summary>The minimum number of indices. Drawing a smaller mesh is cheaper than testing its clusters.</summary>
    private const int MinCorners = 900;

    /// <summary>The number of clusters along x and along z.</summary>
    private const int Side = 4;

    /// <summary>
    /// Returns the clusters' bounding boxes. Empty for small meshes, and if the mesh has larger bounds than its vertices: then a
    /// shader moves these.
    /// </summary>
    public static Bounds[] Cut(Mesh mesh)
    {
        var points = mesh.Vertices;
        var corners = mesh.Indices;
        var (whole, drawn) = (mesh.Bounds, Bounds.Of(points));
        if (corners.Length < MinCorners || mesh.SubMeshes is not [{ BaseVertex: 0, Topology: MeshTopology.Triangles }] || (whole.Size - drawn.Size).Length() > 0.01f * whole.Size.Length()) return [];
        var pieces = new Bounds[Side * Side];
        Array.Fill(pieces, Bounds.Empty);
        for (int i = 0; i + 2 < corners.Length; i += 3)
        {
            var triangle = Bounds.Of([points[corners[i]], points[corners[i + 1]], points[corners[i + 2]]]);
            var place = (triangle.Center - drawn.Min) / Vector3.Max(drawn.Size, new Vector3(1e-6f)) * Side;
            ref var piece = ref pieces[(Math.Min((int)place.X, Side - 1) * Side) + Math.Min((int)place.Z, Side - 1)];
            piece = piece.Include(triangle);
        }

        return Array.FindAll(pieces, static piece => !piece.IsEmpty);
    }
}
