using Engine.Graphics;

namespace Engine.UI;

/// <summary>The mesh of a canvas, in which every element has room of its own, and the batches it is drawn in.</summary>
/// <remarks>
/// What the interface shader reads of a corner travels in the lists that every mesh has: the normal says how to read the
/// element and from which texture, the tangent is the shape of a box, the second and third texture coordinates are what may
/// be seen of it.
/// </remarks>
internal sealed class CanvasMesh
{
    private readonly List<CanvasBatch> batches = [];
    private readonly List<Mask> stencils = [];
    private Vector3[] positions = new Vector3[256];
    private Vector3[] readings = new Vector3[256];
    private Vector4[] shapes = new Vector4[256];
    private Color32[] colors = new Color32[256];
    private Vector2[] uvs = new Vector2[256];
    private Vector2[] clipMins = new Vector2[256];
    private Vector2[] clipMaxes = new Vector2[256];
    private int[] indices = new int[384];
    private int vertexCount;
    private int indexCount;

    public int BatchCount { get; private set; }

    public CanvasBatch this[int batch] => batches[batch];

    public int VertexCount => vertexCount;

    /// <summary>Something was written since the device last saw the mesh.</summary>
    public bool HasChanges { get; private set; }

    // ---- Putting together ------------------------------------------------------------------------------------

    public void Begin()
    {
        (vertexCount, indexCount, BatchCount) = (0, 0, 0);
        stencils.Clear();
        HasChanges = true;
    }

    /// <summary>Gives an element room behind those already there.</summary>
    public void Add(Graphic graphic)
    {
        var drawn = graphic.Drawn;
        if (drawn.IsHidden || drawn.VertexCount == 0)
        {
            drawn.VertexRoom = drawn.IndexRoom = 0;
            return;
        }

        drawn.VertexRoom = DrawnElement.RoundUp(drawn.VertexCount);
        drawn.IndexRoom = DrawnElement.RoundUp(drawn.IndexCount);
        drawn.TextureSlot = FindBatch(graphic.Material.OrNull(), drawn.Texture.OrNull());
        Reserve(drawn.VertexRoom, drawn.IndexRoom, out drawn.FirstVertex, out drawn.FirstIndex);
    }

    public bool HasStencil(Mask mask) => stencils.Contains(mask);

    /// <summary>Adds a rectangle that is written into the stencil only.</summary>
    public void AddStencil(Mask mask, Vector4 clip)
    {
        stencils.Add(mask);
        OpenBatch(null, mask.StencilValue);
        Reserve(4, 6, out int vertex, out int index);
        for (int i = 0; i < 4; i++)
        {
            var corner = new Vector2(i is 0 or 3 ? clip.X : clip.Z, i < 2 ? clip.W : clip.Y);
            Write(vertex + i, new Vector3(corner, 0), default, default, default, clip, default);
        }

        ReadOnlySpan<int> corners = [0, 1, 2, 0, 2, 3];
        for (int i = 0; i < 6; i++) indices[index + i] = vertex + corners[i];
    }

    // ---- Writing an element ----------------------------------------------------------------------------------

    public void Write(Graphic graphic, in Matrix4x4 matrix)
    {
        var drawn = graphic.Drawn;
        var tint = (Vector4)graphic.Tint * new Vector4(1, 1, 1, drawn.Alpha);
        bool isTinted = tint != Vector4.One;
        var reading = new Vector3((float)graphic.DrawKind, drawn.Texture ? drawn.TextureSlot : -1, 0);
        int at = drawn.FirstVertex;
        foreach (ref readonly var vertex in drawn.Vertices)
        {
            var color = isTinted ? Multiply(vertex.Color, tint) : vertex.Color;
            Write(at++, Vector3.Transform(vertex.Position, matrix), color, vertex.Uv, vertex.Shape, drawn.Clip, reading);
        }

        var room = indices.AsSpan(drawn.FirstIndex, drawn.IndexRoom);
        for (int i = 0; i < drawn.IndexCount; i++) room[i] = drawn.FirstVertex + drawn.Indices[i];
        room[drawn.IndexCount..].Fill(drawn.FirstVertex);
        HasChanges = true;
    }

    /// <summary>Makes an element draw nothing, without taking its room.</summary>
    public void Blank(DrawnElement drawn)
    {
        indices.AsSpan(drawn.FirstIndex, drawn.IndexRoom).Fill(drawn.FirstVertex);
        HasChanges = true;
    }

    /// <summary>Hands everything over to the mesh that the device draws.</summary>
    public void Upload(Mesh mesh)
    {
        HasChanges = false;
        mesh.Vertices = positions.AsSpan(0, vertexCount);
        mesh.Normals = readings.AsSpan(0, vertexCount);
        mesh.Tangents = shapes.AsSpan(0, vertexCount);
        mesh.Colors = colors.AsSpan(0, vertexCount);
        mesh.SetUvs(0, uvs.AsSpan(0, vertexCount));
        mesh.SetUvs(1, clipMins.AsSpan(0, vertexCount));
        mesh.SetUvs(2, clipMaxes.AsSpan(0, vertexCount));
        Span<SubMesh> parts = new SubMesh[BatchCount];
        for (int i = 0; i < BatchCount; i++) parts[i] = new SubMesh(batches[i].FirstIndex, batches[i].IndexCount);
        mesh.SetIndices(indices.AsSpan(0, indexCount), parts);
    }

    // ---- Room ------------------------------------------------------------------------------------------------

    private int FindBatch(Material? material, Texture? texture)
    {
        int slot = 0;
        bool fits = BatchCount > 0 && batches[BatchCount - 1] is { StencilValue: 0 } last && last.Material == material && last.TryAdd(texture, out slot);
        if (fits) return slot;
        OpenBatch(material, 0);
        batches[BatchCount - 1].TryAdd(texture, out slot);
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
        if (vertexCount > positions.Length) GrowVertices(Math.Max(vertexCount, positions.Length * 2));
        if (indexCount > indices.Length) Array.Resize(ref indices, Math.Max(indexCount, indices.Length * 2));
    }

    private void GrowVertices(int size)
    {
        Array.Resize(ref positions, size);
        Array.Resize(ref readings, size);
        Array.Resize(ref shapes, size);
        Array.Resize(ref colors, size);
        Array.Resize(ref uvs, size);
        Array.Resize(ref clipMins, size);
        Array.Resize(ref clipMaxes, size);
    }

    private void Write(int at, Vector3 position, Color32 color, Vector2 uv, Vector4 shape, Vector4 clip, Vector3 reading)
    {
        positions[at] = position;
        colors[at] = color;
        uvs[at] = uv;
        shapes[at] = shape;
        clipMins[at] = new Vector2(clip.X, clip.Y);
        clipMaxes[at] = new Vector2(clip.Z, clip.W);
        readings[at] = reading;
    }

    private static Color32 Multiply(Color32 color, Vector4 tint) => new(
        (byte)MathF.Min(255, color.R * tint.X), (byte)MathF.Min(255, color.G * tint.Y),
        (byte)MathF.Min(255, color.B * tint.Z), (byte)MathF.Min(255, color.A * tint.W));
}
