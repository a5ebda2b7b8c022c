using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Vertices that are written anew for every picture, straight into the device's memory.</summary>
internal class FrameVertices
{
    private VertexArray? array;

    public VertexArray Array => array ??= new VertexArray();

    /// <summary>Takes room for one list of the vertices. The address is 0 for an empty one, which shaders then read as neutral.</summary>
    public nint Take(VertexInput input, int count, int size)
    {
        if (count == 0)
        {
            Array.SetInput(input, 0, -1, size);
            return 0;
        }

        var slice = StreamBuffer.Take(count * size, out nint memory);
        Array.SetInput(input, slice.Buffer, slice.Offset, size);
        return memory;
    }
}
