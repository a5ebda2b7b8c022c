using System.Buffers;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>What a vertex shader can read of each vertex, by its place in the shader.</summary>
internal enum VertexInput
{
    Position = 0,
    Normal = 1,
    Tangent = 2,
    Color = 3,
    Uv0 = 4,
    Uv1 = 5,
    Uv2 = 6,

    /// <summary>The numbers of the <see cref="ObjectRecord"/>, the same for all vertices of an instance. The rest of it follows.</summary>
    Object = 7,
}

/// <summary>A mesh on the device: its lists one after the other in a buffer, its corners in a second.</summary>
internal sealed unsafe class MeshBuffers
{
    private static readonly int[] sizes = [12, 12, 16, 4, 8, 8, 8];

    private readonly GlHandle vertices = new(GlKind.Buffer, GraphicsDevice.Gl.CreateBuffer());
    private readonly GlHandle indices = new(GlKind.Buffer, GraphicsDevice.Gl.CreateBuffer());
    private readonly VertexArray array = new();

    /// <summary>Where each list begins in the buffer; -1 for one that the mesh lacks.</summary>
    private readonly int[] starts = new int[(int)VertexInput.Object];

    public DrawElementsType IndexType { get; private set; }

    public int IndexSize => IndexType == DrawElementsType.UnsignedShort ? sizeof(ushort) : sizeof(uint);

    /// <summary>The mesh on the device, brought up to date.</summary>
    public static MeshBuffers Of(Mesh mesh)
    {
        var buffers = mesh.Buffers ??= new MeshBuffers();
        if ((mesh.Changes & MeshParts.Vertices) != 0) buffers.UploadVertices(mesh);
        else buffers.UploadChanges(mesh);
        if ((mesh.Changes & (MeshParts.Vertices | MeshParts.Indices)) != 0) buffers.UploadIndices(mesh);
        mesh.Changes &= MeshParts.Bounds;
        return buffers;
    }

    /// <summary>Readies the mesh for drawing, with the buffer that holds the records of the instances.</summary>
    public void Bind(uint records) => array.Bind(records);

    /// <summary>The same with one record for all instances.</summary>
    public void BindOne(in BufferSlice record) => array.Bind(record);

    /// <summary>Lets another vertex array read the inputs from the given one on.</summary>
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

        // A new store each time: the device may still be drawing with the old one.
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
        if ((mesh.Changes & MeshParts.SomePlaces) != 0) Copy(VertexInput.Position, mesh.Vertices[mesh.MovedVertices.First..mesh.MovedVertices.End], mesh.MovedVertices.First);
        if ((mesh.Changes & MeshParts.SomeVertices) == 0) return;
        var (first, end) = mesh.ChangedVertices;
        Copy(VertexInput.Position, mesh.Vertices[first..end], first);
        Copy(VertexInput.Normal, mesh.Normals[first..end], first);
        Copy(VertexInput.Tangent, mesh.Tangents[first..end], first);
        Copy(VertexInput.Color, mesh.Colors[first..end], first);
        for (int channel = 0; channel < Mesh.UvChannels; channel++) Copy(VertexInput.Uv0 + channel, mesh.GetUvs(channel)[first..end], first);
    }

    /// <summary>Copies on the device, behind the draws that still read what was there.</summary>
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
