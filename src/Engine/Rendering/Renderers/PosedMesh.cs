using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>A mesh in the pose of one renderer: places and directions of its own, everything else shared with the mesh at rest.</summary>
internal sealed class PosedMesh
{
    private MeshBuffers? shared;
    private int sharedVersion;

    /// <summary>The refresh of the world for which the pose was last begun.</summary>
    private int refresh;

    public VertexArray Array => field ??= new VertexArray();

    /// <summary>How many vertices stand in it, from the first on.</summary>
    public int Count { get; private set; }

    /// <summary>For each bone, what takes the mesh at rest to where the bone carries it, in the renderer's own space.</summary>
    public Matrix4x4[] Bones { get; private set; } = [];

    /// <summary>Room on the device for the vertices of this frame.</summary>
    public nint Positions { get; private set; }

    public nint Normals { get; private set; }

    public nint Tangents { get; private set; }

    public void MakeRoom(int bones)
    {
        if (Bones.Length != bones) Bones = new Matrix4x4[bones];
    }

    /// <summary>Takes room for a new pose, and points the device to it. False when this picture has one already that shows enough of the mesh as it is.</summary>
    /// <param name="count">How many vertices are wanted, from the first on.</param>
    public bool Begin(Mesh mesh, int count)
    {
        var buffers = MeshBuffers.Of(mesh);
        bool isKnown = shared == buffers && sharedVersion == mesh.Version;
        if (isKnown && refresh == RenderWorld.RefreshCount && Count >= count) return false;
        (refresh, Count) = (RenderWorld.RefreshCount, count);
        MakeRoom(mesh.BoneCount);
        if (!isKnown)
        {
            (shared, sharedVersion) = (buffers, mesh.Version);
            buffers.Share(Array, VertexInput.Color);
        }

        Positions = Take(VertexInput.Position, count, 12);
        Normals = Take(VertexInput.Normal, mesh.Normals.IsEmpty ? 0 : count, 12);
        Tangents = Take(VertexInput.Tangent, mesh.Tangents.IsEmpty ? 0 : count, 16);
        return true;
    }

    /// <summary>Takes room for one list of the vertices. The address is 0 for an empty one, which shaders then read as neutral.</summary>
    private nint Take(VertexInput input, int count, int size)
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
