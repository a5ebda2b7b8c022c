using Engine.Assets.Kinds;
using Engine.Graphics;

namespace Packer.Sources;

/// <summary>Shaders: text that is checked as far as that goes without a graphics device, with the files that it includes.</summary>
internal sealed class ShaderSource : SourceKind
{
    public override IReadOnlyList<string> Extensions => [".shader"];

    public override IReadOnlyList<string> Kinds => ["shader"];

    public override void Pack(Source source)
    {
        var text = ReadText(source);
        if (Parse(text, source) is null) return;
        var asset = new AssetWriter();
        text.Write(asset);
        source.Add(source.Name, "shader", asset);
    }

    /// <summary>Reads a shader to know what it asks for. Null when it is wrong, which is reported.</summary>
    public static Shader? Parse(Source source) => Parse(ReadText(source), source);

    /// <summary>The text of a file, and of those that it includes as soon as somebody asks for them.</summary>
    private static ShaderText ReadText(Source source) => new(source.Name, source.ReadText(), new(StringComparer.OrdinalIgnoreCase));

    private static Shader? Parse(ShaderText text, Source source)
    {
        try
        {
            return Shader.Parse(text.Name, text.Text, file => Include(file, text, source));
        }
        catch (ShaderException exception)
        {
            source.Report(exception.Message);
            return null;
        }
    }

    public static string? Include(string file, ShaderText text, Source source)
    {
        if (text.Includes.TryGetValue(file, out string? known)) return known;
        if (source.FindQuietly($"./{file}") is not { } path) return null;
        return text.Includes[file] = System.Text.Encoding.UTF8.GetString(source.Read(path));
    }
}
