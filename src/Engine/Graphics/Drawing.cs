using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>Puts a mesh on the current target with a material: the last step of every draw.</summary>
internal static class Drawing
{
    private const uint GlobalSlot = 0, MaterialSlot = 1, ViewSlot = 2;
    private const uint RecordSlot = 3, InstanceSlot = 4;

    private static int frame;
    private static int globalsFrame = -1;

    /// <summary>Shows surfaces inside out, for cameras that see the scene in a mirror.</summary>
    public static bool InvertCulling { get; set; }

    public static void EndFrame()
    {
        StreamBuffer.EndFrame();
        RenderTexturePool.FreeUnused();
        GraphicsDevice.FreeAbandoned();
        frame++;
    }

    /// <summary>What shaders see as the view from here on.</summary>
    public static void SetView(in Matrix4x4 view, in Matrix4x4 projection)
    {
        Matrix4x4.Invert(view, out var eye);
        ReadOnlySpan<Matrix4x4> matrices = [view, projection, view * projection];
        var slice = StreamBuffer.Take((3 * 64) + 16, out Span<byte> memory);
        System.Runtime.InteropServices.MemoryMarshal.AsBytes(matrices).CopyTo(memory);
        System.Runtime.InteropServices.MemoryMarshal.Write(memory[(3 * 64)..], new Vector4(eye.Translation, 1));
        RenderState.BindUniforms(ViewSlot, slice);
    }

    /// <summary>The records of the objects that the next draws refer to by number.</summary>
    public static void SetRecords(in BufferSlice records) => RenderState.BindStorage(RecordSlot, records);

    public static void SetInstanceValues(in BufferSlice values) => RenderState.BindStorage(InstanceSlot, values);

    /// <summary>Takes up a material's pass. False when there is nothing to draw with.</summary>
    public static bool Use(Material material, int pass, MaterialBlock? own, bool mirrored)
    {
        var binding = material.Binding;
        var program = binding.Prepare(pass, out var state);
        if (program is null) return material.Shader != BuiltInShaders.Missing && Use(BuiltInShaders.MissingMaterial, 0, null, mirrored);

        RenderState.UseProgram(program.Name);
        RenderState.Apply(state, mirrored != InvertCulling);
        RenderState.BindUniforms(GlobalSlot, GlobalValues.Ready(ShaderGlobals.Values, ShaderGlobals.Keywords, globalsFrame != frame));
        RenderState.BindUniforms(MaterialSlot, own is null ? binding.Values(frame) : binding.Write(own));
        globalsFrame = frame;
        foreach (var slot in program.Textures) RenderState.BindTexture(slot.Place, FindTexture(slot, material, own));
        foreach (var slot in program.Buffers)
            if (FindBuffer(slot.Id, material, own) is { } buffer) RenderState.BindStorage((uint)slot.Place, buffer.Slice);
        return true;
    }

    /// <summary>Draws instances whose records are named by the numbers from a place on.</summary>
    public static unsafe void Draw(Mesh mesh, int subMesh, in BufferSlice numbers, int first, int count)
    {
        var buffers = MeshBuffers.Of(mesh);
        var part = mesh.SubMeshes[subMesh];
        buffers.Bind(numbers.Buffer);
        GraphicsDevice.Gl.DrawElementsInstancedBaseVertexBaseInstance(Topology(part), (uint)part.Count, buffers.IndexType,
            (void*)(part.Start * buffers.IndexSize), (uint)count, part.BaseVertex, (uint)((numbers.Offset / sizeof(uint)) + first));
    }

    public static PrimitiveType Topology(in SubMesh part) => part.Topology switch
    {
        MeshTopology.Lines => PrimitiveType.Lines,
        MeshTopology.LineStrip => PrimitiveType.LineStrip,
        MeshTopology.Points => PrimitiveType.Points,
        _ => PrimitiveType.Triangles,
    };

    private static uint FindTexture(in ResourceSlot slot, Material material, MaterialBlock? own)
    {
        var texture = own?.GetTexture(slot.Id) ?? material.Values.GetTexture(slot.Id) ?? ShaderGlobals.Values.GetTexture(slot.Id);
        if (texture is not null && texture.Ready() is not 0 and var name) return name;
        return DefaultTextures.Get(slot);
    }

    private static GraphicsBuffer? FindBuffer(PropertyId id, Material material, MaterialBlock? own) =>
        own?.GetBuffer(id) ?? material.Values.GetBuffer(id) ?? ShaderGlobals.Values.GetBuffer(id);
}
