using System.Runtime.InteropServices;
using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>A vertex of a <see cref="DynamicQuads"/> in the GPU's memory layout.</summary>
[StructLayout(LayoutKind.Sequential)]
public record struct DynamicVertex(Vector3 Place, Color32 Color, Vector2 Uv);

/// <summary>Quads that a renderer writes for each camera and frame, directly into GPU memory: particles, trails and lines.</summary>
/// <remarks>The quads of a frame usually share one buffer, so that adjacent ones with the same material are drawn with one draw call.</remarks>
public sealed unsafe class DynamicQuads
{
    private const int IndicesPerQuad = 6;

    private static VertexArray? array;

    /// <summary>The address of the vertices in mapped GPU memory.</summary>
    private nint memory;
    /// <summary>The index in the <see cref="Buffer"/> at which the vertices start.</summary>
    private int first;
    private int count;
    private int quads;

    /// <summary>The number of vertices from one quad to the next: in a ribbon, each quad shares two with the previous one.</summary>
    private int step;
    private int frame = -1;

    /// <summary>An empty mesh for renderers that draw dynamic quads instead.</summary>
    public static Mesh Mesh { get; } = CreateMesh();

    /// <summary>The vertices to be written: four per quad, in the order of a letter Z, or two per point of a ribbon.</summary>
    public Span<DynamicVertex> Vertices => new((void*)memory, count);

    /// <summary>The GPU buffer with the vertices.</summary>
    internal uint Buffer { get; private set; }

    /// <summary>The number of indices; 0 when the quads are from an earlier frame.</summary>
    internal int IndexCount => frame == Drawing.Frame ? quads * IndicesPerQuad : 0;

    /// <summary>Allocates separate quads for this frame, and returns their vertices to be written.</summary>
    public Span<DynamicVertex> TakeQuads(int count) => Take(count, 4, count * 4);

    /// <summary>Allocates a ribbon through a number of points for this frame, and returns its vertices to be written.</summary>
    public Span<DynamicVertex> TakeRibbon(int places) => Take(places - 1, 2, places * 2);

    /// <summary>Writes the indices of all triangles. They count from the start of the <see cref="Buffer"/>.</summary>
    internal void WriteIndices(Span<uint> into)
    {
        int indices = IndexCount;
        for (int i = 0, at = first; i < indices; i += IndicesPerQuad, at += step)
        {
            var quad = into.Slice(i, IndicesPerQuad);
            quad[5] = (uint)at + 3;
            (quad[0], quad[1], quad[2], quad[3], quad[4]) = ((uint)at, (uint)at + 1, (uint)at + 2, (uint)at + 2, (uint)at + 1);
        }
    }

    /// <summary>Draws the quads of one or more renderers as a single object. All their vertices are in one buffer.</summary>
    /// <param name="record">The index of the object's record in <paramref name="objects"/>.</param>
    internal static void Draw(uint buffer, in BufferSlice indices, in BufferSlice objects, int record)
    {
        array ??= new VertexArray();
        array.SetInput(VertexInput.Position, buffer, 0, sizeof(DynamicVertex));
        array.SetInput(VertexInput.Color, buffer, sizeof(Vector3), sizeof(DynamicVertex));
        array.SetInput(VertexInput.Uv0, buffer, sizeof(Vector3) + sizeof(Color32), sizeof(DynamicVertex));
        array.SetIndices(indices.Buffer);
        Drawing.Draw(array, indices, objects, record);
    }

    private Span<DynamicVertex> Take(int quads, int step, int vertices)
    {
        (this.quads, this.step, count, frame) = (quads, step, vertices, Drawing.Frame);
        var slice = StreamBuffer.TakeRecords<DynamicVertex>(vertices, out memory);
        (Buffer, first) = (slice.Buffer, slice.Offset / sizeof(DynamicVertex));
        return Vertices;
    }

    private static Mesh CreateMesh()
    {
        var mesh = new Mesh { Name = "Dynamic quads" };
        mesh.SetTriangles([]);
        return mesh;
    }
}
