namespace Engine.Graphics;

/// <summary>A mesh of triangles, lines or points, with its vertex attributes.</summary>
/// <remarks>
/// Set the positions first: a change of their number removes all other attributes. These have one entry for each vertex, or none. Front faces have
/// their vertices in clockwise order. Changes take effect at the next draw.
/// </remarks>
[Exposed]
public sealed class Mesh : EngineObject
{
    /// <summary>The number of texture coordinate sets of a vertex.</summary>
    public const int UvChannels = 3;

    private readonly List<SubMesh> subMeshes = [];
    private readonly List<BlendShape> blendShapes = [];
    private readonly Packed<Vector2>[] uvs = [new(), new(), new()];
    private Packed<Vector3> positions = new();
    private Packed<Vector3> normals = new();
    private Packed<Vector4> tangents = new();
    private Packed<Color32> colors = new();
    private Packed<BoneWeight> boneWeights = new();
    private Packed<int> indices = new();
    private Bounds bounds;
    private Bounds[] clusters = [];
    private int clustersVersion;
    private int farVertices, tinyVertices;

    /// <summary>A list that keeps its capacity, so that refilling it in every frame doesn't allocate.</summary>
    private struct Packed<T>()
    {
        private T[] items = [];

        public int Count;

        public readonly ReadOnlySpan<T> Span => items.AsSpan(0, Count);

        public readonly Span<T> Writable => items.AsSpan(0, Count);

        public void Set(ReadOnlySpan<T> values)
        {
            Resize(values.Length);
            values.CopyTo(items);
        }

        public void Resize(int count)
        {
            if (items.Length < count) Array.Resize(ref items, Count == 0 ? count : Math.Max(count, items.Length * 2));
            Count = count;
        }
    }

    [Exposed] public int VertexCount => positions.Count;

    public ReadOnlySpan<Vector3> Vertices
    {
        get => positions.Span;
        set
        {
            if (value.Length != positions.Count) ClearOtherAttributes();
            positions.Set(value);
            Change(MeshParts.Vertices);
        }
    }

    public ReadOnlySpan<Vector3> Normals
    {
        get => normals.Span;
        set => SetList(ref normals, value, nameof(Normals));
    }

    /// <summary>The tangents, for normal maps. w is 1 or -1 and gives the direction of the bitangent.</summary>
    public ReadOnlySpan<Vector4> Tangents
    {
        get => tangents.Span;
        set => SetList(ref tangents, value, nameof(Tangents));
    }

    public ReadOnlySpan<Color32> Colors
    {
        get => colors.Span;
        set => SetList(ref colors, value, nameof(Colors));
    }

    /// <summary>The first set of texture coordinates; (0, 0) is the lower left corner.</summary>
    public ReadOnlySpan<Vector2> Uvs
    {
        get => GetUvs(0);
        set => SetUvs(0, value);
    }

    public ReadOnlySpan<BoneWeight> BoneWeights
    {
        get => boneWeights.Span;
        set
        {
            SetList(ref boneWeights, value, nameof(BoneWeights));
            BoneCount = 0;
            foreach (var weight in value) BoneCount = Math.Max(BoneCount, 1 + Math.Max(Math.Max(weight.Bone0, weight.Bone1), Math.Max(weight.Bone2, weight.Bone3)));
        }
    }

    /// <summary>For each bone, the matrix that transforms the mesh in its rest pose into the bone's space.</summary>
    public Matrix4x4[] BindPoses { get; set; } = [];

    /// <summary>The highest bone index of the vertices plus 1. It may exceed the number of bind poses.</summary>
    internal int BoneCount { get; private set; }

    /// <summary>The vertex indices of all submeshes and their levels of detail.</summary>
    public ReadOnlySpan<int> Indices => indices.Span;

    public IReadOnlyList<SubMesh> SubMeshes => subMeshes;

    public IReadOnlyList<BlendShape> BlendShapes => blendShapes;

    /// <summary>The bounding box of the vertices. A value set explicitly holds until a vertex attribute changes.</summary>
    public Bounds Bounds
    {
        get
        {
            if ((Changes & MeshParts.Bounds) != 0)
            {
                bounds = VertexCount == 0 ? default : Bounds.Of(positions.Span);
                Changes &= ~MeshParts.Bounds;
            }

            return bounds;
        }
        set
        {
            bounds = value;
            Changes &= ~MeshParts.Bounds;
            Version++;
        }
    }

    /// <summary>The bounding boxes of the clusters of a large mesh; see <see cref="MeshClusters"/>.</summary>
    internal ReadOnlySpan<Bounds> Clusters
    {
        get
        {
            if (clustersVersion != Version) (clusters, clustersVersion) = (MeshClusters.Compute(this), Version);
            return clusters;
        }
    }

    public override long MemoryEstimate => (VertexCount * 48L) + (indices.Count * 4L) + (boneWeights.Count * 20L) + (blendShapes.Count * VertexCount * 24L);

    /// <summary>Increases when vertices, indices, blend shapes or bounds change.</summary>
    internal int Version { get; private set; } = 1;

    /// <summary>The parts that are not uploaded to the GPU or recomputed yet.</summary>
    internal MeshParts Changes { get; set; }

    internal (int First, int End) ChangedVertices { get; private set; }

    internal (int First, int End) MovedVertices { get; private set; }

    internal MeshBuffers? Buffers { get; set; }

    // ---- Writing ---------------------------------------------------------------------------------------------

    public ReadOnlySpan<Vector2> GetUvs(int channel) => uvs[channel].Span;

    public void SetUvs(int channel, ReadOnlySpan<Vector2> values) => SetList(ref uvs[channel], values, "Uvs");

    private bool HasAllAttributes => normals.Count == VertexCount && tangents.Count == VertexCount && colors.Count == VertexCount
        && uvs[0].Count == VertexCount && uvs[1].Count == VertexCount && uvs[2].Count == VertexCount;

    /// <summary>
    /// Sets the number of vertices, and allocates the attributes that <see cref="WriteVertices"/> returns. A different number removes the bone
    /// weights and the blend shapes.
    /// </summary>
    public void SetVertexCount(int count)
    {
        if (count == positions.Count && HasAllAttributes) return;
        if (count != positions.Count)
        {
            boneWeights.Count = 0;
            blendShapes.Clear();
        }

        positions.Resize(count);
        normals.Resize(count);
        tangents.Resize(count);
        colors.Resize(count);
        for (int i = 0; i < UvChannels; i++) uvs[i].Resize(count);
        Change(MeshParts.Vertices);
    }

    /// <summary>
    /// Returns a range of vertices for writing, without a new upload of the whole mesh. The bounds are recomputed. <see cref="SetVertexCount"/>
    /// must be called first.
    /// </summary>
    public MeshVertices WriteVertices(int first, int count)
    {
        if (!HasAllAttributes) throw new InvalidOperationException($"{nameof(SetVertexCount)} must be called on {this} first.");
        ChangedVertices = ExtendRange(ChangedVertices, MeshParts.SomeVertices, first, count);
        return new MeshVertices(
            positions.Writable.Slice(first, count), normals.Writable.Slice(first, count), tangents.Writable.Slice(first, count),
            colors.Writable.Slice(first, count), uvs[0].Writable.Slice(first, count), uvs[1].Writable.Slice(first, count), uvs[2].Writable.Slice(first, count));
    }

    /// <summary>Returns the positions of a range of vertices for writing, without a new upload of the mesh. The bounds are recomputed.</summary>
    public Span<Vector3> MoveVertices(int first, int count)
    {
        MovedVertices = ExtendRange(MovedVertices, MeshParts.SomePositions, first, count);
        return positions.Writable.Slice(first, count);
    }

    /// <summary>Sets the indices of the whole mesh, as a single submesh of triangles.</summary>
    public void SetTriangles(ReadOnlySpan<int> vertexIndices) => SetIndices(vertexIndices, MeshTopology.Triangles);

    public void SetIndices(ReadOnlySpan<int> vertexIndices, MeshTopology topology)
    {
        indices.Set(vertexIndices);
        subMeshes.Clear();
        subMeshes.Add(new SubMesh(0, vertexIndices.Length, 0, topology));
        Change(MeshParts.Indices);
    }

    /// <summary>Sets the indices of several submeshes at once, each with its range.</summary>
    public void SetIndices(ReadOnlySpan<int> vertexIndices, ReadOnlySpan<SubMesh> parts)
    {
        foreach (var part in parts)
            if (!IsWithin(vertexIndices.Length, part.Start, part.Count) || !IsWithin(vertexIndices.Length, part.FarStart, part.FarCount) || !IsWithin(vertexIndices.Length, part.TinyStart, part.TinyCount)) throw new ArgumentException($"{part} exceeds the {vertexIndices.Length} indices of {this}.");
        indices.Set(vertexIndices);
        subMeshes.Clear();
        foreach (var part in parts) subMeshes.Add(part);
        Change(MeshParts.Indices);
    }

    /// <summary>Sets the triangles of the first submesh for lower levels of detail (LOD). They use the existing vertices.</summary>
    /// <param name="vertexIndices">The indices for shadows and for objects that are small on the screen.</param>
    /// <param name="tiny">The indices for even smaller ones; if empty, <paramref name="vertexIndices"/> are used for them, too.</param>
    public void SetFarTriangles(ReadOnlySpan<int> vertexIndices, ReadOnlySpan<int> tiny = default)
    {
        subMeshes[0] = subMeshes[0] with { FarStart = Append(vertexIndices), FarCount = vertexIndices.Length, TinyStart = Append(tiny), TinyCount = tiny.Length };
        Change(MeshParts.Indices);
    }

    /// <summary>Returns how many vertices, counted from the first, are enough to draw a level of detail.</summary>
    internal int CountVertices(MeshDetail detail)
    {
        if (detail == MeshDetail.All || subMeshes.Count > 1) return VertexCount;
        ref int count = ref (detail == MeshDetail.Far ? ref farVertices : ref tinyVertices);
        if (count == 0)
        {
            var part = subMeshes[0].In(detail);
            foreach (int corner in indices.Span.Slice(part.Start, part.Count)) count = Math.Max(count, part.BaseVertex + corner + 1);
        }

        return Math.Min(count, VertexCount);
    }

    public void AddBlendShape(BlendShape shape)
    {
        if (shape.Offsets.Length != VertexCount) throw new ArgumentException($"The shape {shape.Name} has {shape.Offsets.Length} offsets for {VertexCount} vertices of {this}.");
        blendShapes.Add(shape);
        Version++;
    }

    /// <summary>Returns the index of a blend shape, or -1.</summary>
    public int FindBlendShape(string name) => blendShapes.FindIndex(shape => shape.Name == name);

    public void Clear()
    {
        positions.Count = 0;
        indices.Count = 0;
        subMeshes.Clear();
        ClearOtherAttributes();
        Change(MeshParts.Vertices | MeshParts.Indices);
    }

    // ---- Computed attributes ---------------------------------------------------------------------------------

    /// <summary>Computes smooth normals: for each vertex the mean of its triangles, weighted by area.</summary>
    public void RecalculateNormals()
    {
        normals.Resize(VertexCount);
        var into = normals.Writable;
        into.Clear();
        var points = positions.Span;
        foreach (var part in subMeshes)
        {
            if (part.Topology != MeshTopology.Triangles) continue;
            for (int i = part.Start; i < part.Start + part.Count; i += 3)
            {
                var (a, b, c) = TriangleAt(part, i);
                var normal = Vector3.Cross(points[b] - points[a], points[c] - points[a]);
                into[a] += normal;
                into[b] += normal;
                into[c] += normal;
            }
        }

        foreach (ref var normal in into) normal = Mathx.NormalizeOrZero(normal * 1e4f);
        Change(MeshParts.Vertices);
    }

    /// <summary>Computes tangents for normal maps from the normals and the first texture coordinates, if the mesh has both.</summary>
    public void RecalculateTangents()
    {
        if (normals.Count != VertexCount || uvs[0].Count != VertexCount) return;
        var along = new Vector3[VertexCount];
        var across = new Vector3[VertexCount];
        foreach (var part in subMeshes)
            if (part.Topology == MeshTopology.Triangles) AddTangents(part, along, across);

        tangents.Resize(VertexCount);
        var into = tangents.Writable;
        for (int i = 0; i < into.Length; i++)
        {
            var normal = normals.Span[i];
            var tangent = Mathx.NormalizeOrZero(along[i] - (normal * Vector3.Dot(normal, along[i])));
            into[i] = new Vector4(tangent, Vector3.Dot(Vector3.Cross(normal, tangent), across[i]) < 0 ? -1 : 1);
        }

        Change(MeshParts.Vertices);
    }

    /// <summary>
    /// Replaces the content by a merge of other meshes, each transformed by its matrix: as one submesh, or as one for each mesh. Throws if submeshes
    /// to be merged differ in their topology, or are line strips.
    /// </summary>
    public void Combine(ReadOnlySpan<(Mesh Mesh, Matrix4x4 Matrix)> sources, bool asOnePart = true) => MeshCombiner.Combine(this, sources, asOnePart);

    protected override void Release()
    {
        Buffers?.Free();
        Buffers = null;
    }

    private void AddTangents(SubMesh part, Vector3[] along, Vector3[] across)
    {
        var points = positions.Span;
        var texture = uvs[0].Span;
        for (int i = part.Start; i < part.Start + part.Count; i += 3)
        {
            var (a, b, c) = TriangleAt(part, i);
            var (edge1, edge2) = (points[b] - points[a], points[c] - points[a]);
            var (uvEdge1, uvEdge2) = (texture[b] - texture[a], texture[c] - texture[a]);
            float area = (uvEdge1.X * uvEdge2.Y) - (uvEdge2.X * uvEdge1.Y);
            if (MathF.Abs(area) < 1e-12f) continue;
            var tangent = ((edge1 * uvEdge2.Y) - (edge2 * uvEdge1.Y)) / area;
            var other = ((edge2 * uvEdge1.X) - (edge1 * uvEdge2.X)) / area;
            foreach (int corner in (ReadOnlySpan<int>)[a, b, c])
            {
                along[corner] += tangent;
                across[corner] += other;
            }
        }
    }

    /// <summary>Appends vertex indices to those of the mesh, and returns the position of the first.</summary>
    private int Append(ReadOnlySpan<int> vertexIndices)
    {
        int start = indices.Count;
        indices.Resize(start + vertexIndices.Length);
        vertexIndices.CopyTo(indices.Writable[start..]);
        return start;
    }

    private static bool IsWithin(int length, int start, int count) => start >= 0 && count >= 0 && start <= length - count;

    private (int A, int B, int C) TriangleAt(SubMesh part, int index)
    {
        var all = indices.Span;
        return (all[index] + part.BaseVertex, all[index + 1] + part.BaseVertex, all[index + 2] + part.BaseVertex);
    }

    private void SetList<T>(ref Packed<T> list, ReadOnlySpan<T> values, string name)
    {
        if (values.Length != 0 && values.Length != VertexCount)
            throw new ArgumentException($"{this} has {VertexCount} vertices and can't take {values.Length} {name}. Set the vertices first.");
        list.Set(values);
        Change(MeshParts.Vertices);
    }

    /// <summary>Removes the blend shapes, and all attributes except the positions: they don't fit a changed number of vertices.</summary>
    private void ClearOtherAttributes()
    {
        normals.Count = tangents.Count = colors.Count = boneWeights.Count = 0;
        for (int i = 0; i < UvChannels; i++) uvs[i].Count = 0;
        blendShapes.Clear();
    }

    /// <summary>Marks vertices as changed. Returns the range that contains all vertices changed since the last upload.</summary>
    /// <param name="range">The range returned by the previous call for this kind of change.</param>
    private (int First, int End) ExtendRange((int First, int End) range, MeshParts kind, int first, int count)
    {
        bool some = (Changes & kind) != 0;
        Changes |= kind | MeshParts.Bounds;
        Version++;
        return some ? (Math.Min(range.First, first), Math.Max(range.End, first + count)) : (first, first + count);
    }

    private void Change(MeshParts parts)
    {
        if ((parts & MeshParts.Vertices) != 0) parts |= MeshParts.Bounds;
        if ((parts & MeshParts.Indices) != 0) farVertices = tinyVertices = 0;
        Changes |= parts;
        Version++;
    }
}
