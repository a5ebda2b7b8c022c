using System.Runtime.InteropServices;

namespace Engine.Graphics;

/// <summary>A list of rendering commands, recorded once and executed any number of times.</summary>
/// <remarks>Recording allocates only while the list grows.</remarks>
public sealed class CommandBuffer(string name)
{
    private readonly List<Command> commands = [];
    private readonly List<float> numbers = [];
    private readonly MaterialBlockPool blocks = new();

    public CommandBuffer()
        : this("")
    {
    }

    internal struct Command
    {
        public CommandKind Kind;
        public PropertyId Id;
        public RenderTarget Source;
        public RenderTarget Target;

        /// <summary>The mesh, compute program or keyword of the command.</summary>
        public object? Subject;
        public Material? Material;
        public MaterialBlock? Block;
        public GraphicsBuffer? Buffer;
        public RenderTextureDescription Description;
        public ValueKind ValueKind;

        /// <summary>The first of three integer arguments, whose meaning depends on <see cref="Kind"/>.</summary>
        public int First;
        public int Second;
        public int Third;
        public bool Flag;
        public int NumbersStart;
        public int NumbersLength;
    }

    public string Name { get; set; } = name;

    public int Count => commands.Count;

    internal ReadOnlySpan<Command> Commands => CollectionsMarshal.AsSpan(commands);

    public void Clear()
    {
        commands.Clear();
        numbers.Clear();
        blocks.Reset();
    }

    // ---- Targets ---------------------------------------------------------------------------------------------

    /// <summary>Rents a render target from the pool. Commands (not shaders) refer to it by name until <see cref="ReleaseTemporary"/>.</summary>
    public void GetTemporary(PropertyId id, RenderTextureDescription description, TextureFilter filter = TextureFilter.Bilinear) =>
        Add(new Command { Kind = CommandKind.GetTemporary, Id = id, Description = description, First = (int)filter });

    public void ReleaseTemporary(PropertyId id) => Add(new Command { Kind = CommandKind.ReleaseTemporary, Id = id });

    /// <summary>Sets a render target, with its own depth buffer if it has one.</summary>
    public void SetRenderTarget(RenderTarget target, LoadAction load = LoadAction.Load, StoreAction store = StoreAction.Store) =>
        SetRenderTargets([target], target, load, store, load, store);

    /// <summary>Sets separate render targets for colour and depth.</summary>
    public void SetRenderTarget(RenderTarget color, RenderTarget depth, LoadAction colorLoad = LoadAction.Load, StoreAction colorStore = StoreAction.Store,
        LoadAction depthLoad = LoadAction.Load, StoreAction depthStore = StoreAction.Store) =>
        SetRenderTargets([color], depth, colorLoad, colorStore, depthLoad, depthStore);

    /// <summary>Sets up to four colour targets (multiple render targets).</summary>
    public void SetRenderTargets(ReadOnlySpan<RenderTarget> colors, RenderTarget depth, LoadAction colorLoad = LoadAction.Load,
        StoreAction colorStore = StoreAction.Store, LoadAction depthLoad = LoadAction.Load, StoreAction depthStore = StoreAction.Store)
    {
        foreach (var color in colors) Add(new Command { Kind = CommandKind.AddColorTarget, Source = color });
        int unused = (colorLoad == LoadAction.DontCare ? 1 : 0) | (depthLoad == LoadAction.DontCare ? 2 : 0)
            | (colorStore == StoreAction.DontCare ? 4 : 0) | (depthStore == StoreAction.DontCare ? 8 : 0);
        Add(new Command { Kind = CommandKind.SetTargets, Source = depth, First = unused });
    }

    public void ClearTarget(bool depth, bool color, Color background, float depthValue = 1) =>
        AddNumbers(new Command { Kind = CommandKind.Clear, First = depth ? 1 : 0, Second = color ? 1 : 0 }, [background.R, background.G, background.B, background.A, depthValue]);

    /// <summary>Sets the region of the target to draw into, in pixels from its lower left corner.</summary>
    public void SetViewport(Rect area) => AddNumbers(new Command { Kind = CommandKind.SetViewport }, [area.X, area.Y, area.Width, area.Height]);

    /// <summary>Restricts drawing to a region, in pixels from the target's lower left corner, until the next target is set.</summary>
    public void EnableScissor(Rect area) => AddNumbers(new Command { Kind = CommandKind.SetScissor }, [area.X, area.Y, area.Width, area.Height]);

    public void DisableScissor() => Add(new Command { Kind = CommandKind.DisableScissor });

    /// <summary>Draws a texture over a whole target with a material.</summary>
    /// <param name="material">If it is null, the texture is copied.</param>
    public void Blit(RenderTarget source, RenderTarget target, Material? material = null, int pass = 0) =>
        Add(new Command { Kind = CommandKind.Blit, Source = source, Target = target, Material = material, First = pass });

    /// <summary>Copies a whole render target, scaled, to a region of another target. The region is in pixels from the lower left corner.</summary>
    /// <remarks>Usually faster than <see cref="Blit"/>.</remarks>
    public void Show(RenderTarget source, RenderTarget target, Rect area) =>
        AddNumbers(new Command { Kind = CommandKind.Show, Source = source, Target = target }, [area.X, area.Y, area.Width, area.Height]);

    /// <summary>Has the mipmaps of a render target regenerated before it is next read. Setting it as a target does the same.</summary>
    public void GenerateMips(RenderTarget target) => Add(new Command { Kind = CommandKind.GenerateMips, Source = target });

    // ---- Shader globals --------------------------------------------------------------------------------------

    public void SetViewProjection(in Matrix4x4 view, in Matrix4x4 projection) =>
        AddNumbers(new Command { Kind = CommandKind.SetMatrices }, MemoryMarshal.Cast<Matrix4x4, float>([view, projection]));

    /// <summary>Sets whether front and back faces are swapped in the following draws, as a mirrored camera needs.</summary>
    public void SetInvertedCulling(bool inverted) => Add(new Command { Kind = CommandKind.SetInvertedCulling, Flag = inverted });

    public void SetGlobalFloat(PropertyId id, float value) => AddGlobal(id, ValueKind.Float, [value]);

    public void SetGlobalInt(PropertyId id, int value) => AddGlobal(id, ValueKind.Int, [BitConverter.Int32BitsToSingle(value)]);

    public void SetGlobalVector(PropertyId id, Vector4 value) => AddGlobal(id, ValueKind.Vector, MemoryMarshal.Cast<Vector4, float>([value]));

    public void SetGlobalColor(PropertyId id, Color value) => AddGlobal(id, ValueKind.Color, MemoryMarshal.Cast<Color, float>([value]));

    public void SetGlobalMatrix(PropertyId id, in Matrix4x4 value) => AddGlobal(id, ValueKind.Matrix, MemoryMarshal.Cast<Matrix4x4, float>([value]));

    public void SetGlobalVectors(PropertyId id, ReadOnlySpan<Vector4> values) => AddGlobal(id, ValueKind.Vector, MemoryMarshal.Cast<Vector4, float>(values));

    public void SetGlobalMatrices(PropertyId id, ReadOnlySpan<Matrix4x4> values) => AddGlobal(id, ValueKind.Matrix, MemoryMarshal.Cast<Matrix4x4, float>(values));

    public void SetGlobalTexture(PropertyId id, RenderTarget texture) => Add(new Command { Kind = CommandKind.SetGlobalTexture, Id = id, Source = texture });

    public void SetGlobalBuffer(PropertyId id, GraphicsBuffer buffer) => Add(new Command { Kind = CommandKind.SetGlobalBuffer, Id = id, Buffer = buffer });

    public void SetKeyword(string keyword, bool on) => Add(new Command { Kind = CommandKind.SetKeyword, Subject = keyword, Flag = on });

    // ---- Drawing ---------------------------------------------------------------------------------------------

    /// <param name="pass">The index of the material's pass, or -1 for all.</param>
    public void DrawMesh(Mesh mesh, in Matrix4x4 matrix, Material material, int subMesh = 0, int pass = -1, MaterialBlock? block = null) =>
        AddNumbers(new Command { Kind = CommandKind.DrawMesh, Subject = mesh, Material = material, First = subMesh, Second = pass, Block = blocks.Keep(block) },
            MemoryMarshal.Cast<Matrix4x4, float>([matrix]));

    /// <summary>Draws a mesh once for each matrix (instancing). Arrays in the block contain the values of each instance.</summary>
    public void DrawInstanced(Mesh mesh, int subMesh, Material material, int pass, ReadOnlySpan<Matrix4x4> matrices, MaterialBlock? block = null) =>
        AddNumbers(new Command { Kind = CommandKind.DrawInstanced, Subject = mesh, Material = material, First = subMesh, Second = pass, Block = blocks.Keep(block) },
            MemoryMarshal.Cast<Matrix4x4, float>(matrices));

    /// <summary>Draws a mesh, with its index range and number of instances read from a GPU buffer (indirect drawing).</summary>
    /// <param name="subMesh">Only determines whether the indices form triangles, lines or points.</param>
    /// <param name="arguments">Five integers: index count, instance count, first index, base vertex, first instance.</param>
    /// <param name="offset">The offset of the arguments in the buffer, in bytes.</param>
    public void DrawIndirect(Mesh mesh, int subMesh, Material material, int pass, GraphicsBuffer arguments, int offset = 0, MaterialBlock? block = null) =>
        Add(new Command
        {
            Kind = CommandKind.DrawIndirect,
            Subject = mesh,
            Material = material,
            First = subMesh,
            Second = pass,
            Third = offset,
            Buffer = arguments,
            Block = blocks.Keep(block),
        });

    // ---- Compute shaders -------------------------------------------------------------------------------------

    public void SetComputeFloat(ComputeProgram program, PropertyId id, float value) => AddCompute(program, id, ValueKind.Float, [value]);

    public void SetComputeVector(ComputeProgram program, PropertyId id, Vector4 value) =>
        AddCompute(program, id, ValueKind.Vector, MemoryMarshal.Cast<Vector4, float>([value]));

    public void SetComputeMatrix(ComputeProgram program, PropertyId id, in Matrix4x4 value) =>
        AddCompute(program, id, ValueKind.Matrix, MemoryMarshal.Cast<Matrix4x4, float>([value]));

    public void SetComputeTexture(ComputeProgram program, PropertyId id, RenderTarget texture) =>
        Add(new Command { Kind = CommandKind.SetComputeTexture, Subject = program, Id = id, Source = texture });

    public void SetComputeBuffer(ComputeProgram program, PropertyId id, GraphicsBuffer buffer) =>
        Add(new Command { Kind = CommandKind.SetComputeBuffer, Subject = program, Id = id, Buffer = buffer });

    /// <summary>Runs a kernel of a compute shader with a number of thread groups along each axis.</summary>
    public void Dispatch(ComputeProgram program, int kernel, int x, int y, int z) =>
        AddNumbers(new Command { Kind = CommandKind.Dispatch, Subject = program, First = kernel }, [x, y, z]);

    // ----------------------------------------------------------------------------------------------------------

    internal ReadOnlySpan<float> NumbersOf(in Command command) => CollectionsMarshal.AsSpan(numbers).Slice(command.NumbersStart, command.NumbersLength);

    private void Add(in Command command) => commands.Add(command);

    private void AddNumbers(Command command, ReadOnlySpan<float> values)
    {
        command.NumbersStart = numbers.Count;
        command.NumbersLength = values.Length;
        numbers.AddRange(values);
        commands.Add(command);
    }

    private void AddGlobal(PropertyId id, ValueKind kind, ReadOnlySpan<float> values) =>
        AddNumbers(new Command { Kind = CommandKind.SetGlobalNumbers, Id = id, ValueKind = kind }, values);

    private void AddCompute(ComputeProgram program, PropertyId id, ValueKind kind, ReadOnlySpan<float> values) =>
        AddNumbers(new Command { Kind = CommandKind.SetComputeNumbers, Subject = program, Id = id, ValueKind = kind }, values);
}
