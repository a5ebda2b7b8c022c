using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>Tells a vertex shader where its inputs come from. Every input has a place of its own, so any mix of buffers works.</summary>
internal sealed class VertexArray
{
    private readonly GlHandle handle = new(GlKind.VertexArray, GraphicsDevice.Gl.CreateVertexArray());
    private (uint Buffer, int Generation) objects;

    public VertexArray()
    {
        Describe(VertexInput.Position, 3, VertexAttribType.Float);
        Describe(VertexInput.Normal, 3, VertexAttribType.Float);
        Describe(VertexInput.Tangent, 4, VertexAttribType.Float);
        Describe(VertexInput.Color, 4, VertexAttribType.UnsignedByte);
        for (var uv = VertexInput.Uv0; uv <= VertexInput.Uv2; uv++) Describe(uv, 2, VertexAttribType.Float);

        DescribeObject();
    }

    /// <summary>Reads an input from a buffer; a start of -1 switches it off, and the shader reads a neutral value.</summary>
    public void SetInput(VertexInput input, uint buffer, int start, int stride)
    {
        var gl = GraphicsDevice.Gl;
        if (start < 0)
        {
            gl.DisableVertexArrayAttrib(handle.Name, (uint)input);
            return;
        }

        gl.EnableVertexArrayAttrib(handle.Name, (uint)input);
        gl.VertexArrayVertexBuffer(handle.Name, (uint)input, buffer, start, (uint)stride);
    }

    public void SetIndices(uint buffer) => GraphicsDevice.Gl.VertexArrayElementBuffer(handle.Name, buffer);

    /// <summary>Draws next with the objects of a buffer.</summary>
    public void Bind(uint records)
    {
        RenderState.BindVertexArray(handle.Name);
        if (objects == (records, StreamBuffer.Generation)) return;
        objects = (records, StreamBuffer.Generation);
        GraphicsDevice.Gl.VertexArrayVertexBuffer(handle.Name, (uint)VertexInput.Object, records, 0, ObjectRecord.Size);
    }

    /// <summary>Draws next with one object for all instances.</summary>
    public void Bind(in BufferSlice record)
    {
        RenderState.BindVertexArray(handle.Name);
        objects = default;
        GraphicsDevice.Gl.VertexArrayVertexBuffer(handle.Name, (uint)VertexInput.Object, record.Buffer, record.Offset, 0);
    }

    public void Free() => handle.Free();

    private void Describe(VertexInput input, int size, VertexAttribType type)
    {
        var gl = GraphicsDevice.Gl;
        gl.VertexArrayAttribFormat(handle.Name, (uint)input, size, type, type == VertexAttribType.UnsignedByte, 0);
        gl.VertexArrayAttribBinding(handle.Name, (uint)input, (uint)input);
    }

    /// <summary>The numbers come first, since they are whole; then the four vectors of an <see cref="ObjectRecord"/>.</summary>
    private void DescribeObject()
    {
        const uint numbers = (uint)VertexInput.Object, vectors = 4, vectorSize = 16;
        var gl = GraphicsDevice.Gl;
        gl.VertexArrayAttribIFormat(handle.Name, numbers, 4, VertexAttribIType.UnsignedInt, vectors * vectorSize);
        for (uint i = 0; i < vectors; i++) gl.VertexArrayAttribFormat(handle.Name, numbers + 1 + i, 4, VertexAttribType.Float, false, i * vectorSize);
        for (uint i = 0; i <= vectors; i++)
        {
            gl.EnableVertexArrayAttrib(handle.Name, numbers + i);
            gl.VertexArrayAttribBinding(handle.Name, numbers + i, numbers);
        }

        gl.VertexArrayBindingDivisor(handle.Name, numbers, 1);
    }
}
