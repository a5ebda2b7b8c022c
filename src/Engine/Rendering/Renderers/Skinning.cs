using System.Diagnostics;
using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Bends meshes by their bones and blend shapes (skinning and morph targets): once for all passes that draw them, spread over all cores.</summary>
/// <remarks>Shaders see ordinary vertices, so that every shader can draw every mesh.</remarks>
internal sealed unsafe class Skinning : IParallelWork
{
    private static readonly Skinning shared = new();
    private static readonly Matrix4x4 unmoved = Matrix4x4.Identity;

    /// <summary>Each thread's own room for vertices that blend shapes have moved.</summary>
    [ThreadStatic] private static Vector3[]? shapedPlaces, shapedNormals;

    private readonly List<Part> parts = [];

    /// <summary>Some vertices of one renderer, and where the lists begin that they go to.</summary>
    private readonly record struct Part(SkinnedMeshRenderer Renderer, Mesh Mesh, Matrix4x4[] Bones, int Start, int End, nint Positions, nint Normals, nint Tangents);

    /// <summary>Works out the poses of those that don't have one for this picture yet, as far as the form needs it in which they are shown.</summary>
    public static void Pose(List<(SkinnedMeshRenderer Renderer, MeshDetail Detail)> figures)
    {
        foreach (var (renderer, detail) in figures)
        {
            var mesh = renderer.Mesh!;
            int needed = mesh.CountVertices(detail);
            var pose = renderer.Pose!;
            pose.Open(mesh);
            if (pose.Count >= needed) continue;
            shared.parts.Add(new Part(renderer, mesh, pose.Bones, pose.Count, needed, pose.Positions, pose.Normals, pose.Tangents));
            pose.Count = needed;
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

    /// <remarks>What is written lies in the device's memory, which is slow to read.</remarks>
    private static void Bend(in Part part)
    {
        var (mesh, start, length) = (part.Mesh, part.Start, part.End - part.Start);
        Debug.Assert(mesh.BoneWeights.IsEmpty || mesh.BoneWeights.Length == mesh.VertexCount, "Every vertex has its bones.");
        var positions = new Span<Vector3>((Vector3*)part.Positions + start, length);
        var normals = new Span<Vector3>((Vector3*)part.Normals + start, part.Normals == 0 ? 0 : length);
        var tangents = new Span<Vector4>((Vector4*)part.Tangents + start, part.Tangents == 0 ? 0 : length);
        var places = Shape(part, mesh.Vertices.Slice(start, length), ref shapedPlaces, static shape => shape.Offsets);
        var facing = normals.IsEmpty ? default : Shape(part, mesh.Normals.Slice(start, length), ref shapedNormals, static shape => shape.Normals);
        var along = tangents.IsEmpty ? default : mesh.Tangents.Slice(start, length);
        if (mesh.BoneWeights.IsEmpty)
        {
            places.CopyTo(positions);
            facing.CopyTo(normals);
            along.CopyTo(tangents);
            return;
        }

        PlaceBones(part.Renderer, mesh, part.Bones);
        var weights = mesh.BoneWeights.Slice(start, length);
        for (int i = 0; i < weights.Length; i++)
        {
            var matrix = Blend(part.Bones, weights[i]);
            positions[i] = Vector3.Transform(places[i], matrix);
            if (!normals.IsEmpty) normals[i] = Vector3.TransformNormal(facing[i], matrix);
            if (!tangents.IsEmpty) tangents[i] = new Vector4(Vector3.TransformNormal(along[i].AsVector3(), matrix), along[i].W);
        }
    }

    /// <summary>A list of the mesh with what its blend shapes add to it now.</summary>
    private static ReadOnlySpan<Vector3> Shape(in Part part, ReadOnlySpan<Vector3> rest, ref Vector3[]? room, Func<BlendShape, Vector3[]> offsetsOf)
    {
        var shaped = rest;
        for (int number = 0; number < part.Mesh.BlendShapes.Count; number++)
        {
            float weight = part.Renderer.GetBlendShapeWeight(number) / 100;
            var offsets = offsetsOf(part.Mesh.BlendShapes[number]);
            if (weight == 0 || offsets.Length == 0) continue;
            if (room is null || room.Length < rest.Length) room = new Vector3[part.Mesh.VertexCount];
            for (int i = 0; i < rest.Length; i++) room[i] = shaped[i] + (offsets[part.Start + i] * weight);
            shaped = room.AsSpan(0, rest.Length);
        }

        return shaped;
    }

    /// <summary>The mean of the bones that move a vertex.</summary>
    private static Matrix4x4 Blend(Matrix4x4[] bones, in BoneWeight weight)
    {
        var matrix = BoneAt(bones, weight.Bone0) * weight.Weights.X;
        if (weight.Weights.Y != 0) matrix += BoneAt(bones, weight.Bone1) * weight.Weights.Y;
        if (weight.Weights.Z != 0) matrix += BoneAt(bones, weight.Bone2) * weight.Weights.Z;
        if (weight.Weights.W != 0) matrix += BoneAt(bones, weight.Bone3) * weight.Weights.W;
        return matrix;
    }

    private static ref readonly Matrix4x4 BoneAt(Matrix4x4[] bones, int number) => ref number < bones.Length ? ref bones[number] : ref unmoved;
}
