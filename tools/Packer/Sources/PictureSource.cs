using System.Text.Json;
using Engine.Graphics;

namespace Packer.Sources;

/// <summary>Images. Their import settings are in the nearest "pictures.json" at or above their folder.</summary>
internal sealed class PictureSource : SourceKind
{
    public override IReadOnlyList<string> Extensions => [".png", ".jpg", ".webp"];

    public override IReadOnlyList<string> Kinds => ["texture", "sprite"];

    public override void Pack(Source source)
    {
        var settings = PictureSettings.Of(source);
        if (Read(source, settings) is not { } texture) return;
        source.Add(source.Name, texture);
        if (settings.Sprite) source.Add(source.Name, settings.CreateSprite(texture, new Rect(0, 0, texture.Width, texture.Height)));
    }

    /// <summary>Decodes an image with its import settings. Null when it is damaged, which is reported.</summary>
    public static Texture2D? Read(Source source, PictureSettings settings)
    {
        var texture = Texture2D.Decode(source.Read(), Path.GetFileName(source.Name), settings.Mips, settings.Data);
        if (texture is null)
        {
            source.Report("it is no image, or damaged.");
            return null;
        }

        texture.Filter = settings.Filter;
        texture.Wrap = settings.Wrap;
        texture.Anisotropy = settings.Anisotropy;
        texture.IsReadable = settings.Readable;
        return texture;
    }
}
