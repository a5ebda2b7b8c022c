/*
 * Gathers the primitives of one glTF mesh into shared vertex lists and a single index list, with
 * one sub-mesh for each primitive. Read appends each primitive in turn, then builds the mesh,
 * computes what the file lacks and adds the bind poses of a skin. The vertex lists must stay
 * equally long, because an index addresses the same position in each.
 */
using Engine.Graphics;
using SharpGLTF.Schema2;
using Mesh = Engine.Graphics.Mesh;

namespace Packer.Sources;

/// <summary>Converts the meshes of glTF models: mirrors the x axis, and flips the texture coordinates vertically.</summary>
internal static class ModelMesh
{
    public static Mesh Read(SharpGLTF.Schema2.Mesh source)
    {
        var (places, normals, uvs, colors, bones) = (new List<Vector3>(), new List<Vector3>(), new List<Vector2>(), new List<Color32>(), new List<BoneWeight>());
        var (indices, parts) = (new List<int>(), new List<SubMesh>());
        foreach (var part in source.Primitives)
        {
            int first = places.Count, start = indices.Count;
            places.AddRange(part.GetVertexAccessor("POSITION").AsVector3Array().Select(Mirror));
            int count = places.Count - first;
            // Missing attributes are filled with count defaults, so that the next primitive's
            // values still start at first.
            normals.AddRange(part.GetVertexAccessor("NORMAL")?.AsVector3Array().Select(Mirror) ?? new Vector3[count]);
            uvs.AddRange(part.GetVertexAccessor("TEXCOORD_0")?.AsVector2Array().Select(static uv => new Vector2(uv.X, 1 - uv.Y)) ?? new Vector2[count]);
            colors.AddRange(part.GetVertexAccessor("COLOR_0")?.AsColorArray().Select(static color => (Color32)((Color)color).ToEncoded())
                ?? Enumerable.Repeat(new Color32(255, 255, 255), count));
            if (part.GetVertexAccessor("JOINTS_0") is { } joints)
                bones.AddRange(joints.AsVector4Array().Zip(part.GetVertexAccessor("WEIGHTS_0").AsVector4Array(), ToBones));
            // Indices count from the primitive's own first vertex, so first is added: with first =
            // 100, triangle (0, 1, 2) becomes 100, 102, 101. The last two corners swap because
            // mirroring one axis reverses the winding.
            foreach (var (a, b, c) in part.GetTriangleIndices()) indices.AddRange([first + a, first + c, first + b]);
            parts.Add(new SubMesh(start, indices.Count - start));
        }

        var mesh = new Mesh { Vertices = places.ToArray(), Normals = normals.ToArray(), Uvs = uvs.ToArray(), Colors = colors.ToArray() };
        // Weights are kept only if each primitive has joints; otherwise the list is shorter than
        // the vertices.
        if (bones.Count == places.Count) mesh.BoneWeights = bones.ToArray();
        mesh.SetIndices(indices.ToArray(), parts.ToArray());
        if (normals.TrueForAll(static normal => normal == Vector3.Zero)) mesh.RecalculateNormals();
        mesh.RecalculateTangents();
        mesh.BindPoses = ReadBindPoses(source);
        return mesh;
    }

    /// <summary>Returns the bind poses of the first skin that uses the mesh; none without a skin.</summary>
    private static Matrix4x4[] ReadBindPoses(SharpGLTF.Schema2.Mesh source)
    {
        var mirror = Matrix4x4.CreateScale(-1, 1, 1);
        var skin = source.LogicalParent.LogicalNodes.FirstOrDefault(node => node.Mesh == source && node.Skin is not null)?.Skin;
        // The mirror is its own inverse, so multiplying on both sides expresses the pose in
        // mirrored space.
        return skin is null ? [] : [.. skin.InverseBindMatrices.Select(pose => mirror * pose * mirror)];
    }

    /// <summary>
    /// Dividing by the sum makes the weights add up to 1: 0.5 and 0.25 become about 0.67 and 0.33.
    /// </summary>
    private static BoneWeight ToBones(Vector4 joints, Vector4 weights) =>
        new(weights / Vector4.Dot(weights, Vector4.One), (ushort)joints.X, (ushort)joints.Y, (ushort)joints.Z, (ushort)joints.W);

    private static Vector3 Mirror(Vector3 direction) => new(-direction.X, direction.Y, direction.Z);
}
