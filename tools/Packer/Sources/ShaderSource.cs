using System.Text;
using Engine.Assets.Kinds;
using Engine.Graphics;

namespace Packer.Sources;

/// <summary>Shaders: their text, validated as far as possible without a graphics device, and the files that it includes.</summary>
internal class ShaderSource : SourceKind
{
    public override IReadOnlyList<string> Extensions => [".shader"];

    public override IReadOnlyList<string> Kinds => ["shader"];

    public sealed override void Pack(Source source)
    {
        var text = new ShaderText(source.Name, source.ReadText(), new(StringComparer.OrdinalIgnoreCase));
        if (Read(source, text) is null) return;
        var asset = new AssetWriter();
        text.Write(asset);
        source.Add(source.Name, Kinds[0], asset);
    }

    /// <summary>Reads a shader, to look up its properties. Null when it has errors, which are reported.</summary>
    public static Shader? Read(Source source) =>
        (Shader?)new ShaderSource().Read(source, new ShaderText(source.Name, source.ReadText(), new(StringComparer.OrdinalIgnoreCase)));

    protected virtual EngineObject Parse(ShaderText text, Func<string, string?> include) => Shader.Parse(text.Name, text.Text, include);

    /// <summary>Parses the text of a shader, and stores the included files with it. Null when it has errors, which are reported.</summary>
    private EngineObject? Read(Source source, ShaderText text)
    {
        try
        {
            return Parse(text, file => text.Includes.TryGetValue(file, out string? known) ? known
                : source.FindQuietly($"./{file}") is { } path ? text.Includes[file] = Encoding.UTF8.GetString(source.Read(path)) : null);
        }
        catch (ShaderException exception)
        {
            source.Report(exception.Message);
            return null;
        }
    }
}
