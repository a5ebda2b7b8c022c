using System.Text;

namespace Engine.Graphics;

/// <summary>Passes uniforms from the vertex to the fragment shader as flat varyings, which a software renderer reads faster.</summary>
/// <remarks>
/// A software renderer reads uniforms anew for every pixel, which can take longer than the rest of the shader. Macros keep the names, so that shaders
/// needn't be changed.
/// </remarks>
internal static class FlatVaryings
{
    private const string Prefix = "carried";

    /// <summary>The maximum number of flat varyings in a shader pass. Slightly above the renderer's limit, since the compiler removes unused
    /// ones; far more would crash the renderer.</summary>
    private const int MaxValues = 64;

    /// <summary>Returns the uniforms that a pass's fragment shader reads, to replace them by flat varyings. Leaves out arrays and matrices.</summary>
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

    /// <summary>Appends the GLSL declarations of flat varyings.</summary>
    /// <param name="forPixels">Whether to declare inputs of the fragment shader. Otherwise outputs of the vertex shader, with a macro that assigns
    /// them.</param>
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
