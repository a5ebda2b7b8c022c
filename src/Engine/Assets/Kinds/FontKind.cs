using Engine.UI.Fonts;

namespace Engine.Assets.Kinds;

/// <summary>The asset type of fonts. Contains the original font files.</summary>
internal sealed class FontKind : AssetKind<Font, FontFiles>
{
    public override string Name => "font";

    protected override FontFiles Decode(AssetData data) => new(data.Name, data.Reader.ReadBytes().ToArray(), data.Reader.ReadBytes().ToArray());

    protected override Font Create(FontFiles files, AssetLinks links) => Font.Load(files.Name, files.Regular, files.Bold);
}

/// <summary>The font files of a font asset, one for each weight.</summary>
/// <param name="Bold">The file of the bold weight; empty if there is none.</param>
internal sealed record FontFiles(string Name, byte[] Regular, byte[] Bold)
{
    public void Write(AssetWriter to)
    {
        to.Data.WriteBytes(Regular);
        to.Data.WriteBytes(Bold);
    }
}
