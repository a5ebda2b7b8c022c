using System.Diagnostics;
using Engine.Graphics;

namespace Engine.UI;

/// <summary>The mesh of a canvas and its batches. Each element has a reserved range in the mesh.</summary>
/// <remarks>
/// The interface shader reads its data from standard vertex attributes. Normal: the kind of element and its texture slot. Tangent: the
/// shape of a box. Second and third texture coordinates: the clip rectangle.
/// </remarks>
internal sealed class CanvasMesh
{
    /// <summary>The area, in square canvas units, above which images and boxes are drawn separately, with a simpler shader variant.</summary>
    private const float LargeArea = 150_000;

    private readonly List<CanvasBatch> batches = [];
    private readonly List<(Mask Mask, int Vertex, Vector4 Clip)> stencils = [];
    private readonly List<SubMesh> subMeshes = [];
    private int[] indices = new int[384];
    private int vertexCount;
    private int indexCount;
    private bool indicesChanged;

    /// <summary>The mesh that is drawn, with one submesh per batch.</summary>
    public Mesh Mesh { get; } = new();

    public int BatchCount { get; private set; }

    public CanvasBatch this[int batch] => batches[batch];

    public int VertexCount => vertexCount;

    /// <summary>Whether the mesh has changed since the last <see cref="Finish"/>.</summary>
    public bool HasChanges { get; private set; }

    // ---- Building --------------------------------------------------------------------------------------------

    public void Begin()
    {
        (vertexCount, indexCount, BatchCount) = (0, 0, 0);
        stencils.Clear();
        HasChanges = indicesChanged = true;
    }

    /// <summary>Assigns an element to a batch and reserves its range of vertices and indices after the existing ones; none if it is hidden.</summary>
    public void Add(Graphic graphic)
    {
        var drawn = graphic.Drawn;
        if (drawn.IsHidden || drawn.VertexCount == 0)
        {
            drawn.VertexCapacity = drawn.IndexCapacity = 0;
            return;
        }

        drawn.VertexCapacity = ElementMeshCache.RoundUp(drawn.VertexCount);
        drawn.IndexCapacity = ElementMeshCache.RoundUp(drawn.IndexCount);
        drawn.TextureSlot = FindBatch(graphic.Material.OrNull(), graphic.DrawKind, drawn.Texture.OrNull(), IsLarge(graphic));
        Reserve(drawn.VertexCapacity, drawn.IndexCapacity, out drawn.FirstVertex, out drawn.FirstIndex);
    }

    /// <summary>Adds the rectangle of a mask to the stencil buffer, which clips models. Does nothing if the mask was added before.</summary>
    public void AddStencil(Mask mask, Vector4 clip)
    {
        foreach (var known in stencils)
            if (known.Mask == mask) return;
        OpenBatch(null, mask.StencilValue);
        Reserve(4, 6, out int vertex, out int index);
        stencils.Add((mask, vertex, clip));
        ReadOnlySpan<int> corners = [0, 1, 2, 0, 2, 3];
        for (int i = 0; i < 6; i++) indices[index + i] = vertex + corners[i];
    }

    /// <summary>Allocates all vertices once their ranges are reserved, and writes those of masks. Call it before writing elements.</summary>
    public void EndAdding()
    {
        Mesh.SetVertexCount(vertexCount);
        foreach (var (_, vertex, wanted) in stencils)
        {
            // A mask completely outside another one becomes empty, instead of covering the space between them.
            var clip = Vector4.Max(wanted, new Vector4(float.MinValue, float.MinValue, wanted.X, wanted.Y));
            var vertices = Mesh.WriteVertices(vertex, 4);
            for (int i = 0; i < 4; i++)
                Write(vertices, i, new Vector3(i is 0 or 3 ? clip.X : clip.Z, i < 2 ? clip.W : clip.Y, 0), default, default, clip, default);
        }
    }

    /// <summary>Adds a mesh that belongs to no element and stays until <see cref="Begin"/>. Returns the index of its first vertex.</summary>
    public int Append(UIMesh source, DrawKind kind, Texture? texture, Vector4 clip)
    {
        int slot = FindBatch(null, kind, texture, isLarge: false);
        Reserve(source.VertexCount, source.IndexCount, out int vertex, out int index);
        Mesh.SetVertexCount(vertexCount);
        Replace(vertex, source, kind, texture ? slot : -1, clip);
        for (int i = 0; i < source.IndexCount; i++) indices[index + i] = vertex + source.Indices[i];
        return vertex;
    }

    /// <summary>Overwrites vertices that were added by <see cref="Append"/>.</summary>
    /// <param name="slot">The texture slot in the batch; -1 for no texture.</param>
    public void Replace(int firstVertex, UIMesh source, DrawKind kind, int slot, Vector4 clip)
    {
        var reading = new Vector3((float)kind, slot, 0);
        var vertices = Mesh.WriteVertices(firstVertex, source.VertexCount);
        for (int i = 0; i < source.VertexCount; i++)
            Write(vertices, i, source.Vertices[i].Position, source.Vertices[i].Color, source.Vertices[i], clip, reading);
    }

    // ---- Writing an element ----------------------------------------------------------------------------------

    public void Write(Graphic graphic, in Matrix4x4 matrix)
    {
        var drawn = graphic.Drawn;
        var tint = (Vector4)graphic.Tint * new Vector4(1, 1, 1, drawn.Alpha);
        bool isTinted = tint != Vector4.One;
        Debug.Assert(drawn.VertexCount <= drawn.VertexCapacity && drawn.IndexCount <= drawn.IndexCapacity, "An element stays within its range of the mesh.");
        var reading = new Vector3((float)graphic.DrawKind, drawn.Texture ? drawn.TextureSlot : -1, 0);
        var vertices = Mesh.WriteVertices(drawn.FirstVertex, drawn.VertexCount);
        for (int i = 0; i < drawn.VertexCount; i++)
        {
            ref readonly var vertex = ref drawn.Vertices[i];
            Write(vertices, i, Vector3.Transform(vertex.Position, matrix), isTinted ? Multiply(vertex.Color, tint) : vertex.Color, vertex, drawn.Clip, reading);
        }

        WriteIndices(drawn);
        HasChanges = true;
    }

    /// <summary>Updates only the positions of an element's vertices, for an element that has moved but not changed otherwise.</summary>
    public void Move(ElementMeshCache drawn, in Matrix4x4 matrix)
    {
        var places = Mesh.MoveVertices(drawn.FirstVertex, drawn.VertexCount);
        var corners = drawn.Positions;
        var (x, y, z, origin) = (matrix.X, matrix.Y, matrix.Z, matrix.W);
        for (int i = 0; i < corners.Length && i < places.Length; i++) places[i] = ((x * corners[i].X) + (y * corners[i].Y) + (z * corners[i].Z) + origin).AsVector3();
        HasChanges = true;
    }

    /// <summary>Writes the indices of an element. Unused ones, or all if it is hidden, form degenerate triangles.</summary>
    private void WriteIndices(ElementMeshCache drawn)
    {
        var room = indices.AsSpan(drawn.FirstIndex, drawn.IndexCapacity);
        for (int i = 0; i < room.Length; i++)
        {
            int index = drawn.FirstVertex + (i < drawn.IndexCount && !drawn.IsHidden ? drawn.Indices[i] : 0);
            indicesChanged |= room[i] != index;
            room[i] = index;
        }
    }

    /// <summary>Hides an element, but keeps its vertices and indices reserved.</summary>
    public void Hide(ElementMeshCache drawn)
    {
        WriteIndices(drawn);
        HasChanges = true;
    }

    /// <summary>Completes the mesh for drawing: sets its bounds and, if any index has changed, its indices and submeshes.</summary>
    public void Finish()
    {
        HasChanges = false;
        // The exact bounds aren't needed, and computing them would require all vertices.
        Mesh.Bounds = new Bounds(new Vector3(-1e8f), new Vector3(1e8f));
        if (!indicesChanged) return;
        indicesChanged = false;
        subMeshes.Clear();
        for (int i = 0; i < BatchCount; i++) subMeshes.Add(new SubMesh(batches[i].FirstIndex, batches[i].IndexCount));
        Mesh.SetIndices(indices.AsSpan(0, indexCount), System.Runtime.InteropServices.CollectionsMarshal.AsSpan(subMeshes));
    }

    // ---- Ranges ----------------------------------------------------------------------------------------------

    private static bool IsLarge(Graphic graphic)
    {
        var size = graphic.Drawn.Bounds.Max - graphic.Drawn.Bounds.Min;
        return graphic.DrawKind != DrawKind.Glyph && !graphic.Material && size.X * size.Y > LargeArea;
    }

    private int FindBatch(Material? material, DrawKind kind, Texture? texture, bool isLarge)
    {
        int slot = 0;
        bool fits = BatchCount > 0 && batches[BatchCount - 1] is { StencilValue: 0 } last && last.Material == material && last.TryAdd(kind, texture, isLarge, out slot);
        if (fits) return slot;
        OpenBatch(material, 0);
        batches[BatchCount - 1].TryAdd(kind, texture, isLarge, out slot);
        return slot;
    }

    private void OpenBatch(Material? material, int stencilValue)
    {
        if (BatchCount == batches.Count) batches.Add(new CanvasBatch());
        batches[BatchCount++].Begin(indexCount, material, stencilValue);
    }

    private void Reserve(int vertexRoom, int indexRoom, out int firstVertex, out int firstIndex)
    {
        (firstVertex, firstIndex) = (vertexCount, indexCount);
        vertexCount += vertexRoom;
        indexCount += indexRoom;
        batches[BatchCount - 1].IndexCount += indexRoom;
        if (indexCount > indices.Length) Array.Resize(ref indices, Math.Max(indexCount, indices.Length * 2));
    }

    private static void Write(in MeshVertices vertices, int at, Vector3 position, Color32 color, in UIVertex source, Vector4 clip, Vector3 reading)
    {
        vertices.Positions[at] = position;
        vertices.Normals[at] = reading;
        vertices.Tangents[at] = source.Shape;
        vertices.Colors[at] = color;
        vertices.Uvs[at] = source.Uv;
        vertices.Uvs1[at] = new Vector2(clip.X, clip.Y);
        vertices.Uvs2[at] = new Vector2(clip.Z, clip.W);
    }

    private static Color32 Multiply(Color32 color, Vector4 tint) => new(
        (byte)MathF.Min(255, color.R * tint.X), (byte)MathF.Min(255, color.G * tint.Y),
        (byte)MathF.Min(255, color.B * tint.Z), (byte)MathF.Min(255, color.A * tint.W));
}
