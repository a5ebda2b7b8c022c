using System.IO.Enumeration;
using System.Text.Json;
using Engine.Graphics;

namespace Packer.Sources;

/// <summary>The import settings of images, from "pictures.json": { "*_n.png": { "data": true }, "*": { "mips": false } }.</summary>
/// <remarks>The first pattern that matches the file name applies.</remarks>
internal sealed class PictureSettings
{
    public const string FileName = "pictures.json";

    /// <summary>Whether to create mipmaps.</summary>
    public bool Mips = true;

    /// <summary>Whether the image contains linear data instead of colours: normals, heights, masks.</summary>
    public bool Data;

    /// <summary>Whether scripts and code can read the pixels.</summary>
    public bool Readable;

    public TextureFilter Filter = TextureFilter.Trilinear;
    public TextureWrap Wrap = TextureWrap.Repeat;
    public int Anisotropy = 4;

    /// <summary>Whether to create a sprite too, for the user interface.</summary>
    public bool Sprite;

    /// <summary>The borders of the sprite that are not stretched, in pixels: left, bottom, right, top.</summary>
    public Vector4 Border;

    /// <summary>On an atlas: the number of animation frames that lie side by side in the image. "smile" becomes "smile_0", "smile_1" and so on.</summary>
    public int Moments = 1;

    public Vector2 Pivot = new(0.5f);
    public float PixelsPerUnit = 100;

    public static PictureSettings Of(Source source)
    {
        var settings = new PictureSettings();
        for (string? folder = Path.GetDirectoryName(source.Path); folder is not null; folder = Path.GetDirectoryName(folder))
        {
            if (source.FindQuietly(Path.Combine(folder, FileName)) is not { } file) continue;
            var rules = source.OpenQuietly(file);
            foreach (var rule in rules.ReadJson().EnumerateObject())
            {
                if (!FileSystemName.MatchesSimpleExpression(rule.Name, Path.GetFileName(source.Path))) continue;
                rules.Enter(rule.Name);
                foreach (var (member, value) in new SourceValues(rules).ReadMembers(rule.Value, typeof(PictureSettings))) member.SetValue(settings, value);
                if (settings.Moments > 0) return settings;
                rules.Report($"moments: {settings.Moments} is no value that fits.");
                settings.Moments = 1;
                return settings;
            }

            return settings;
        }

        return settings;
    }

    public Sprite CreateSprite(Texture2D texture, Rect area) => new(texture, area, Pivot, PixelsPerUnit, Border);
}
