namespace Engine.Graphics;

/// <summary>Cuts large meshes into pieces, to see what is left of them behind others: a single box holds mostly air.</summary>
internal static class MeshPieces
{
    /// <summary>What has fewer corners is drawn sooner than looked for.</summary>
    private const int LeastCorners = 900;

    /// <summary>The pieces along each side, seen from above.</summary>
    private const int Side = 4;

    /// <summary>The boxes around them. None for small meshes, and for those whose own box says that a shader moves the vertices.</summary>
    public static Bounds[] Cut(Mesh mesh)
    {
        var points = mesh.Vertices;
        var corners = mesh.Indices;
        var (whole, drawn) = (mesh.Bounds, Bounds.Of(points));
        if (corners.Length < LeastCorners || mesh.SubMeshes is not [{ BaseVertex: 0, Topology: MeshTopology.Triangles }] || (whole.Size - drawn.Size).Length() > 0.01f * whole.Size.Length()) return [];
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
