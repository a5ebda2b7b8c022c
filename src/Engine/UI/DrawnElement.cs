using Engine.Graphics;

namespace Engine.UI;

/// <summary>What a canvas remembers of an element between pictures, so that it only works on what has changed.</summary>
internal sealed class DrawnElement
{
    private static readonly UIMesh scratch = new();

    private UIVertex[] source = [];
    private Vector3[] places = [];
    private int[] indices = [];

    /// <summary>The mesh must be built again.</summary>
    public bool MeshChanged { get; set; } = true;

    /// <summary>The mesh is right, but its colours or its place are not.</summary>
    public bool LookChanged { get; set; } = true;

    /// <summary>Pixels for each unit of the element's own space, which glyphs are drawn at.</summary>
    public float PixelScale { get; set; } = 1;

    public bool IsHidden { get; set; }

    public bool HasMesh { get; private set; }

    public Texture? Texture { get; private set; }

    public ReadOnlySpan<UIVertex> Vertices => source.AsSpan(0, VertexCount);

    /// <summary>Those of the vertices, close together: most elements that change only move.</summary>
    public ReadOnlySpan<Vector3> Places => places.AsSpan(0, VertexCount);

    public ReadOnlySpan<int> Indices => indices.AsSpan(0, IndexCount);

    public int VertexCount { get; private set; }

    public int IndexCount { get; private set; }

    /// <summary>The corners of the mesh's own bounds.</summary>
    public (Vector2 Min, Vector2 Max) Bounds { get; private set; }

    // ---- What the last picture was made from -----------------------------------------------------------------

    public int TransformVersion;
    public int CanvasVersion;
    public int AtlasGeneration;
    public Vector2 Size;
    public float Alpha;
    public Vector4 Clip;
    public float LastScale;
    public int SettleFrame;

    // ---- The element's place in the canvas's mesh ------------------------------------------------------------

    public int FirstVertex;
    public int FirstIndex;
    public int VertexRoom;
    public int IndexRoom;
    public int TextureSlot;

    public void Build(Graphic graphic)
    {
        graphic.Build(scratch);
        VertexCount = scratch.VertexCount;
        IndexCount = scratch.IndexCount;
        if (source.Length < VertexCount) (source, places) = (new UIVertex[RoundUp(VertexCount)], new Vector3[RoundUp(VertexCount)]);
        if (indices.Length < IndexCount) indices = new int[RoundUp(IndexCount)];
        scratch.Vertices.CopyTo(source);
        for (int i = 0; i < VertexCount; i++) places[i] = source[i].Position;
        scratch.Indices.CopyTo(indices);
        Texture = graphic.MainTexture;
        Bounds = FindBounds(scratch.Vertices);
        MeshChanged = false;
        HasMesh = true;
    }

    /// <summary>Room that a changing element, such as a number, can grow into without the others having to move.</summary>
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
