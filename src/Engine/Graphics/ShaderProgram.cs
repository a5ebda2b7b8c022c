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
        // Both stages declare the same values: OpenGL takes a block that differs between them for a mistake.
        var globals = pass.Vertex.Globals.Union(pass.Fragment.Globals).OrderBy(value => value.Start).ToArray();
        var carried = GraphicsDevice.IsSoftware ? CarriedValues.Find(pass, globals) : [];
        uint vertex = ShaderCode.Compile(name, ShaderType.VertexShader, Write(pass, "VERTEX", pass.Vertex, keywords, globals, carried), pass.Vertex);
        uint fragment = ShaderCode.Compile(name, ShaderType.FragmentShader, Write(pass, "FRAGMENT", pass.Fragment, keywords, globals, carried), pass.Fragment);
        if (ShaderCode.Link(name, vertex, fragment) is not { } handle) return null;
        var properties = pass.Shader.Properties;
        return new ShaderProgram(handle, ShaderCode.FindTextures(handle.Name, properties, globals), ShaderCode.FindBuffers(properties));
    }

    public void Free() => handle.Free();

    private static string Write(ShaderPass pass, string stage, StageSource source, ulong keywords, GlobalValue[] globals, (string, string)[] carried)
    {
        var code = new StringBuilder("#version 450 core\n#define ").Append(stage).Append(" 1\n");
        for (int i = 0; i < pass.Variants.Count; i++)
            if ((keywords & (1ul << i)) != 0) code.Append("#define ").Append(pass.Variants[i]).Append(" 1\n");

        code.Append(BuiltInShaders.ReadInclude("Core"));
        ShaderCode.Declare(code, pass.Shader.Properties, pass.Shader.Layout, globals, source);
        CarriedValues.Declare(code, carried, forPixels: stage == "FRAGMENT");
        ShaderCode.Add(code, source);
        if (stage == "VERTEX") code.Append(BuiltInShaders.ReadInclude("VertexEnd"));
        return code.ToString();
    }
}
