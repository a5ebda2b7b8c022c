using System.Text;
using System.Text.RegularExpressions;
using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>A texture or buffer that a program reads, and the place where it looks for it.</summary>
internal readonly record struct ResourceSlot(PropertyId Id, int Place, string Default, bool IsShadow, bool IsCube);

/// <summary>A pass, compiled for one set of its keywords.</summary>
internal sealed partial class ShaderProgram
{
    private readonly GlHandle handle;

    private ShaderProgram(GlHandle handle) => this.handle = handle;

    public uint Name => handle.Name;

    public required ResourceSlot[] Textures { get; init; }

    public required ResourceSlot[] Buffers { get; init; }

    /// <summary>Compiles a program; a failure is logged with its place in the shader's files, and gives null.</summary>
    public static ShaderProgram? Compile(ShaderPass pass, ulong keywords)
    {
        var gl = GraphicsDevice.Gl;
        uint vertex = CompileStage(pass, ShaderType.VertexShader, pass.Vertex, keywords);
        uint fragment = CompileStage(pass, ShaderType.FragmentShader, pass.Fragment, keywords);
        if (vertex == 0 || fragment == 0)
        {
            gl.DeleteShader(vertex);
            gl.DeleteShader(fragment);
            return null;
        }

        uint program = gl.CreateProgram();
        gl.AttachShader(program, vertex);
        gl.AttachShader(program, fragment);
        gl.LinkProgram(program);
        gl.DeleteShader(vertex);
        gl.DeleteShader(fragment);
        gl.GetProgram(program, ProgramPropertyARB.LinkStatus, out int linked);
        if (linked == 0)
        {
            Log.Error($"The stages of shader {pass.Shader.Name}, pass {pass.Tag}, don't fit together: {gl.GetProgramInfoLog(program)}");
            gl.DeleteProgram(program);
            return null;
        }

        return new ShaderProgram(new GlHandle(GlKind.Program, program)) { Textures = FindTextures(pass, program), Buffers = FindBuffers(pass) };
    }

    public void Free() => handle.Free();

    // ---- Code ------------------------------------------------------------------------------------------------

    private static uint CompileStage(ShaderPass pass, ShaderType type, StageSource source, ulong keywords)
    {
        var gl = GraphicsDevice.Gl;
        uint stage = gl.CreateShader(type);
        gl.ShaderSource(stage, Write(pass, type, source, keywords));
        gl.CompileShader(stage);
        gl.GetShader(stage, ShaderParameterName.CompileStatus, out int compiled);
        if (compiled != 0) return stage;

        string complaints = PlaceInLog().Replace(gl.GetShaderInfoLog(stage), match => source.Locate(int.Parse(match.Groups[1].Value)) + ": ");
        Log.Error($"Shader {pass.Shader.Name}, pass {pass.Tag}, does not compile: {complaints}");
        gl.DeleteShader(stage);
        return 0;
    }

    private static string Write(ShaderPass pass, ShaderType type, StageSource source, ulong keywords)
    {
        var code = new StringBuilder("#version 450 core\n");
        code.Append(type == ShaderType.VertexShader ? "#define VERTEX 1\n" : "#define FRAGMENT 1\n");
        for (int i = 0; i < pass.Variants.Count; i++)
            if ((keywords & (1ul << i)) != 0) code.Append("#define ").Append(pass.Variants[i]).Append(" 1\n");

        code.Append(BuiltInShaders.ReadInclude("Core"));
        pass.Shader.Layout.Declare(code);
        DeclareGlobals(pass, source, code);
        DeclareResources(pass, code);
        foreach (string keyword in source.Switches) DeclareSwitch(keyword, code);
        code.Append("#line 1\n");
        source.AppendTo(code);
        if (type == ShaderType.VertexShader) code.Append(BuiltInShaders.ReadInclude("VertexEnd"));
        return code.ToString();
    }

    /// <summary>Both stages declare the same values: OpenGL takes a block that differs between them for a mistake.</summary>
    private static void DeclareGlobals(ShaderPass pass, StageSource source, StringBuilder code)
    {
        code.Append("layout(std140, binding = 0) uniform GlobalValues\n{\n    uvec4 globalSwitches;\n");
        foreach (var value in GlobalsOf(pass))
            if (!value.IsTexture) code.Append("    layout(offset = ").Append(value.Start).Append(") ").Append(value.Declaration).Append(";\n");
        code.Append("};\n");
    }

    private static void DeclareResources(ShaderPass pass, StringBuilder code)
    {
        int unit = 0;
        foreach (var property in pass.Shader.Properties)
        {
            if (property.IsTexture)
                code.Append($"layout(binding = {unit++}) uniform {(property.Kind == ShaderPropertyKind.CubeTexture ? "samplerCube" : "sampler2D")} {property.Name};\n");
        }

        foreach (var value in GlobalsOf(pass))
            if (value.IsTexture) code.Append($"layout(binding = {unit++}) uniform {value.Type} {value.Id.Name};\n");

        int slot = FirstBufferSlot;
        foreach (var property in pass.Shader.Properties)
        {
            if (property.Kind == ShaderPropertyKind.Buffer)
                code.Append($"layout(std430, binding = {slot++}) readonly buffer {property.Name}Block {{ {property.CodeType} {property.Name}[]; }};\n");
        }
    }

    private static void DeclareSwitch(string keyword, StringBuilder code)
    {
        int bit = GlobalValues.SwitchBit(keyword);
        code.Append($"#define {keyword} (((globalSwitches[{bit >> 5}] | materialSwitches[{bit >> 5}]) & {1u << (bit & 31)}u) != 0u)\n");
    }

    private static IEnumerable<GlobalValue> GlobalsOf(ShaderPass pass) =>
        pass.Vertex.Globals.Union(pass.Fragment.Globals).OrderBy(value => value.Start);

    // ---- What it reads ---------------------------------------------------------------------------------------

    /// <summary>Buffers below this are the layer's own.</summary>
    private const int FirstBufferSlot = 6;

    private static ResourceSlot[] FindTextures(ShaderPass pass, uint program)
    {
        var slots = new List<ResourceSlot>();
        int unit = 0;
        foreach (var property in pass.Shader.Properties)
            if (property.IsTexture) Add(new ResourceSlot(property.Id, unit++, property.DefaultTexture, false, property.Kind == ShaderPropertyKind.CubeTexture));
        foreach (var value in GlobalsOf(pass))
            if (value.IsTexture) Add(new ResourceSlot(value.Id, unit++, value.DefaultTexture, value.Type == "sampler2DShadow", value.Type == "samplerCube"));
        return [.. slots];

        void Add(ResourceSlot slot)
        {
            if (GraphicsDevice.Gl.GetUniformLocation(program, slot.Id.Name) >= 0) slots.Add(slot);
        }
    }

    private static ResourceSlot[] FindBuffers(ShaderPass pass)
    {
        int slot = FirstBufferSlot;
        return [.. pass.Shader.Properties.Where(property => property.Kind == ShaderPropertyKind.Buffer)
            .Select(property => new ResourceSlot(property.Id, slot++, "", false, false))];
    }

    [GeneratedRegex(@"\b0:(\d+)(?:\(\d+\))?: ")]
    private static partial Regex PlaceInLog();
}
