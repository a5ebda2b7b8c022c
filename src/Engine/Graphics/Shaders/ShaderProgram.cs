using System.Text;
using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>A pass, compiled for one set of its keywords.</summary>
internal sealed class ShaderProgram
{
    private readonly GlHandle handle;

    private ShaderProgram(GlHandle handle, ResourceSlot[] textures, ResourceSlot[] buffers)
    {
        this.handle = handle;
        Textures = textures;
        Buffers = buffers;
    }

    public uint Name => handle.Name;

    public ResourceSlot[] Textures { get; }

    public ResourceSlot[] Buffers { get; }

    /// <summary>Whether the device has drawn with it, and so has it ready.</summary>
    public bool WasDrawn { get; set; }

    /// <summary>Compiles a program; a failure is logged and gives null.</summary>
    public static ShaderProgram? Compile(ShaderPass pass, ulong keywords)
    {
        string name = $"Shader {pass.Shader.Name}, pass {pass.Tag}";
        var (vertex, fragment) = CompileStages(name, pass, keywords, pass.CarriedValues);
        bool mayCarryTooMuch = pass.CarriedValues.Length > 0 && vertex != 0 && fragment != 0;
        var linked = ShaderCode.Link(mayCarryTooMuch ? null : name, vertex, fragment);
        if (linked is null && mayCarryTooMuch)
        {
            // Vertices can carry only so much. Without it, pixels read the values for themselves.
            (vertex, fragment) = CompileStages(name, pass, keywords, []);
            linked = ShaderCode.Link(name, vertex, fragment);
        }

        if (linked is not { } handle) return null;
        var properties = pass.Shader.Properties;
        return new ShaderProgram(handle, ShaderCode.FindTextures(handle.Name, properties, pass.Globals), ShaderCode.FindBuffers(properties));
    }

    public void Free() => handle.Free();

    private static (uint Vertex, uint Fragment) CompileStages(string name, ShaderPass pass, ulong keywords, (string Type, string Name)[] carried) =>
        (ShaderCode.Compile(name, ShaderType.VertexShader, Write(pass, "VERTEX", pass.Vertex, keywords, carried), pass.Vertex),
        ShaderCode.Compile(name, ShaderType.FragmentShader, Write(pass, "FRAGMENT", pass.Fragment, keywords, carried), pass.Fragment));

    private static string Write(ShaderPass pass, string stage, StageSource source, ulong keywords, (string Type, string Name)[] carried)
    {
        var code = new StringBuilder("#version 450 core\n#define ").Append(stage).Append(" 1\n");
        for (int i = 0; i < pass.Variants.Count; i++)
            if ((keywords & (1ul << i)) != 0) code.Append("#define ").Append(pass.Variants[i]).Append(" 1\n");

        code.Append(BuiltInShaders.ReadInclude("Core"));
        ShaderCode.Declare(code, pass.Shader.Properties, pass.Shader.Layout, pass.Globals, source);
        CarriedValues.Declare(code, carried, forPixels: stage == "FRAGMENT");
        ShaderCode.Add(code, source);
        if (stage == "VERTEX") code.Append(BuiltInShaders.ReadInclude("VertexEnd"));
        return code.ToString();
    }
}
