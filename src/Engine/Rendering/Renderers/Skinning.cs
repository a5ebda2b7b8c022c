using System.Diagnostics;
using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Bends meshes by their bones and blend shapes (skinning and morph targets): once for all passes that draw them, spread over all cores.</summary>
/// <remarks>Shaders see ordinary vertices, so that every shader can draw every mesh.</remarks>
internal sealed unsafe class Skinning : IParallelWork
{
    private const int VerticesPerRange = 1024;

    private static readonly Skinning shared = new();

    private readonly List<Part> parts = [];

    /// <summary>Some vertices of one renderer, and where they go.</summary>
    private readonly record struct Part(SkinnedMeshRenderer Renderer, Mesh Mesh, Matrix4x4[] Bones, int Start, int End, nint Positions, nint Normals, nint Tangents);

    /// <summary>Works out the poses of those that don't have one for this picture yet.</summary>
    public static void Pose(List<SkinnedMeshRenderer> renderers)
    {
        foreach (var renderer in renderers)
        {
            var pose = renderer.Pose!;
            if (pose.Refresh == RenderWorld.RefreshCount) continue;
            pose.Refresh = RenderWorld.RefreshCount;
            var mesh = renderer.Mesh!;
            pose.Open(mesh);
            pose.MakeRoom(mesh.BindPoses.Length);
            PlaceBones(renderer, mesh, pose.Bones);
            for (int start = 0; start < mesh.VertexCount; start += VerticesPerRange)
            {
                int end = Math.Min(start + VerticesPerRange, mesh.VertexCount);
                shared.parts.Add(new Part(renderer, mesh, pose.Bones, start, end, pose.Positions, pose.Normals, pose.Tangents));
            }
        }

        Workers.Run(shared, shared.parts.Count, 1);
        shared.parts.Clear();
    }

    /// <summary>Writes the mesh of a renderer in its present pose into another one.</summary>
    public static void Bake(SkinnedMeshRenderer renderer, Mesh into)
    {
        into.Clear();
        if (renderer.Mesh.OrNull() is not { } mesh) return;
        var positions = new Vector3[mesh.VertexCount];
        var normals = new Vector3[mesh.Normals.Length];
        var tangents = new Vector4[mesh.Tangents.Length];
        var bones = new Matrix4x4[mesh.BindPoses.Length];
        PlaceBones(renderer, mesh, bones);
        fixed (Vector3* position = positions, normal = normals)
        fixed (Vector4* tangent = tangents)
            Bend(new Part(renderer, mesh, bones, 0, mesh.VertexCount, (nint)position, (nint)normal, (nint)tangent));

        into.Vertices = positions;
        into.Normals = normals;
        into.Tangents = tangents;
        into.Colors = mesh.Colors;
        for (int channel = 0; channel < Mesh.UvChannels; channel++) into.SetUvs(channel, mesh.GetUvs(channel));
        into.SetIndices(mesh.Indices, [.. mesh.SubMeshes]);
    }

    /// <summary>Where a vertex of a figure is in the world, in the present pose.</summary>
    public static Vector3 PlaceOf(SkinnedMeshRenderer renderer, int vertex)
    {
        var mesh = renderer.Mesh!;
        var place = mesh.Vertices[vertex];
        if (mesh.BoneWeights.IsEmpty) return renderer.Transform.TransformPoint(place);
        var weight = mesh.BoneWeights[vertex];
        return Carry(weight.Bone0, weight.Weights.X) + Carry(weight.Bone1, weight.Weights.Y) + Carry(weight.Bone2, weight.Weights.Z) + Carry(weight.Bone3, weight.Weights.W);

        Vector3 Carry(int number, float share)
        {
            if (share == 0) return Vector3.Zero;
            var bones = renderer.BoneSlots;
            bool isThere = number < bones.Length && bones[number] && number < mesh.BindPoses.Length;
            return share * (isThere ? Vector3.Transform(Vector3.Transform(place, mesh.BindPoses[number]), bones[number]!.WorldMatrix) : renderer.Transform.TransformPoint(place));
        }
    }

    public void Run(int start, int end)
    {
        for (int i = start; i < end; i++) Bend(parts[i]);
    }

    private static void PlaceBones(SkinnedMeshRenderer renderer, Mesh mesh, Matrix4x4[] into)
    {
        var bones = renderer.BoneSlots;
        // A zero scale has no way back: the mesh is flat then, and where exactly it lies does not show.
        if (!Matrix4x4.Invert(renderer.Transform.WorldMatrix, out var back)) back = Matrix4x4.Identity;
        for (int i = 0; i < into.Length; i++)
            into[i] = i < bones.Length && bones[i] ? mesh.BindPoses[i] * bones[i]!.WorldMatrix * back : Matrix4x4.Identity;
    }

    private static void Bend(in Part part)
    {
        var mesh = part.Mesh;
        var positions = new Span<Vector3>((void*)part.Positions, mesh.VertexCount);
        var normals = new Span<Vector3>((void*)part.Normals, part.Normals == 0 ? 0 : mesh.VertexCount);
        var tangents = new Span<Vector4>((void*)part.Tangents, part.Tangents == 0 ? 0 : mesh.VertexCount);
        int length = part.End - part.Start;
        Debug.Assert(mesh.BoneWeights.IsEmpty || mesh.BoneWeights.Length == mesh.VertexCount, "Every vertex has its bones.");
        mesh.Vertices.Slice(part.Start, length).CopyTo(positions[part.Start..]);
        if (!normals.IsEmpty) mesh.Normals.Slice(part.Start, length).CopyTo(normals[part.Start..]);
        if (!tangents.IsEmpty) mesh.Tangents.Slice(part.Start, length).CopyTo(tangents[part.Start..]);

        for (int shape = 0; shape < mesh.BlendShapes.Count; shape++)
        {
            float weight = part.Renderer.GetBlendShapeWeight(shape) / 100;
            if (weight != 0) AddShape(mesh.BlendShapes[shape], weight, part.Start, part.End, positions, normals);
        }

        if (mesh.BoneWeights.IsEmpty) return;
        var weights = mesh.BoneWeights;
        for (int i = part.Start; i < part.End; i++)
        {
            var matrix = Blend(part.Bones, weights[i]);
            positions[i] = Vector3.Transform(positions[i], matrix);
            if (!normals.IsEmpty) normals[i] = Vector3.TransformNormal(normals[i], matrix);
            if (!tangents.IsEmpty) tangents[i] = new Vector4(Vector3.TransformNormal(tangents[i].AsVector3(), matrix), tangents[i].W);
        }
    }

    private static void AddShape(BlendShape shape, float weight, int start, int end, Span<Vector3> positions, Span<Vector3> normals)
    {
        for (int i = start; i < end; i++) positions[i] += shape.Offsets[i] * weight;
        if (shape.Normals.Length == 0 || normals.IsEmpty) return;
        for (int i = start; i < end; i++) normals[i] += shape.Normals[i] * weight;
    }

    private static Matrix4x4 Blend(Matrix4x4[] bones, in BoneWeight weight)
    {
        var (amounts, all) = (weight.Weights, bones);
        var matrix = At(weight.Bone0) * amounts.X;
        if (amounts.Y != 0) matrix += At(weight.Bone1) * amounts.Y;
        if (amounts.Z != 0) matrix += At(weight.Bone2) * amounts.Z;
        if (amounts.W != 0) matrix += At(weight.Bone3) * amounts.W;
        return matrix;

        Matrix4x4 At(int bone) => bone < all.Length ? all[bone] : Matrix4x4.Identity;
    }
}
