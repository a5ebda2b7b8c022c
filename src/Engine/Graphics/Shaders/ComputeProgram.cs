using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>A compute shader: kernels that read and write textures and buffers on the GPU.</summary>
/// <remarks>
/// Written like a shader, with a <c>kernel NAME X Y Z</c> instead of each pass: X, Y and Z are the size of a thread group. Textures
/// that a kernel writes are properties of the kind <c>image</c>, with their format as in GLSL.
/// </remarks>
public sealed class ComputeProgram : EngineObject
{
    private readonly ShaderSource source;
    private readonly MaterialLayout layout;
    private readonly Kernel?[] kernels;
    private readonly bool[] compiled;

    private ComputeProgram(string name, ShaderSource source)
    {
        Name = name;
        this.source = source;
        layout = new MaterialLayout(source.Properties);
        kernels = new Kernel?[source.Passes.Count];
        compiled = new bool[kernels.Length];
    }

    /// <summary>A compiled kernel of a compute shader, with the textures, images and buffers to bind for it.</summary>
    internal sealed record Kernel(GlHandle Handle, ResourceSlot[] Textures, ResourceSlot[] Images, ResourceSlot[] Buffers);

    internal MaterialBlock Values { get; } = new();

    internal MaterialLayout Layout => layout;

    /// <summary>Parses a compute shader.</summary>
    /// <param name="include">Returns the text of an include file, or null when there is none.</param>
    public static ComputeProgram Parse(string name, string text, Func<string, string?> include) =>
        new(name, ShaderParser.Parse(name, text, file => BuiltInShaders.ReadInclude(file) ?? include(file)));

    /// <summary>Returns the index of a kernel, or -1.</summary>
    public int FindKernel(string name) => source.Passes.FindIndex(pass => pass.Tag == name);

    public void SetFloat(PropertyId id, float value) => Values.SetFloat(id, value);

    public void SetInt(PropertyId id, int value) => Values.SetInt(id, value);

    public void SetVector(PropertyId id, Vector4 value) => Values.SetVector(id, value);

    public void SetMatrix(PropertyId id, in Matrix4x4 value) => Values.SetMatrix(id, value);

    public void SetTexture(PropertyId id, Texture? value) => Values.SetTexture(id, value);

    public void SetBuffer(PropertyId id, GraphicsBuffer? value) => Values.SetBuffer(id, value);

    /// <summary>Runs a kernel with a number of thread groups along each axis.</summary>
    public void Dispatch(int kernel, int x, int y, int z) => ComputeRunner.Dispatch(this, kernel, x, y, z);

    /// <summary>Returns a kernel, compiled on first use; null if the index is invalid or the kernel doesn't compile.</summary>
    internal Kernel? GetKernel(int index)
    {
        if (index < 0 || index >= kernels.Length) return null;
        if (!compiled[index]) kernels[index] = Compile(source.Passes[index]);
        compiled[index] = true;
        return kernels[index];
    }

    private Kernel? Compile(PassSource pass)
    {
        var globals = pass.Fragment.Globals.Distinct().OrderBy(value => value.Start).ToArray();
        var code = new System.Text.StringBuilder("#version 450 core\n#define COMPUTE 1\n").Append(pass.GroupSize);
        ShaderCode.Declare(code, source.Properties, layout, globals, pass.Fragment);
        ShaderCode.Add(code, pass.Fragment);

        string title = $"Compute program {Name}, kernel {pass.Tag}";
        if (ShaderCode.Link(title, isTrial: false, ShaderCode.Compile(title, ShaderType.ComputeShader, code.ToString(), pass.Fragment)) is not { } handle) return null;
        return new Kernel(handle, ShaderCode.FindTextures(handle.Name, source.Properties, globals),
            ShaderCode.FindImages(source.Properties), ShaderCode.FindBuffers(source.Properties));
    }

    protected override void Release()
    {
        foreach (var kernel in kernels) kernel?.Handle.Free();
    }
}
