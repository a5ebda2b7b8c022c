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
        uint vertex = ShaderCode.Compile(name, ShaderType.VertexShader, Write(pass, "VERTEX", pass.Vertex, keywords), pass.Vertex);
        uint fragment = ShaderCode.Compile(name, ShaderType.FragmentShader, Write(pass, "FRAGMENT", pass.Fragment, keywords), pass.Fragment);
        if (ShaderCode.Link(name, vertex, fragment) is not { } handle) return null;
        var properties = pass.Shader.Properties;
        return new ShaderProgram(handle, ShaderCode.FindTextures(handle.Name, properties, pass.Globals), ShaderCode.FindBuffers(properties));
    }

    public void Free() => handle.Free();

    private static string Write(ShaderPass pass, string stage, StageSource source, ulong keywords)
    {
        var code = new StringBuilder("#version 450 core\n#define ").Append(stage).Append(" 1\n");
        for (int i = 0; i < pass.Variants.Count; i++)
            if ((keywords & (1ul << i)) != 0) code.Append("#define ").Append(pass.Variants[i]).Append(" 1\n");

        code.Append(BuiltInShaders.ReadInclude("Core"));
        ShaderCode.Declare(code, pass.Shader.Properties, pass.Shader.Layout, pass.Globals, source);
        CarriedValues.Declare(code, pass.CarriedValues, forPixels: stage == "FRAGMENT");
        ShaderCode.Add(code, source);
        if (stage == "VERTEX") code.Append(BuiltInShaders.ReadInclude("VertexEnd"));
        return code.ToString();
    }
}
