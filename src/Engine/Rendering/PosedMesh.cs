using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>A mesh in the pose of one renderer: places and directions of its own, everything else shared with the mesh at rest.</summary>
internal sealed class PosedMesh
{
    private VertexArray? array;
    private MeshBuffers? shared;
    private int sharedVersion;

    /// <summary>The refresh of the world for which the pose was last worked out.</summary>
    public int Refresh { get; set; }

    /// <summary>For each bone, what takes the mesh at rest to where the bone carries it, in the renderer's own space.</summary>
    public Matrix4x4[] Bones { get; set; } = [];

    /// <summary>Room on the device for the vertices of this frame.</summary>
    public nint Positions { get; private set; }

    public nint Normals { get; private set; }

    public nint Tangents { get; private set; }

    public VertexArray Array => array!;

    /// <summary>Takes room for the pose and points the device to it.</summary>
    public void Open(Mesh mesh)
    {
        array ??= new VertexArray();
        var buffers = MeshBuffers.Of(mesh);
        if (shared != buffers || sharedVersion != mesh.Version)
        {
            (shared, sharedVersion) = (buffers, mesh.Version);
            buffers.Share(array, VertexInput.Color);
        }

        Positions = Take(VertexInput.Position, mesh.VertexCount, 12);
        Normals = Take(VertexInput.Normal, mesh.Normals.Length, 12);
        Tangents = Take(VertexInput.Tangent, mesh.Tangents.Length, 16);
    }

    public void Free()
    {
        array?.Free();
        array = null;
    }

    private nint Take(VertexInput input, int count, int size)
    {
        if (count == 0)
        {
            array!.SetInput(input, 0, -1, size);
            return 0;
        }

        var slice = StreamBuffer.Take(count * size, out nint memory);
        array!.SetInput(input, slice.Buffer, slice.Offset, size);
        return memory;
    }
}
