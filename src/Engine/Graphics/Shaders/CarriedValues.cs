using System.Text;

namespace Engine.Graphics;

/// <summary>Lets the vertices hand pixels the values that hold for a whole draw: colours of the material, of the sun, of the air.</summary>
/// <remarks>
/// A software renderer reads each number of such a value for every pixel anew, which can take longer than all the rest of a shader.
/// What comes from the vertices lies ready. Shaders need not know: the names stay the same. What no pixel reads in the end costs nothing.
/// </remarks>
internal static class CarriedValues
{
    private const string Prefix = "carried";

    /// <summary>Somewhat more than vertices can carry, since no pixel reads all of them in the end. Far more would overrun the renderer.</summary>
    private const int Most = 64;

    /// <summary>Type and name of the values that the code for pixels may read.</summary>
    public static (string Type, string Name)[] Find(ShaderPass pass)
    {
        var text = new StringBuilder();
        pass.Fragment.AppendTo(text);
        string code = text.ToString();
        var properties = pass.Shader.Properties
            .Where(static property => property is { IsNumber: true, Length: <= 1, Kind: not ShaderPropertyKind.Matrix })
            .Select(static property => (MaterialLayout.TypeOf(property.Kind), property.Id.Name));
        var others = pass.Globals.Where(static value => value is { IsTexture: false, Length: 0, Size: <= 16 }).Select(static value => (value.Type, value.Id.Name));
        return [.. properties.Concat(others).Append(("vec4", "eyePosition")).Where(value => Mentions(code, value.Item2)).Take(Most)];
    }

    /// <summary>Declares the values for one stage, and what its end has to do for them.</summary>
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

    /// <summary>Whether a name stands in the code as a word of its own.</summary>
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
