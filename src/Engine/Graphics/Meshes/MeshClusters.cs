namespace Engine.Graphics;

/// <summary>Computes the bounding boxes of parts (clusters) of a large mesh for occlusion culling: a single box often sticks out.</summary>
internal static class MeshClusters
{
    /// <summary>
    /// The minimum number of indices of a mesh that is divided into clusters. Drawing a smaller one is cheaper than testing clusters.
    /// </summary>
    private const int MinIndices = 900;

    /// <summary>The number of clusters along x and along z.</summary>
    private const int ClustersPerSide = 4;

    /// <summary>
    /// Returns the bounding boxes of the clusters. Empty for a mesh that is small, isn't a single submesh of triangles, or has larger
    /// <see cref="Mesh.Bounds"/> than its vertices.
    /// </summary>
    public static Bounds[] Compute(Mesh mesh)
    {
        var vertices = mesh.Vertices;
        var indices = mesh.Indices;
        var (whole, drawn) = (mesh.Bounds, Bounds.Of(vertices));
        // Bounds that are larger than the mesh were enlarged for vertices that a shader moves.
        if (indices.Length < MinIndices || mesh.SubMeshes is not [{ BaseVertex: 0, Topology: MeshTopology.Triangles }] || (whole.Size - drawn.Size).Length() > 0.01f * whole.Size.Length()) return [];
        var clusters = new Bounds[ClustersPerSide * ClustersPerSide];
        Array.Fill(clusters, Bounds.Empty);
        for (int i = 0; i + 2 < indices.Length; i += 3)
        {
            var triangle = Bounds.Of([vertices[indices[i]], vertices[indices[i + 1]], vertices[indices[i + 2]]]);
            var cell = (triangle.Center - drawn.Min) / Vector3.Max(drawn.Size, new Vector3(1e-6f)) * ClustersPerSide;
            ref var cluster = ref clusters[(Math.Min((int)cell.X, ClustersPerSide - 1) * ClustersPerSide) + Math.Min((int)cell.Z, ClustersPerSide - 1)];
            cluster = cluster.Include(triangle);
        }

        return Array.FindAll(clusters, static cluster => !cluster.IsEmpty);
    }
}
