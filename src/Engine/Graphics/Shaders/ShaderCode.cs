using System.Text;
using System.Text.RegularExpressions;
using Silk.NET.OpenGL;

namespace Engine.Graphics;

/// <summary>Generates the GLSL declarations that a shader's code relies on, and compiles and links shaders.</summary>
internal static partial class ShaderCode
{
    /// <summary>The first binding point for the storage buffers of shaders. Lower ones are reserved for the engine.</summary>
    private const int FirstBufferSlot = 6;

    /// <summary>Appends the GLSL declarations of properties, shader globals, and the keywords that the shader tests at run time.</summary>
    public static void Declare(StringBuilder code, IReadOnlyList<ShaderProperty> properties, MaterialLayout layout, IReadOnlyList<GlobalValue> globals, StageSource source)
    {
        layout.Declare(code);
        code.Append("layout(std140, binding = 0) uniform GlobalValues\n{\n    uvec4 globalSwitches;\n");
        foreach (var value in globals)
            if (!value.IsTexture) code.Append("    layout(offset = ").Append(value.Start).Append(") ").Append(value.Declaration).Append(";\n");
        code.Append("};\n");

        foreach (var (slot, type) in TexturesOf(properties, globals)) code.Append($"layout(binding = {slot.Place}) uniform {type} {slot.Id};\n");
        foreach (var (slot, type) in ImagesOf(properties)) code.Append($"layout({type}, binding = {slot.Place}) uniform image2D {slot.Id};\n");
        foreach (var (slot, type) in BuffersOf(properties)) code.Append($"layout(std430, binding = {slot.Place}) buffer {slot.Id}Block {{ {type} {slot.Id}[]; }};\n");
        foreach (string keyword in source.Switches) DeclareSwitch(code, keyword);
    }

    /// <summary>Appends a stage's code from the shader's files. The compiler's messages count lines from the start of this code.</summary>
    public static void Add(StringBuilder code, StageSource source)
    {
        code.Append("#line 1\n");
        source.AppendTo(code);
    }

    /// <summary>Compiles a stage. On failure, logs the errors with their position in the shader's files and returns 0.</summary>
    public static uint Compile(string name, ShaderType type, string code, StageSource source)
    {
        var gl = GraphicsDevice.Gl;
        uint stage = gl.CreateShader(type);
        gl.ShaderSource(stage, code);
        gl.CompileShader(stage);
        gl.GetShader(stage, ShaderParameterName.CompileStatus, out int compiled);
        if (compiled != 0) return stage;

        string errors = PlaceInLog().Replace(gl.GetShaderInfoLog(stage), match => source.Locate(int.Parse(match.Groups[1].Value)) + ": ");
        Log.Error($"{name} does not compile: {errors.Trim()}");
        gl.DeleteShader(stage);
        return 0;
    }

    /// <summary>Links compiled stages into a program, and deletes the stages. Returns null on failure.</summary>
    /// <param name="isTrial">Whether a failure is expected, and so not logged.</param>
    public static GlHandle? Link(string name, bool isTrial, params ReadOnlySpan<uint> stages)
    {
        var gl = GraphicsDevice.Gl;
        GlHandle? handle = null;
        if (!stages.Contains(0u))
        {
            uint program = gl.CreateProgram();
            foreach (uint stage in stages) gl.AttachShader(program, stage);
            gl.LinkProgram(program);
            // While the stages are attached, the driver keeps its intermediate results in memory.
            foreach (uint stage in stages) gl.DetachShader(program, stage);
            handle = new GlHandle(GlKind.Program, program);
            gl.GetProgram(program, ProgramPropertyARB.LinkStatus, out int linked);
            if (linked == 0)
            {
                if (!isTrial) Log.Error($"{name} does not link: {gl.GetProgramInfoLog(program).Trim()}");
                handle.Free();
                handle = null;
            }
        }

        foreach (uint stage in stages) gl.DeleteShader(stage);
        return handle;
    }

    // ---- Binding points --------------------------------------------------------------------------------------

    /// <summary>Returns the textures that the compiled program really uses.</summary>
    public static ResourceSlot[] FindTextures(uint program, IReadOnlyList<ShaderProperty> properties, IReadOnlyList<GlobalValue> globals) =>
        [.. TexturesOf(properties, globals).Select(texture => texture.Slot).Where(slot => GraphicsDevice.Gl.GetUniformLocation(program, slot.Id.Name) >= 0)];

    public static ResourceSlot[] FindImages(IReadOnlyList<ShaderProperty> properties) => [.. ImagesOf(properties).Select(image => image.Slot)];

    public static ResourceSlot[] FindBuffers(IReadOnlyList<ShaderProperty> properties) => [.. BuffersOf(properties).Select(buffer => buffer.Slot)];

    /// <summary>Returns all declared textures with their texture units and GLSL types.</summary>
    private static IEnumerable<(ResourceSlot Slot, string Type)> TexturesOf(IReadOnlyList<ShaderProperty> properties, IReadOnlyList<GlobalValue> globals)
    {
        int unit = 0;
        // Shadow maps come first, to have the same units in most shaders: a software renderer waits for all previous commands when one is bound
        // to another unit.
        foreach (var value in globals)
            if (value.Type == ResourceSlot.ShadowMap) yield return (new ResourceSlot(value.Id, unit++, value.Type, value.DefaultTexture), value.Type);

        foreach (var property in properties)
        {
            if (!property.IsTexture) continue;
            string type = property.Kind == ShaderPropertyKind.CubeTexture ? "samplerCube" : "sampler2D";
            yield return (new ResourceSlot(property.Id, unit++, type, property.DefaultTexture), type);
        }

        foreach (var value in globals)
            if (value is { IsTexture: true, Type: not ResourceSlot.ShadowMap }) yield return (new ResourceSlot(value.Id, unit++, value.Type, value.DefaultTexture), value.Type);
    }

    private static IEnumerable<(ResourceSlot Slot, string Type)> ImagesOf(IReadOnlyList<ShaderProperty> properties) =>
        properties.Where(property => property.Kind == ShaderPropertyKind.Image)
            .Select((property, index) => (new ResourceSlot(property.Id, index, property.CodeType, ""), property.CodeType));

    private static IEnumerable<(ResourceSlot Slot, string Type)> BuffersOf(IReadOnlyList<ShaderProperty> properties) =>
        properties.Where(property => property.Kind == ShaderPropertyKind.Buffer)
            .Select((property, index) => (new ResourceSlot(property.Id, FirstBufferSlot + index, property.CodeType, ""), property.CodeType));

    private static void DeclareSwitch(StringBuilder code, string keyword)
    {
        int bit = GlobalValues.SwitchBit(keyword);
        code.Append($"#define {keyword} (((globalSwitches[{bit >> 5}] | materialSwitches[{bit >> 5}]) & {1u << (bit & 31)}u) != 0u)\n");
    }

    [GeneratedRegex(@"\b0:(\d+)(?:\(\d+\))?: ")]
    private static partial Regex PlaceInLog();
}
