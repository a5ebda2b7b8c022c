using System.Buffers;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>The vertex attributes, by their location in the shader.</summary>
internal enum VertexInput
{
    Position = 0,
    Normal = 1,
    Tangent = 2,
    Color = 3,
    Uv0 = 4,
    Uv1 = 5,
    Uv2 = 6,

    /// <summary>The first per-instance attribute: the integers of the <see cref="ObjectRecord"/>. Its vectors use the next locations.</summary>
    Object = 7,
}

/// <summary>The GPU buffers of a mesh: one with its vertex attributes one after the other, one with the indices.</summary>
internal sealed unsafe class MeshBuffers
{
    private static readonly int[] sizes = [12, 12, 16, 4, 8, 8, 8];

    private readonly GlHandle vertices = new(GlKind.Buffer, GraphicsDevice.Gl.CreateBuffer());
    private readonly GlHandle indices = new(GlKind.Buffer, GraphicsDevice.Gl.CreateBuffer());
    private readonly VertexArray array = new();

    /// <summary>The offset of each attribute in the buffer, in bytes; -1 if the mesh lacks it.</summary>
    private readonly int[] starts = new int[(int)VertexInput.Object];

    public DrawElementsType IndexType { get; private set; }

    public int IndexSize => IndexType == DrawElementsType.UnsignedShort ? sizeof(ushort) : sizeof(uint);

    /// <summary>Returns the buffers of a mesh, after uploading its changes.</summary>
    public static MeshBuffers Of(Mesh mesh)
    {
        var buffers = mesh.Buffers ??= new MeshBuffers();
        if ((mesh.Changes & MeshParts.Vertices) != 0) buffers.UploadVertices(mesh);
        else buffers.UploadChanges(mesh);
        if ((mesh.Changes & (MeshParts.Vertices | MeshParts.Indices)) != 0) buffers.UploadIndices(mesh);
        mesh.Changes &= MeshParts.Bounds;
        return buffers;
    }

    /// <summary>Binds the mesh for drawing, with an OpenGL buffer that contains one object record for each instance.</summary>
    public void Bind(uint records) => array.Bind(records);

    /// <summary>Binds the mesh for drawing, with one <see cref="ObjectRecord"/> for all instances of the following draws.</summary>
    public void BindOne(in BufferSlice record) => array.Bind(record);

    /// <summary>Lets another vertex array use the mesh's indices, and its attributes except those before <paramref name="first"/>.</summary>
    public void Share(VertexArray with, VertexInput first)
    {
        for (var input = first; input < VertexInput.Object; input++)
            with.SetInput(input, vertices.Name, starts[(int)input], sizes[(int)input]);
        with.SetIndices(indices.Name);
    }

    public void Free()
    {
        vertices.Free();
        indices.Free();
    }

    private void UploadVertices(Mesh mesh)
    {
        int size = 0;
        for (int input = 0; input < starts.Length; input++)
        {
            int length = CountOf(mesh, (VertexInput)input) * sizes[input];
            starts[input] = length > 0 ? size : -1;
            size += length;
        }

        // Allocates new storage each time, since the GPU may still be reading the old one.
        GraphicsDevice.Gl.NamedBufferData(vertices.Name, (nuint)Math.Max(4, size), null, BufferUsageARB.DynamicDraw);
        Upload(VertexInput.Position, mesh.Vertices);
        Upload(VertexInput.Normal, mesh.Normals);
        Upload(VertexInput.Tangent, mesh.Tangents);
        Upload(VertexInput.Color, mesh.Colors);
        for (int channel = 0; channel < Mesh.UvChannels; channel++) Upload(VertexInput.Uv0 + channel, mesh.GetUvs(channel));
        Share(array, VertexInput.Position);
    }

    private void Upload<T>(VertexInput input, ReadOnlySpan<T> values) where T : unmanaged
    {
        if (!values.IsEmpty) GraphicsDevice.Gl.NamedBufferSubData(vertices.Name, starts[(int)input], MemoryMarshal.AsBytes(values));
    }

    private void UploadChanges(Mesh mesh)
    {
        if ((mesh.Changes & MeshParts.SomePositions) != 0) Copy(VertexInput.Position, mesh.Vertices[mesh.MovedVertices.First..mesh.MovedVertices.End], mesh.MovedVertices.First);
        if ((mesh.Changes & MeshParts.SomeVertices) == 0) return;
        var (first, end) = mesh.ChangedVertices;
        Copy(VertexInput.Position, mesh.Vertices[first..end], first);
        Copy(VertexInput.Normal, mesh.Normals[first..end], first);
        Copy(VertexInput.Tangent, mesh.Tangents[first..end], first);
        Copy(VertexInput.Color, mesh.Colors[first..end], first);
        for (int channel = 0; channel < Mesh.UvChannels; channel++) Copy(VertexInput.Uv0 + channel, mesh.GetUvs(channel)[first..end], first);
    }

    /// <summary>Uploads a range of an attribute. The GPU copies it in command order, so that earlier draw calls still read the old values.</summary>
    private void Copy<T>(VertexInput input, ReadOnlySpan<T> values, int first) where T : unmanaged
    {
        if (values.IsEmpty) return;
        var slice = StreamBuffer.Write(values);
        GraphicsDevice.Gl.CopyNamedBufferSubData(slice.Buffer, vertices.Name, slice.Offset, starts[(int)input] + (first * sizeof(T)), (nuint)slice.Size);
    }

    private void UploadIndices(Mesh mesh)
    {
        var corners = mesh.Indices;
        IndexType = mesh.VertexCount <= ushort.MaxValue ? DrawElementsType.UnsignedShort : DrawElementsType.UnsignedInt;
        var gl = GraphicsDevice.Gl;
        if (IndexType == DrawElementsType.UnsignedInt)
        {
            gl.NamedBufferData(indices.Name, corners, BufferUsageARB.DynamicDraw);
            return;
        }

        ushort[] small = ArrayPool<ushort>.Shared.Rent(Math.Max(2, corners.Length));
        for (int i = 0; i < corners.Length; i++) small[i] = (ushort)corners[i];
        gl.NamedBufferData<ushort>(indices.Name, small.AsSpan(0, Math.Max(2, corners.Length)), BufferUsageARB.DynamicDraw);
        ArrayPool<ushort>.Shared.Return(small);
    }

    private static int CountOf(Mesh mesh, VertexInput input) => input switch
    {
        VertexInput.Position => mesh.VertexCount,
        VertexInput.Normal => mesh.Normals.Length,
        VertexInput.Tangent => mesh.Tangents.Length,
        VertexInput.Color => mesh.Colors.Length,
        _ => mesh.GetUvs(input - VertexInput.Uv0).Length,
    };
}
