using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>A buffer of records on the GPU, for shaders and compute shaders to read or write.</summary>
public sealed class GraphicsBuffer : EngineObject
{
    private byte[]? waiting;
    private GlHandle? handle;

    /// <summary>Creates a GPU buffer for <paramref name="count"/> records.</summary>
    /// <param name="stride">The size of a record in bytes.</param>
    public GraphicsBuffer(int count, int stride)
    {
        if (count < 1 || stride < 4 || stride % 4 != 0) throw new ArgumentException($"A buffer of {count} records of {stride} bytes can't be created.");
        Count = count;
        Stride = stride;
    }

    public int Count { get; }

    public int Stride { get; }

    public override long MemoryEstimate => (long)Count * Stride;

    internal BufferSlice Slice => new(Ready(), 0, Count * Stride);

    /// <summary>Writes records to the buffer, from the index <paramref name="firstRecord"/> on.</summary>
    public void SetData<T>(ReadOnlySpan<T> data, int firstRecord = 0) where T : unmanaged
    {
        var bytes = MemoryMarshal.AsBytes(data);
        int start = firstRecord * Stride;
        if (start + bytes.Length > Count * Stride) throw new ArgumentException($"{bytes.Length} bytes from record {firstRecord} on don't fit into {Count} records of {Stride} bytes.");
        if (handle is null) bytes.CopyTo((waiting ??= new byte[Count * Stride]).AsSpan(start));
        else GraphicsDevice.Gl.NamedBufferSubData(handle.Name, start, bytes);
    }

    /// <summary>Reads records back, from the first one on. Blocks until the GPU has finished writing them.</summary>
    public void GetData<T>(Span<T> into) where T : unmanaged
    {
        var bytes = MemoryMarshal.AsBytes(into);
        if (handle is null && waiting is not null) waiting.AsSpan(0, bytes.Length).CopyTo(bytes);
        else GraphicsDevice.Gl.GetNamedBufferSubData(Ready(), 0, bytes);
    }

    protected override void Release()
    {
        handle?.Free();
        handle = null;
    }

    private uint Ready()
    {
        if (handle is not null) return handle.Name;
        var gl = GraphicsDevice.Gl;
        handle = new GlHandle(GlKind.Buffer, gl.CreateBuffer());
        gl.NamedBufferData(handle.Name, (ReadOnlySpan<byte>)(waiting ?? new byte[Count * Stride]), BufferUsageARB.DynamicDraw);
        waiting = null;
        return handle.Name;
    }
}
