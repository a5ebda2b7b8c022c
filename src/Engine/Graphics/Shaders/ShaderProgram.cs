using System.Text;
using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>A shader pass compiled for one combination of its keywords.</summary>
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

    /// <summary>The size of the driver's binary in bytes.</summary>
    public long Length
    {
        get
        {
            GraphicsDevice.Gl.GetProgram(Name, GLEnum.ProgramBinaryLength, out int length);
            return length;
        }
    }

    /// <summary>Whether the program was used in a draw call, so that the driver has finished compiling it.</summary>
    public bool WasDrawn { get; set; }

    /// <summary>Compiles a program. A failure is logged, and returns null.</summary>
    /// <param name="keywords">The enabled keywords of the pass, one bit each.</param>
    public static ShaderProgram? Compile(ShaderPass pass, ulong keywords) => Compile(pass, keywords, pass.CarriedValues);

    public void Free() => handle.Free();

    private static ShaderProgram? Compile(ShaderPass pass, ulong keywords, (string Type, string Name)[] carried)
    {
        string name = $"Shader {pass.Shader.Name}, pass {pass.Tag}";
        uint vertex = ShaderCode.Compile(name, ShaderType.VertexShader, Write(pass, "VERTEX", pass.Vertex, keywords, carried), pass.Vertex);
        uint fragment = ShaderCode.Compile(name, ShaderType.FragmentShader, Write(pass, "FRAGMENT", pass.Fragment, keywords, carried), pass.Fragment);
        bool isTrial = carried.Length > 0 && vertex != 0 && fragment != 0;
        if (ShaderCode.Link(name, isTrial, vertex, fragment) is not { } handle)
        {
            // The number of varyings is limited. If there are too many, the fragment shader reads the uniforms itself.
            return isTrial ? Compile(pass, keywords, []) : null;
        }

        var properties = pass.Shader.Properties;
        return new ShaderProgram(handle, ShaderCode.FindTextures(handle.Name, properties, pass.Globals), ShaderCode.FindBuffers(properties));
    }

    private static string Write(ShaderPass pass, string stage, StageSource source, ulong keywords, (string Type, string Name)[] carried)
    {
        var code = new StringBuilder("#version 450 core\n#define ").Append(stage).Append(" 1\n");
        for (int i = 0; i < pass.Variants.Count; i++)
            if ((keywords & (1ul << i)) != 0) code.Append("#define ").Append(pass.Variants[i]).Append(" 1\n");

        code.Append(BuiltInShaders.ReadInclude("Core"));
        ShaderCode.Declare(code, pass.Shader.Properties, pass.Shader.Layout, pass.Globals, source);
        FlatVaryings.Declare(code, carried, forPixels: stage == "FRAGMENT");
        ShaderCode.Add(code, source);
        if (stage == "VERTEX") code.Append(BuiltInShaders.ReadInclude("VertexEnd"));
        return code.ToString();
    }
}
