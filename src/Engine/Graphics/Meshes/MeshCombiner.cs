/*
 * Bakes each source's matrix into its vertices and writes all of them into one set of arrays,
 * which then replaces the content of the target. The first loop sizes the arrays; the second fills
 * them, with firstVertex and firstIndex marking where the next source goes. The target gets either
 * one submesh for everything or one per source, in the order of the sources.
 */
namespace Engine.Graphics;

/// <summary>Merges meshes into one, which needs fewer draw calls (static batching).</summary>
internal static class MeshCombiner
{
    public static void Combine(Mesh target, ReadOnlySpan<(Mesh Mesh, Matrix4x4 Matrix)> sources, bool asOnePart)
    {
        int vertices = 0, indexCount = 0;
        foreach (var (mesh, _) in sources)
        {
            vertices += mesh.VertexCount;
            // Can exceed what is copied, since empty submeshes and indices outside any submesh are
            // skipped; firstIndex counts the indices really written.
            indexCount += mesh.Indices.Length;
        }

        var positions = new Vector3[vertices];
        var normals = new Vector3[vertices];
        var tangents = new Vector4[vertices];
        var colors = new Color32[vertices];
        var uvs = new Vector2[Mesh.UvChannels][];
        for (int channel = 0; channel < uvs.Length; channel++) uvs[channel] = new Vector2[vertices];
        var indices = new int[indexCount];
        var parts = new List<SubMesh>();

        int firstVertex = 0, firstIndex = 0;
        MeshTopology? topology = null;
        foreach (var (mesh, matrix) in sources)
        {
            int count = mesh.VertexCount;
            // Negative if an odd number of axes is flipped: a scale of (-1, 1, 1) gives -1, but
            // (-1, -1, 1) gives 1.
            bool isMirrored = matrix.GetDeterminant() < 0;
            for (int i = 0; i < count; i++) positions[firstVertex + i] = Vector3.Transform(mesh.Vertices[i], matrix);
            TransformDirections(mesh, matrix, normals.AsSpan(firstVertex), tangents.AsSpan(firstVertex));
            // White stays where a mesh has no colors; other missing attributes stay zero.
            colors.AsSpan(firstVertex, count).Fill(new Color32(255, 255, 255));
            mesh.Colors.CopyTo(colors.AsSpan(firstVertex));
            for (int channel = 0; channel < uvs.Length; channel++) mesh.GetUvs(channel).CopyTo(uvs[channel].AsSpan(firstVertex));

            int partStart = firstIndex;
            // Topologies must match only within one resulting submesh, so each source starts
            // afresh unless all become one.
            if (!asOnePart) topology = null;
            foreach (var part in mesh.SubMeshes)
            {
                if (part.Count == 0) continue;
                // Strips can't even follow each other, as a line would join them.
                if (topology is { } other && (part.Topology != other || other == MeshTopology.LineStrip)) throw new ArgumentException($"{mesh}: a submesh with the topology {part.Topology} can't be merged with one of {other}.");
                topology = part.Topology;
                var from = mesh.Indices.Slice(part.Start, part.Count);
                // Index 2 with a BaseVertex of 10 and a firstVertex of 100 becomes 112, so the new
                // submeshes need no BaseVertex.
                for (int i = 0; i < from.Length; i++) indices[firstIndex + i] = from[i] + part.BaseVertex + firstVertex;
                // Mirroring reverses the winding; swapping two corners restores it.
                if (isMirrored && topology == MeshTopology.Triangles)
                    for (int i = 0; i + 2 < from.Length; i += 3)
                        (indices[firstIndex + i], indices[firstIndex + i + 1]) = (indices[firstIndex + i + 1], indices[firstIndex + i]);
                firstIndex += from.Length;
            }

            parts.Add(new SubMesh(partStart, firstIndex - partStart, 0, topology ?? MeshTopology.Triangles));
            firstVertex += count;
        }

        // Changed only now, so that the exception above leaves the target intact.
        target.Clear();
        target.Vertices = positions;
        target.Normals = normals;
        target.Tangents = tangents;
        target.Colors = colors;
        for (int channel = 0; channel < uvs.Length; channel++) target.SetUvs(channel, uvs[channel]);
        if (asOnePart) target.SetIndices(indices.AsSpan(0, firstIndex), topology ?? MeshTopology.Triangles);
        else target.SetIndices(indices.AsSpan(0, firstIndex), System.Runtime.InteropServices.CollectionsMarshal.AsSpan(parts));
    }

    private static void TransformDirections(Mesh mesh, in Matrix4x4 matrix, Span<Vector3> normals, Span<Vector4> tangents)
    {
        // The inverse transpose keeps normals perpendicular under uneven scale, while tangents
        // follow the surface and take the matrix itself.
        Matrix4x4.Invert(matrix, out var inverse);
        var turned = Matrix4x4.Transpose(inverse);
        for (int i = 0; i < mesh.Normals.Length; i++)
            normals[i] = Mathx.NormalizeOrZero(Vector3.TransformNormal(mesh.Normals[i], turned));
        for (int i = 0; i < mesh.Tangents.Length; i++)
        {
            var tangent = mesh.Tangents[i];
            tangents[i] = new Vector4(Mathx.NormalizeOrZero(Vector3.TransformNormal(tangent.AsVector3(), matrix)), tangent.W);
        }
    }
}
