using System.Collections.Concurrent;
using System.Reflection;

namespace Engine.Graphics;

/// <summary>The engine's own shaders, and the include files that are available to every shader.</summary>
internal static class BuiltInShaders
{
    private const string Folder = "Engine.Shaders.";

    /// <summary>A cache of the include files, since every shader needs some of them.</summary>
    private static readonly ConcurrentDictionary<string, string?> includes = new(StringComparer.Ordinal);

    /// <summary>A placeholder for missing shaders, which draws in pink.</summary>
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
