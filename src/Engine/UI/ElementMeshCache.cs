using Engine.Graphics;

namespace Engine.UI;

/// <summary>The cached mesh of an interface element, and the element's state in the last frame, to detect changes.</summary>
internal sealed class ElementMeshCache
{
    private static readonly UIMesh scratch = new();

    private UIVertex[] source = [];
    private Vector3[] positions = [];
    private int[] indices = [];

    /// <summary>Whether the mesh must be rebuilt.</summary>
    public bool MeshChanged { get; set; } = true;

    /// <summary>Whether <see cref="Graphic.Tint"/> has changed, which affects the vertex colours in the canvas but not the cached mesh.</summary>
    public bool TintChanged { get; set; } = true;

    /// <summary>The scale for which the element's glyphs are rendered, in pixels per unit of its local space.</summary>
    public float PixelScale { get; set; } = 1;

    public bool IsHidden { get; set; }

    public bool HasMesh { get; private set; }

    public Texture? Texture { get; private set; }

    public ReadOnlySpan<UIVertex> Vertices => source.AsSpan(0, VertexCount);

    /// <summary>The positions of the vertices, in an array of their own: an element that only moves needs nothing else.</summary>
    public ReadOnlySpan<Vector3> Positions => positions.AsSpan(0, VertexCount);

    public ReadOnlySpan<int> Indices => indices.AsSpan(0, IndexCount);

    public int VertexCount { get; private set; }

    public int IndexCount { get; private set; }

    /// <summary>The bounds of the mesh in local space.</summary>
    public (Vector2 Min, Vector2 Max) Bounds { get; private set; }

    // ---- Values of the last frame ----------------------------------------------------------------------------

    public int TransformVersion;
    public int CanvasVersion;
    public int AtlasGeneration;
    public Vector2 Size;
    public float Alpha;
    public Vector4 Clip;
    public float LastScale;
    public int SettleFrame;

    // ---- The element's range in the canvas mesh --------------------------------------------------------------

    public int FirstVertex;
    public int FirstIndex;
    public int VertexCapacity;
    public int IndexCapacity;
    public int TextureSlot;

    public void Build(Graphic graphic)
    {
        graphic.Build(scratch);
        VertexCount = scratch.VertexCount;
        IndexCount = scratch.IndexCount;
        if (source.Length < VertexCount) (source, positions) = (new UIVertex[RoundUp(VertexCount)], new Vector3[RoundUp(VertexCount)]);
        if (indices.Length < IndexCount) indices = new int[RoundUp(IndexCount)];
        scratch.Vertices.CopyTo(source);
        for (int i = 0; i < VertexCount; i++) positions[i] = source[i].Position;
        scratch.Indices.CopyTo(indices);
        Texture = graphic.MainTexture;
        Bounds = FindBounds(scratch.Vertices);
        MeshChanged = false;
        HasMesh = true;
    }

    /// <summary>Rounds a number of vertices or indices up, so that a text can grow a little without rebuilding the canvas mesh. Small numbers,
    /// such as those of boxes, stay as they are.</summary>
    public static int RoundUp(int count) => count <= 12 ? count : (count + 23) / 24 * 24;

    private static (Vector2 Min, Vector2 Max) FindBounds(ReadOnlySpan<UIVertex> vertices)
    {
        var (min, max) = (new Vector2(float.PositiveInfinity), new Vector2(float.NegativeInfinity));
        foreach (ref readonly var vertex in vertices)
        {
            var at = new Vector2(vertex.Position.X, vertex.Position.Y);
            min = Vector2.Min(min, at);
            max = Vector2.Max(max, at);
        }

        return (min, max);
    }
}
