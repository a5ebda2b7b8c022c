using System.Diagnostics;
using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Deforms meshes by bones and blend shapes (skinning and morph targets) on the CPU: once for all passes, on all cores.</summary>
/// <remarks>Shaders get ordinary vertices, so that every shader can draw every mesh.</remarks>
internal sealed unsafe class Skinning : IParallelWork
{
    private static readonly Skinning shared = new();

    /// <summary>Buffers of each thread for vertices after blend shapes.</summary>
    [ThreadStatic] private static Vector3[]? shapedPlaces, shapedNormals;

    private readonly List<Part> parts = [];

    /// <summary>The vertices of one renderer to be skinned, and the target addresses.</summary>
    private readonly record struct Part(SkinnedMeshRenderer Renderer, Mesh Mesh, Matrix4x4[] Bones, int Count, nint Positions, nint Normals, nint Tangents);

    /// <summary>Computes the poses of skinned meshes for this frame, unless already done, with the vertices that the level of detail needs.</summary>
    public static void Pose(ReadOnlySpan<(SkinnedMeshRenderer Renderer, MeshDetail Detail)> figures)
    {
        foreach (var (renderer, detail) in figures)
        {
            var (mesh, pose) = (renderer.Mesh!, renderer.Pose!);
            if (pose.Begin(mesh, mesh.CountVertices(detail))) shared.parts.Add(new Part(renderer, mesh, pose.Bones, pose.Count, pose.Positions, pose.Normals, pose.Tangents));
        }

        Workers.Run(shared, shared.parts.Count, 1);
        shared.parts.Clear();
    }

    /// <summary>Writes the mesh of a renderer in its current pose into another mesh.</summary>
    public static void Bake(SkinnedMeshRenderer renderer, Mesh into)
    {
        into.Clear();
        if (renderer.Mesh.OrNull() is not { } mesh) return;
        var positions = new Vector3[mesh.VertexCount];
        var normals = new Vector3[mesh.Normals.Length];
        var tangents = new Vector4[mesh.Tangents.Length];
        var bones = new Matrix4x4[mesh.BoneCount];
        fixed (Vector3* position = positions, normal = normals)
        fixed (Vector4* tangent = tangents)
            Deform(new Part(renderer, mesh, bones, mesh.VertexCount, (nint)position, (nint)normal, (nint)tangent));

        into.Vertices = positions;
        into.Normals = normals;
        into.Tangents = tangents;
        into.Colors = mesh.Colors;
        for (int channel = 0; channel < Mesh.UvChannels; channel++) into.SetUvs(channel, mesh.GetUvs(channel));
        into.SetIndices(mesh.Indices, [.. mesh.SubMeshes]);
    }

    /// <summary>Returns the world position of a vertex in the current pose, without blend shapes.</summary>
    public static Vector3 PositionOf(SkinnedMeshRenderer renderer, int vertex)
    {
        var mesh = renderer.Mesh!;
        var place = mesh.Vertices[vertex];
        if (mesh.BoneWeights.IsEmpty) return renderer.Transform.TransformPoint(place);
        var weight = mesh.BoneWeights[vertex];
        return Carry(weight.Bone0, weight.Weights.X) + Carry(weight.Bone1, weight.Weights.Y) + Carry(weight.Bone2, weight.Weights.Z) + Carry(weight.Bone3, weight.Weights.W);

        Vector3 Carry(int number, float influence)
        {
            if (influence == 0) return Vector3.Zero;
            var bones = renderer.BoneSlots;
            bool isThere = number < bones.Length && bones[number] && number < mesh.BindPoses.Length;
            return influence * (isThere ? Vector3.Transform(Vector3.Transform(place, mesh.BindPoses[number]), bones[number]!.WorldMatrix) : renderer.Transform.TransformPoint(place));
        }
    }

    public void Run(int start, int end)
    {
        for (int i = start; i < end; i++) Deform(parts[i]);
    }

    private static void ComputeBoneMatrices(SkinnedMeshRenderer renderer, Mesh mesh, Matrix4x4[] into)
    {
        var bones = renderer.BoneSlots;
        int known = Math.Min(bones.Length, mesh.BindPoses.Length);
        // A scale of zero can't be inverted: the mesh is flat then, and its exact position isn't visible.
        if (!Matrix4x4.Invert(renderer.Transform.WorldMatrix, out var back)) back = Matrix4x4.Identity;
        for (int i = 0; i < into.Length; i++)
            into[i] = i < known && bones[i] ? mesh.BindPoses[i] * bones[i]!.WorldMatrix * back : Matrix4x4.Identity;
    }

    /// <summary>Computes the deformed vertices of one renderer.</summary>
    /// <remarks>Only writes to the target, since mapped GPU memory is slow to read.</remarks>
    private static void Deform(in Part part)
    {
        var (mesh, count) = (part.Mesh, part.Count);
        Debug.Assert(mesh.BoneWeights.IsEmpty || mesh.BoneWeights.Length == mesh.VertexCount, "There are bone weights for every vertex.");
        var positions = new Span<Vector3>((void*)part.Positions, count);
        var normals = new Span<Vector3>((void*)part.Normals, part.Normals == 0 ? 0 : count);
        var tangents = new Span<Vector4>((void*)part.Tangents, part.Tangents == 0 ? 0 : count);
        var places = Shape(part, mesh.Vertices[..count], ref shapedPlaces, static shape => shape.Offsets);
        var facing = normals.IsEmpty ? default : Shape(part, mesh.Normals[..count], ref shapedNormals, static shape => shape.Normals);
        var along = tangents.IsEmpty ? default : mesh.Tangents[..count];
        if (mesh.BoneWeights.IsEmpty)
        {
            places.CopyTo(positions);
            facing.CopyTo(normals);
            along.CopyTo(tangents);
            return;
        }

        ComputeBoneMatrices(part.Renderer, mesh, part.Bones);
        ApplyBones(part.Bones, mesh.BoneWeights[..count], places, facing, along, positions, normals, tangents);
    }

    /// <summary>Transforms each vertex by the weighted mean of its bones' matrices.</summary>
    /// <param name="places">The original positions.</param>
    /// <param name="facing">The original normals.</param>
    /// <param name="along">The original tangents.</param>
    private static void ApplyBones(ReadOnlySpan<Matrix4x4> bones, ReadOnlySpan<BoneWeight> weights, ReadOnlySpan<Vector3> places, ReadOnlySpan<Vector3> facing,
        ReadOnlySpan<Vector4> along, Span<Vector3> positions, Span<Vector3> normals, Span<Vector4> tangents)
    {
        for (int i = 0; i < weights.Length; i++)
        {
            var influence = weights[i].Weights;
            ref readonly var a = ref bones[weights[i].Bone0];
            ref readonly var b = ref bones[weights[i].Bone1];
            ref readonly var c = ref bones[weights[i].Bone2];
            ref readonly var d = ref bones[weights[i].Bone3];
            var x = (a.X * influence.X) + (b.X * influence.Y) + (c.X * influence.Z) + (d.X * influence.W);
            var y = (a.Y * influence.X) + (b.Y * influence.Y) + (c.Y * influence.Z) + (d.Y * influence.W);
            var z = (a.Z * influence.X) + (b.Z * influence.Y) + (c.Z * influence.Z) + (d.Z * influence.W);
            var w = (a.W * influence.X) + (b.W * influence.Y) + (c.W * influence.Z) + (d.W * influence.W);

            positions[i] = ((x * places[i].X) + (y * places[i].Y) + (z * places[i].Z) + w).AsVector3();
            if (!normals.IsEmpty) normals[i] = ((x * facing[i].X) + (y * facing[i].Y) + (z * facing[i].Z)).AsVector3();
            if (!tangents.IsEmpty) tangents[i] = new Vector4(((x * along[i].X) + (y * along[i].Y) + (z * along[i].Z)).AsVector3(), along[i].W);
        }
    }

    /// <summary>Returns a vertex attribute of the mesh with the current blend shapes applied.</summary>
    /// <param name="rest">The attribute without blend shapes.</param>
    /// <param name="room">A buffer for the result, allocated when needed.</param>
    private static ReadOnlySpan<Vector3> Shape(in Part part, ReadOnlySpan<Vector3> rest, ref Vector3[]? room, Func<BlendShape, Vector3[]> offsetsOf)
    {
        var shaped = rest;
        for (int number = 0; number < part.Mesh.BlendShapes.Count; number++)
        {
            float weight = part.Renderer.GetBlendShapeWeight(number) / 100;
            var offsets = offsetsOf(part.Mesh.BlendShapes[number]);
            if (weight == 0 || offsets.Length == 0) continue;
            if (room is null || room.Length < rest.Length) room = new Vector3[part.Mesh.VertexCount];
            for (int i = 0; i < rest.Length; i++) room[i] = shaped[i] + (offsets[i] * weight);
            shaped = room.AsSpan(0, rest.Length);
        }

        return shaped;
    }
}
