using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>Issues the draw calls: binds material, mesh and object data, and draws into the current target.</summary>
internal static class Drawing
{
    private const uint GlobalSlot = 0, MaterialSlot = 1, ViewSlot = 2;
    private const uint InstanceSlot = 4;

    /// <summary>The number of drawn indices after which the commands for a software renderer are flushed, so that it starts on them early.</summary>
    private const int IndicesPerFlush = 100_000;

    private static int pendingIndices;
    private static int globalsFrame = -1;

    /// <summary>The number of frames rendered so far.</summary>
    public static int Frame { get; private set; }

    /// <summary>Whether front and back faces are swapped, for cameras that render a mirrored scene.</summary>
    public static bool InvertCulling { get; set; }

    /// <summary>The buffer with the matrices of the current view, valid only within the frame. Setting it binds it for the following draws.</summary>
    public static BufferSlice View
    {
        get;
        set
        {
            field = value;
            if (value.Buffer != 0) RenderState.BindUniforms(ViewSlot, value);
        }
    }

    public static void EndFrame()
    {
        if (!GraphicsDevice.IsReady) return;
        StreamBuffer.EndFrame();
        RenderTexturePool.FreeUnused();
        GraphicsDevice.FreeAbandoned();
        Frame++;
    }

    /// <summary>Sets the view and projection matrices for the following draws.</summary>
    public static void SetView(in Matrix4x4 view, in Matrix4x4 projection)
    {
        Matrix4x4.Invert(view, out var eye);
        ReadOnlySpan<Matrix4x4> matrices = [view, projection, view * projection];
        var slice = StreamBuffer.Take((3 * 64) + 16, out Span<byte> memory);
        MemoryMarshal.AsBytes(matrices).CopyTo(memory);
        MemoryMarshal.Write(memory[(3 * 64)..], new Vector4(eye.Translation, 1));
        View = slice;
    }

    /// <summary>Binds the per-instance values for the following draws, see <see cref="MaterialLayout.WriteInstances"/>.</summary>
    public static void SetInstanceValues(in BufferSlice values) => RenderState.BindStorage(InstanceSlot, values);

    public static void BindGlobals()
    {
        RenderState.BindUniforms(GlobalSlot, GlobalValues.Ready(globalsFrame != Frame));
        globalsFrame = Frame;
    }

    /// <summary>
    /// Binds a pass of a material for the following draws. A pass that doesn't compile draws in pink. Returns false if the draw must be skipped, as
    /// most are during a <see cref="ShaderWarmUp"/>.
    /// </summary>
    /// <param name="own">Values that override those of the material.</param>
    /// <param name="mirrored">Whether the matrices mirror the objects, which swaps front and back faces.</param>
    /// <param name="needed">The optional parts of the shader that the objects need.</param>
    public static bool BindPass(Material material, int pass, MaterialBlock? own, bool mirrored, ShaderFeatures needed = ShaderFeatures.AdditionalLights)
    {
        var binding = material.Binding;
        var program = binding.Prepare(pass, needed, out var state);
        if (program is null) return material != BuiltInShaders.MissingMaterial && BindPass(BuiltInShaders.MissingMaterial, 0, null, mirrored);

        if (ShaderWarmUp.IsRunning && !ShaderWarmUp.ClaimDraw(program)) return false;
        program.WasDrawn = true;
        RenderState.UseProgram(program.Name);
        RenderState.Apply(state, mirrored != InvertCulling);
        BindGlobals();
        RenderState.BindUniforms(MaterialSlot, own is null ? binding.Values(Frame) : material.Shader.Layout.Write(material.Values, own, material.KeywordSet));
        foreach (var slot in program.Textures) RenderState.BindTexture(slot.Place, FindTexture(slot, material.Values, own));
        foreach (var slot in program.Buffers)
        {
            var buffer = own?.GetBuffer(slot.Id) ?? material.Values.GetBuffer(slot.Id) ?? ShaderGlobals.Values.GetBuffer(slot.Id);
            if (buffer is not null) RenderState.BindStorage((uint)slot.Place, buffer.Slice);
        }

        return true;
    }

    /// <summary>Draws a submesh once for each object record of a range.</summary>
    /// <param name="posed">Replaces the mesh's own vertex array, for vertices that come from another buffer.</param>
    /// <param name="detail">The level of detail: selects the submesh's reduced triangles.</param>
    internal static void Draw(Mesh mesh, int subMesh, in BufferSlice objects, int first, int count, VertexArray? posed = null, MeshDetail detail = MeshDetail.All)
    {
        var buffers = MeshBuffers.Of(mesh);
        var part = mesh.SubMeshes[subMesh].In(detail);
        if (posed is null) buffers.Bind(objects.Buffer);
        else posed.Bind(objects.Buffer);
        Draw(Topology(part), buffers.IndexType, part.Start * buffers.IndexSize, part.Count, part.BaseVertex, objects, first, count);
    }

    /// <summary>Draws triangles that belong to no mesh, as a single object.</summary>
    /// <param name="indices">The indices, 4 bytes each.</param>
    /// <param name="record">The index of the object's record in <paramref name="objects"/>.</param>
    internal static void Draw(VertexArray vertices, in BufferSlice indices, in BufferSlice objects, int record)
    {
        vertices.Bind(objects.Buffer);
        Draw(PrimitiveType.Triangles, DrawElementsType.UnsignedInt, indices.Offset, indices.Size / sizeof(uint), 0, objects, record, 1);
    }

    private static unsafe void Draw(PrimitiveType topology, DrawElementsType indexType, int start, int indexCount, int baseVertex, in BufferSlice objects, int first, int count)
    {
        GraphicsDevice.Gl.DrawElementsInstancedBaseVertexBaseInstance(topology, (uint)indexCount, indexType, (void*)start, (uint)count, baseVertex,
            (uint)((objects.Offset / ObjectRecord.Size) + first));
        if (!GraphicsDevice.IsSoftware || (pendingIndices += indexCount * count) < IndicesPerFlush) return;
        pendingIndices = 0;
        GraphicsDevice.Gl.Flush();
    }

    /// <summary>Indirect drawing, see <see cref="CommandBuffer.DrawIndirect"/>. All instances share one object record.</summary>
    /// <param name="offset">The offset of the arguments in the buffer, in bytes.</param>
    public static unsafe void DrawIndirect(Mesh mesh, int subMesh, in BufferSlice record, GraphicsBuffer arguments, int offset)
    {
        var buffers = MeshBuffers.Of(mesh);
        buffers.BindOne(record);
        var gl = GraphicsDevice.Gl;
        gl.BindBuffer(BufferTargetARB.DrawIndirectBuffer, arguments.Slice.Buffer);
        gl.DrawElementsIndirect(Topology(mesh.SubMeshes[subMesh]), buffers.IndexType, (void*)offset);
    }

    public static uint FindTexture(in ResourceSlot slot, MaterialBlock material, MaterialBlock? own)
    {
        var texture = own?.GetTexture(slot.Id) ?? material.GetTexture(slot.Id) ?? ShaderGlobals.Values.GetTexture(slot.Id);
        return texture is not null && texture.Ready() is not 0 and var name ? name : DefaultTextures.Get(slot);
    }

    private static PrimitiveType Topology(in SubMesh part) => part.Topology switch
    {
        MeshTopology.Lines => PrimitiveType.Lines,
        MeshTopology.LineStrip => PrimitiveType.LineStrip,
        MeshTopology.Points => PrimitiveType.Points,
        _ => PrimitiveType.Triangles,
    };
}
