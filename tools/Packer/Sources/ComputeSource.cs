using Engine.Assets.Kinds;
using Engine.Graphics;

namespace Packer.Sources;

/// <summary>Compute programs.</summary>
internal sealed class ComputeSource : SourceKind
{
    public override IReadOnlyList<string> Extensions => [".compute"];

    public override IReadOnlyList<string> Kinds => ["compute"];

    public override void Pack(Source source)
    {
        var text = new ShaderText(source.Name, source.ReadText(), new(StringComparer.OrdinalIgnoreCase));
        try
        {
            ComputeProgram.Parse(text.Name, text.Text, file => ShaderSource.Include(file, text, source));
        }
        catch (ShaderException exception)
        {
            source.Report(exception.Message);
            return;
        }

        var asset = new AssetWriter();
        text.Write(asset);
        source.Add(source.Name, "compute", asset);
    }
}
