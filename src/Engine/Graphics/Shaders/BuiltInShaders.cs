using System.Collections.Concurrent;
using System.Reflection;

namespace Engine.Graphics;

/// <summary>The shaders that the layer brings along, and the files that every shader may include.</summary>
internal static class BuiltInShaders
{
    private const string Folder = "Engine.Shaders.";

    /// <summary>Every program asks for some of them.</summary>
    private static readonly ConcurrentDictionary<string, string?> includes = new(StringComparer.Ordinal);

    /// <summary>Shows in a colour that can't be overlooked that a shader is missing.</summary>
    public static Shader Missing => field ? field! : field = Shader.Find("Engine/Missing")!;

    public static Material MissingMaterial => field ? field! : field = new Material(Missing);

    public static Shader? Load(string name)
    {
        if (!name.StartsWith("Engine/", StringComparison.OrdinalIgnoreCase)) return null;
        return Read(name["Engine/".Length..] + ".shader") is { } text ? Shader.Parse(name, text, static _ => null) : null;
    }

    public static string? ReadInclude(string file) => includes.GetOrAdd(file, static name => Read(name + ".glsl"));

    private static string? Read(string file)
    {
        using var stream = Assembly.GetExecutingAssembly().GetManifestResourceStream(Folder + file);
        if (stream is null) return null;
        using var reader = new StreamReader(stream);
        return reader.ReadToEnd();
    }
}
