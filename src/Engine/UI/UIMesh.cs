namespace Engine.UI;

/// <summary>The mesh of an interface element while it is being built.</summary>
[Exposed]
public sealed class UIMesh
{
    private UIVertex[] vertices = new UIVertex[4];
    private int[] indices = new int[6];

    [Exposed] public int VertexCount { get; private set; }

    public int IndexCount { get; private set; }

    public Span<UIVertex> Vertices => vertices.AsSpan(0, VertexCount);

    public ReadOnlySpan<int> Indices => indices.AsSpan(0, IndexCount);

    [Exposed]
    public void Clear() => (VertexCount, IndexCount) = (0, 0);

    [Exposed]
    public int AddVertex(UIVertex vertex)
    {
        if (VertexCount == vertices.Length) Array.Resize(ref vertices, VertexCount * 2);
        vertices[VertexCount] = vertex;
        return VertexCount++;
    }

    [Exposed]
    public void AddTriangle(int a, int b, int c)
    {
        if (IndexCount + 3 > indices.Length) Array.Resize(ref indices, Math.Max(6, indices.Length * 2));
        indices[IndexCount++] = a;
        indices[IndexCount++] = b;
        indices[IndexCount++] = c;
    }

    /// <summary>Adds two triangles that share four new vertices, in the order of the parameters.</summary>
    public void AddQuad(in UIVertex topLeft, in UIVertex topRight, in UIVertex bottomRight, in UIVertex bottomLeft)
    {
        int first = AddVertex(topLeft);
        AddVertex(topRight);
        AddVertex(bottomRight);
        AddVertex(bottomLeft);
        AddTriangle(first, first + 1, first + 2);
        AddTriangle(first, first + 2, first + 3);
    }

    /// <summary>Adds a rectangle with a part of a texture.</summary>
    public void AddQuad(Rect place, Rect uv, Color32 color) => AddQuad(
        new UIVertex(new Vector3(place.X, place.YMax, 0), new Vector2(uv.X, uv.YMax), color),
        new UIVertex(new Vector3(place.XMax, place.YMax, 0), new Vector2(uv.XMax, uv.YMax), color),
        new UIVertex(new Vector3(place.XMax, place.Y, 0), new Vector2(uv.XMax, uv.Y), color),
        new UIVertex(new Vector3(place.X, place.Y, 0), new Vector2(uv.X, uv.Y), color));

    /// <summary>Moves the last triangles before all others, so that they are drawn behind them.</summary>
    /// <param name="firstIndex">The position in <see cref="Indices"/> at which the moved triangles begin.</param>
    internal void MoveToBack(int firstIndex)
    {
        // Rotates the list: reversing the whole and then each part swaps the two.
        int moved = IndexCount - firstIndex;
        indices.AsSpan(0, IndexCount).Reverse();
        indices.AsSpan(0, moved).Reverse();
        indices.AsSpan(moved, firstIndex).Reverse();
    }

    /// <summary>Appends the vertices of all triangles, three for each.</summary>
    [Exposed]
    public void GetTriangles(List<UIVertex> into)
    {
        foreach (int index in Indices) into.Add(vertices[index]);
    }

    /// <summary>Replaces the whole mesh by a list of triangles with three vertices each.</summary>
    [Exposed]
    public void SetTriangles(List<UIVertex> triangles)
    {
        Clear();
        for (int i = 0; i + 2 < triangles.Count; i += 3)
        {
            int first = AddVertex(triangles[i]);
            AddVertex(triangles[i + 1]);
            AddVertex(triangles[i + 2]);
            AddTriangle(first, first + 1, first + 2);
        }
    }
}
