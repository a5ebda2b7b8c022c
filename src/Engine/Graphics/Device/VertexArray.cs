using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>The vertex buffers of a mesh, with offset and stride for each attribute, and its index buffer.</summary>
/// <remarks>
/// All meshes have the same vertex format, because drivers would recompile the shader programs for another one. Attributes that a mesh lacks are read
/// from a buffer with default values.
/// </remarks>
internal sealed unsafe class VertexArray
{
    private const int Inputs = (int)VertexInput.Object;

    /// <summary>The buffer that is bound to each vertex input, to skip unchanged ones: consecutive draws often share most of them.</summary>
    private static readonly uint[] boundBuffers = new uint[Inputs];
    private static readonly nint[] boundStarts = new nint[Inputs];
    private static readonly uint[] boundStrides = new uint[Inputs];
    private static uint boundIndices;

    private static uint neutral;
    private static VertexArray? current;
    private static BufferSlice currentObjects;

    private readonly uint[] buffers = new uint[Inputs];
    private readonly nint[] starts = new nint[Inputs];
    private readonly uint[] strides = new uint[Inputs];
    private uint indices;

    public VertexArray()
    {
        for (var input = VertexInput.Position; input < VertexInput.Object; input++) SetInput(input, 0, -1, 0);
    }

    /// <summary>Creates the OpenGL vertex array and defines the format of all attributes.</summary>
    public static void Start()
    {
        var gl = GraphicsDevice.Gl;
        uint name = gl.CreateVertexArray();
        Describe(name, VertexInput.Position, 3, VertexAttribType.Float);
        Describe(name, VertexInput.Normal, 3, VertexAttribType.Float);
        Describe(name, VertexInput.Tangent, 4, VertexAttribType.Float);
        Describe(name, VertexInput.Color, 4, VertexAttribType.UnsignedByte);
        for (var uv = VertexInput.Uv0; uv <= VertexInput.Uv2; uv++) Describe(name, uv, 2, VertexAttribType.Float);
        DescribeObject(name);
        gl.BindVertexArray(name);

        neutral = gl.CreateBuffer();
        gl.NamedBufferStorage<Vector4>(neutral, DefaultValues(), 0u);
        Forget();
    }

    /// <summary>Sets the buffer, offset and stride of an attribute, in bytes. With an offset of -1, all vertices have its default value.</summary>
    public void SetInput(VertexInput input, uint buffer, int start, int stride)
    {
        int place = (int)input;
        (uint Buffer, nint Start, uint Stride) wanted = start < 0 ? (neutral, place * sizeof(Vector4), 0) : (buffer, start, (uint)stride);
        if ((buffers[place], starts[place], strides[place]) == wanted) return;
        (buffers[place], starts[place], strides[place]) = wanted;
        Change();
    }

    public void SetIndices(uint buffer)
    {
        if (indices == buffer) return;
        indices = buffer;
        Change();
    }

    /// <summary>Binds the vertex and index buffers, and a buffer with one <see cref="ObjectRecord"/> for each instance.</summary>
    public void Bind(uint records) => Bind(new BufferSlice(records, 0, 0), ObjectRecord.Size);

    /// <summary>Binds the vertex and index buffers, and one <see cref="ObjectRecord"/> for all instances of the following draws.</summary>
    public void Bind(in BufferSlice record) => Bind(record, 0);

    /// <summary>Forgets what is bound, after a buffer was deleted: OpenGL may reuse its name.</summary>
    public static void Forget()
    {
        (current, currentObjects, boundIndices) = (null, default, 0);
        Array.Clear(boundBuffers);
    }

    private void Bind(in BufferSlice records, uint stride)
    {
        var gl = GraphicsDevice.Gl;
        if (current != this)
        {
            current = this;
            BindInputs(gl);
            if (boundIndices != indices) gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, boundIndices = indices);
        }

        if (currentObjects == records) return;
        currentObjects = records;
        gl.BindVertexBuffer((uint)VertexInput.Object, records.Buffer, records.Offset, stride);
    }

    /// <summary>Binds the vertex buffers that have changed, and any between them, in one call.</summary>
    private void BindInputs(GL gl)
    {
        int first = 0, end = Inputs;
        while (first < end && IsBound(first)) first++;
        while (end > first && IsBound(end - 1)) end--;
        if (first == end) return;
        int count = end - first;
        gl.BindVertexBuffers((uint)first, (uint)count, buffers.AsSpan(first, count), starts.AsSpan(first, count), strides.AsSpan(first, count));
        buffers.AsSpan(first, count).CopyTo(boundBuffers.AsSpan(first));
        starts.AsSpan(first, count).CopyTo(boundStarts.AsSpan(first));
        strides.AsSpan(first, count).CopyTo(boundStrides.AsSpan(first));
    }

    private bool IsBound(int input) => boundBuffers[input] == buffers[input] && boundStarts[input] == starts[input] && boundStrides[input] == strides[input];

    private void Change()
    {
        if (current == this) current = null;
    }

    /// <summary>The values of attributes that a mesh lacks: white, a normal along +y, a tangent along +x, and 0 for all others.</summary>
    private static Vector4[] DefaultValues()
    {
        var values = new Vector4[Inputs];
        values[(int)VertexInput.Normal] = Vector4.UnitY;
        values[(int)VertexInput.Tangent] = new Vector4(1, 0, 0, 1);
        MemoryMarshal.Cast<Vector4, uint>(values.AsSpan((int)VertexInput.Color, 1)).Fill(uint.MaxValue);
        return values;
    }

    private static void Describe(uint array, VertexInput input, int size, VertexAttribType type)
    {
        var gl = GraphicsDevice.Gl;
        gl.EnableVertexArrayAttrib(array, (uint)input);
        gl.VertexArrayAttribFormat(array, (uint)input, size, type, type == VertexAttribType.UnsignedByte, 0);
        gl.VertexArrayAttribBinding(array, (uint)input, (uint)input);
    }

    /// <summary>Defines the attributes of an <see cref="ObjectRecord"/>: first its integers, then its four vectors.</summary>
    private static void DescribeObject(uint array)
    {
        const uint numbers = (uint)VertexInput.Object, vectors = 4, vectorSize = 16;
        var gl = GraphicsDevice.Gl;
        gl.VertexArrayAttribIFormat(array, numbers, 4, VertexAttribIType.UnsignedInt, vectors * vectorSize);
        for (uint i = 0; i < vectors; i++) gl.VertexArrayAttribFormat(array, numbers + 1 + i, 4, VertexAttribType.Float, false, i * vectorSize);
        for (uint i = 0; i <= vectors; i++)
        {
            gl.EnableVertexArrayAttrib(array, numbers + i);
            gl.VertexArrayAttribBinding(array, numbers + i, numbers);
        }

        gl.VertexArrayBindingDivisor(array, numbers, 1);
    }
}
