using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>Tells a vertex shader where its inputs come from. Every input has a place of its own, so any mix of buffers works.</summary>
internal sealed class VertexArray
{
    private readonly GlHandle handle = new(GlKind.VertexArray, GraphicsDevice.Gl.CreateVertexArray());
    private uint recordNumbers;

    public VertexArray()
    {
        Describe(VertexInput.Position, 3, VertexAttribType.Float);
        Describe(VertexInput.Normal, 3, VertexAttribType.Float);
        Describe(VertexInput.Tangent, 4, VertexAttribType.Float);
        Describe(VertexInput.Color, 4, VertexAttribType.UnsignedByte);
        for (var uv = VertexInput.Uv0; uv <= VertexInput.Uv2; uv++) Describe(uv, 2, VertexAttribType.Float);

        const uint record = (uint)VertexInput.Object;
        var gl = GraphicsDevice.Gl;
        gl.EnableVertexArrayAttrib(handle.Name, record);
        gl.VertexArrayAttribIFormat(handle.Name, record, 2, VertexAttribIType.UnsignedInt, 0);
        gl.VertexArrayAttribBinding(handle.Name, record, record);
        gl.VertexArrayBindingDivisor(handle.Name, record, 1);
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

    public void Bind(uint numbers)
    {
        RenderState.BindVertexArray(handle.Name);
        if (recordNumbers == numbers) return;
        recordNumbers = numbers;
        GraphicsDevice.Gl.VertexArrayVertexBuffer(handle.Name, (uint)VertexInput.Object, numbers, 0, 2 * sizeof(uint));
    }

    public void Free() => handle.Free();

    private void Describe(VertexInput input, int size, VertexAttribType type)
    {
        var gl = GraphicsDevice.Gl;
        gl.VertexArrayAttribFormat(handle.Name, (uint)input, size, type, type == VertexAttribType.UnsignedByte, 0);
        gl.VertexArrayAttribBinding(handle.Name, (uint)input, (uint)input);
    }
}
