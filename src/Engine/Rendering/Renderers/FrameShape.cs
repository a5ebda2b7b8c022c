using System.Runtime.InteropServices;
using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>A vertex of a <see cref="FrameShape"/>, as the device reads it.</summary>
[StructLayout(LayoutKind.Sequential)]
public record struct FrameVertex(Vector3 Place, Color32 Color, Vector2 Uv);

/// <summary>Quads that a renderer makes anew for each camera, straight in the device's memory: particles, and the pieces of a ribbon.</summary>
/// <remarks>All of a picture lie in one buffer, so that those of equal material that follow one another become one draw.</remarks>
public sealed unsafe class FrameShape
{
    private const int CornersPerQuad = 6;

    private static VertexArray? array;

    /// <summary>Where the vertices are written, which is the place of the first in the buffer, and how many there are.</summary>
    private nint memory;
    private int first;
    private int count;
    private int quads;

    /// <summary>From one quad to the next: in a ribbon each shares two vertices with the one before.</summary>
    private int step;
    private int frame = -1;

    /// <summary>Stands for all of them where a renderer says what it draws.</summary>
    public static Mesh Mesh { get; } = CreateMesh();

    /// <summary>What is to be written: four vertices for each quad, or two for each place along the ribbon. Those of a quad lie crosswise, as the letter Z is written.</summary>
    public Span<FrameVertex> Vertices => new((void*)memory, count);

    /// <summary>The device's buffer that holds the vertices.</summary>
    internal uint Buffer { get; private set; }

    /// <summary>What was made for an earlier frame is gone.</summary>
    internal int CornerCount => frame == Drawing.Frame ? quads * CornersPerQuad : 0;

    /// <summary>Takes room for separate quads.</summary>
    public Span<FrameVertex> TakeQuads(int count) => Take(count, 4, count * 4);

    /// <summary>Takes room for a ribbon through so many places.</summary>
    public Span<FrameVertex> TakeRibbon(int places) => Take(places - 1, 2, places * 2);

    /// <summary>Says which vertices make up the triangles.</summary>
    internal void WriteCorners(Span<uint> into)
    {
        int corners = CornerCount;
        for (int i = 0, at = first; i < corners; i += CornersPerQuad, at += step)
        {
            var quad = into.Slice(i, CornersPerQuad);
            quad[5] = (uint)at + 3;
            (quad[0], quad[1], quad[2], quad[3], quad[4]) = ((uint)at, (uint)at + 1, (uint)at + 2, (uint)at + 2, (uint)at + 1);
        }
    }

    /// <summary>Draws the triangles of one or several shapes in a buffer, all with one object's record.</summary>
    internal static void Draw(uint buffer, in BufferSlice corners, in BufferSlice objects, int record)
    {
        array ??= new VertexArray();
        array.SetInput(VertexInput.Position, buffer, 0, sizeof(FrameVertex));
        array.SetInput(VertexInput.Color, buffer, sizeof(Vector3), sizeof(FrameVertex));
        array.SetInput(VertexInput.Uv0, buffer, sizeof(Vector3) + sizeof(Color32), sizeof(FrameVertex));
        array.SetIndices(corners.Buffer);
        Drawing.Draw(array, corners, objects, record);
    }

    private Span<FrameVertex> Take(int quads, int step, int vertices)
    {
        (this.quads, this.step, count, frame) = (quads, step, vertices, Drawing.Frame);
        var slice = StreamBuffer.TakeRecords<FrameVertex>(vertices, out memory);
        (Buffer, first) = (slice.Buffer, slice.Offset / sizeof(FrameVertex));
        return Vertices;
    }

    private static Mesh CreateMesh()
    {
        var mesh = new Mesh { Name = "Shapes of a frame" };
        mesh.SetTriangles([]);
        return mesh;
    }
}
