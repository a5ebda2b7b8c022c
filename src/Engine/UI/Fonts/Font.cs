using Engine.Graphics;
using SkiaSharp;

namespace Engine.UI.Fonts;

/// <summary>A font. Missing characters are taken from system fonts (fallback fonts).</summary>
[Exposed]
public sealed class Font : EngineObject
{
    private static readonly Dictionary<int, FontFace?> fallbacks = [];
    private static readonly List<FontFace> fallbackFaces = [];
    private static readonly Dictionary<(string Family, int Weight), FontFace> systemFaces = [];

    /// <summary>The typefaces that are packaged with the game. They take precedence over installed ones.</summary>
    private static readonly Lazy<SKTypeface[]> packagedFaces = new(static () =>
        Path.Combine(Folders.Packaged, "fonts") is var folder && Directory.Exists(folder) ? [.. Directory.GetFiles(folder).Select(static file => SKTypeface.FromFile(file)).OfType<SKTypeface>()] : []);

    private static readonly List<Font> live = [];
    private static Font? standard;
    private readonly FontFace regular;
    private readonly FontFace? bold;

    private Font(string name, FontFace regular, FontFace? bold)
    {
        Name = name;
        this.regular = regular;
        this.bold = bold;
        live.Add(this);
    }

    /// <summary>Raised for each font when the shared glyph texture has grown or was cleared, which invalidates texture coordinates.</summary>
    public static event Action<Font>? TextureRebuilt;

    /// <summary>The font for text without one.</summary>
    public static Font Default
    {
        get => standard.OrNull() ?? (standard = FromSystem("Lato"));
        set => standard = value;
    }

    /// <summary>The size for text whose own size is 0.</summary>
    [Exposed] public int FontSize { get; set; } = 16;

    /// <summary>A material with the glyph texture as its main texture, for text meshes built by the game itself. Reading this property replaces an
    /// outdated texture of the material, so read it again after <see cref="TextureRebuilt"/>.</summary>
    public static Material Material
    {
        get
        {
            if (!material) material = new Material(Shader.Find("Engine/Text")!) { Name = "Text" };
            if (material!.MainTexture != GlyphAtlas.Shared.Texture) material.MainTexture = GlyphAtlas.Shared.Texture;
            return material;
        }
    }

    private static Material? material;

    /// <summary>The distance from the baseline to the top of the line, as a fraction of the font size.</summary>
    public float Ascent => regular.Ascent;

    public float Descent => regular.Descent;

    /// <summary>The distance between two baselines, as a fraction of the font size.</summary>
    public float LineHeight => regular.Ascent + regular.Descent;

    public override long MemoryEstimate => regular.FileLength + (bold?.FileLength ?? 0);

    /// <summary>Loads a font file (TrueType, OpenType or a collection) from memory.</summary>
    /// <param name="boldData">The bold font file; without it, bold text is emboldened artificially.</param>
    public static Font Load(string name, ReadOnlySpan<byte> data, ReadOnlySpan<byte> boldData = default) =>
        new(name, Read(name, data), boldData.IsEmpty ? null : Read(name, boldData));

    /// <summary>Creates a font from the packaged or installed typefaces of a family. If there are none, the system chooses a replacement.</summary>
    /// <param name="weight">The weight of regular text, from 100 (thin) to 900 (black).</param>
    public static Font FromSystem(string family, int weight = 400) =>
        new(family, GetSystemFace(family, weight), GetSystemFace(family, Math.Min(weight + 300, 900)));

    // ---- Glyphs for text meshes built by the game ------------------------------------------------------------

    /// <summary>Adds characters to the glyph texture in advance, for one size and style.</summary>
    /// <param name="size">The font size in pixels; 0 for <see cref="FontSize"/>.</param>
    [Exposed]
    public void RequestCharacters(string characters, int size = 0, FontStyle style = FontStyle.Normal)
    {
        foreach (var rune in characters.EnumerateRunes()) _ = GetCharacter(rune.Value, size, style);
    }

    /// <summary>Returns the metrics and texture coordinates of a character, after adding it to the glyph texture if necessary.</summary>
    /// <param name="size">The font size in pixels; 0 for <see cref="FontSize"/>.</param>
    public CharacterInfo GetCharacter(int codepoint, int size = 0, FontStyle style = FontStyle.Normal)
    {
        if (size <= 0) size = FontSize;
        var face = Find(codepoint, style, out ushort glyph, out float advance);
        var image = GlyphAtlas.Shared.Get(new GlyphKey(face, glyph, size, GetSyntheticStyle(face, style), 0, 0));
        return new CharacterInfo(image, advance * size);
    }

    // ---- For the text layout ---------------------------------------------------------------------------------

    internal FontFace GetFace(FontStyle style) => (style & FontStyle.Bold) != 0 && bold is not null ? bold : regular;

    /// <summary>Returns the font face that has a character: one of this font, or else a system font. If none has it, the glyph is 0.</summary>
    /// <param name="advance">The distance to the next character, as a fraction of the font size.</param>
    internal FontFace Find(int codepoint, FontStyle style, out ushort glyph, out float advance)
    {
        var face = GetFace(style);
        glyph = face.Find(codepoint, out advance);
        if (glyph != 0) return face;
        if (GetFallback(codepoint) is not { } other) return face;
        glyph = other.Find(codepoint, out advance);
        return other;
    }

    /// <summary>Returns the part of a style that a face lacks and that is therefore rendered artificially.</summary>
    internal FontStyle GetSyntheticStyle(FontFace face, FontStyle style) => face == bold ? style & ~FontStyle.Bold : style;

    internal static void OnTextureRebuilt()
    {
        foreach (var font in live.ToArray()) TextureRebuilt?.Invoke(font);
    }

    protected override void Release() => live.Remove(this);

    private static FontFace Read(string name, ReadOnlySpan<byte> data) =>
        new(SKTypeface.FromData(SKData.CreateCopy(data)) ?? throw new InvalidDataException($"{name} is not a font file."));

    private static FontFace GetSystemFace(string family, int weight)
    {
        if (systemFaces.TryGetValue((family, weight), out var face)) return face;
        var own = packagedFaces.Value.Where(face => face.FamilyName == family).MinBy(face => Math.Abs(face.FontWeight - weight));
        face = new FontFace(own ?? SKTypeface.FromFamilyName(family, weight, (int)SKFontStyleWidth.Normal, SKFontStyleSlant.Upright));
        if (!string.Equals(face.Typeface.FamilyName, family, StringComparison.OrdinalIgnoreCase))
            Log.Warning($"The font {family} is not installed; {face.Typeface.FamilyName} is used instead.");
        return systemFaces[(family, weight)] = face;
    }

    /// <summary>Returns a system font that has a character, or null. Asking the system is slow, so fallbacks found before are tried first.</summary>
    private static FontFace? GetFallback(int codepoint)
    {
        if (fallbacks.TryGetValue(codepoint, out var face)) return face;
        face = fallbackFaces.Find(known => known.Find(codepoint, out _) != 0);
        if (face is null && SKFontManager.Default.MatchCharacter(null, SKFontStyle.Normal, ["zh-Hans"], codepoint) is { } typeface)
            fallbackFaces.Add(face = new FontFace(typeface));
        return fallbacks[codepoint] = face;
    }
}
