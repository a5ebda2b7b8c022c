/*
 * Packs the contents of a font file, and of its bold style if there is one, as a single asset.
 */
using Engine.Assets.Kinds;

namespace Packer.Sources;

/// <summary>Fonts. "lato-bold.ttf" next to "lato.ttf" is its bold style.</summary>
internal sealed class FontSource : SourceKind
{
    public override IReadOnlyList<string> Extensions => [".ttf", ".otf", ".ttc"];

    public override IReadOnlyList<string> Kinds => ["font"];

    public override void Pack(Source source)
    {
        // The extension must match too: "lato.otf" finds "lato-bold.otf" but not "lato-bold.ttf".
        string bold = Path.GetFileNameWithoutExtension(source.Path) + "-bold" + Path.GetExtension(source.Path);
        var asset = new AssetWriter();
        new FontFiles("", source.Read(), source.FindQuietly($"./{bold}") is { } file ? source.Read(file) : []).Write(asset);
        source.Add(source.Name, "font", asset);
    }
}
