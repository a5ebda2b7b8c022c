using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>The skinned vertices of one renderer. All other vertex data is shared with the mesh.</summary>
internal sealed class PosedMesh
{
    private MeshBuffers? shared;
    private int sharedVersion;

    /// <summary>The <see cref="RenderWorld.RefreshCount"/> for which the pose was last computed.</summary>
    private int refresh;

    public VertexArray Array => field ??= new VertexArray();

    /// <summary>The number of posed vertices, which are the first ones of the mesh.</summary>
    public int Count { get; private set; }

    /// <summary>For each bone the skinning matrix: from the bind pose to the current pose, in the renderer's local space.</summary>
    public Matrix4x4[] Bones { get; private set; } = [];

    /// <summary>The address of the mapped GPU memory for this frame's vertices.</summary>
    public nint Positions { get; private set; }

    public nint Normals { get; private set; }

    public nint Tangents { get; private set; }

    public void MakeRoom(int bones)
    {
        if (Bones.Length != bones) Bones = new Matrix4x4[bones];
    }

    /// <summary>Allocates GPU memory for a new pose. False when the current one is up to date and has enough vertices.</summary>
    /// <param name="count">The number of vertices needed, counted from the first one.</param>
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

    /// <summary>Allocates GPU memory for a vertex attribute, and returns its address. Without vertices it returns 0, and shaders read a neutral
    /// value.</summary>
    /// <param name="size">The bytes per vertex.</param>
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
