using System.Text;

namespace Engine.Graphics;

/// <summary>
/// Passes values that are constant for a draw call from the vertex to the fragment shader as flat varyings, rather than as
/// uniforms.
/// </summary>
/// <remarks>
/// A software renderer reads uniforms anew for every pixel, which can take longer than the rest of the shader. Varyings are
/// already loaded. Macros keep the names unchanged, so shaders needn't know about it. Unused varyings cost nothing.
/// </remarks>
internal static class FlatVaryings
{
    private const string Prefix = "carried";

    /// <summary>The maximum number of flat varyings in a shader pass. Slightly above the renderer's limit, since the compiler removes unused
    /// ones; far more would crash the renderer.</summary>
    private const int MaxValues = 64;

    /// <summary>Returns type and name of the uniforms that a pass's fragment shader reads, without arrays and matrices: those to replace by
    /// flat varyings.</summary>
    public static (string Type, string Name)[] Find(ShaderPass pass)
    {
        var text = new StringBuilder();
        pass.Fragment.AppendTo(text);
        string code = text.ToString();
        var properties = pass.Shader.Properties
            .Where(static property => property is { IsNumber: true, Length: <= 1, Kind: not ShaderPropertyKind.Matrix })
            .Select(static property => (MaterialLayout.TypeOf(property.Kind), property.Id.Name));
        var others = pass.Globals.Where(static value => value is { IsTexture: false, Length: 0, Size: <= 16 }).Select(static value => (value.Type, value.Id.Name));
        return [.. properties.Concat(others).Append(("vec4", "eyePosition")).Where(value => Mentions(code, value.Item2)).Take(MaxValues)];
    }

    /// <summary>Appends the GLSL declarations of flat varyings: as inputs of the fragment shader, or as outputs of the vertex shader with a
    /// macro that assigns them.</summary>
    /// <param name="forPixels">Whether the code is that of the fragment shader.</param>
    public static void Declare(StringBuilder code, (string Type, string Name)[] values, bool forPixels)
    {
        foreach (var (type, name) in values)
        {
            code.Append(forPixels ? "flat in " : "flat out ").Append(type).Append(' ').Append(Prefix).Append(name).Append(";\n");
            if (forPixels) code.Append("#undef ").Append(name).Append("\n#define ").Append(name).Append(' ').Append(Prefix).Append(name).Append('\n');
        }

        if (forPixels) return;
        code.Append("#define carryValues");
        foreach (var (_, name) in values) code.Append(' ').Append(Prefix).Append(name).Append(" = ").Append(name).Append(';');
        code.Append('\n');
    }

    /// <summary>Whether the code contains a name as a whole word.</summary>
    private static bool Mentions(string code, string name)
    {
        int end;
        for (int start = code.IndexOf(name, StringComparison.Ordinal); start >= 0; start = code.IndexOf(name, end, StringComparison.Ordinal))
        {
            end = start + name.Length;
            if ((start == 0 || !IsPartOfWord(code[start - 1])) && (end == code.Length || !IsPartOfWord(code[end]))) return true;
        }

        return false;
    }

    private static bool IsPartOfWord(char letter) => char.IsAsciiLetterOrDigit(letter) || letter == '_';
}
