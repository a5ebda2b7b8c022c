using Engine.Graphics;
using SkiaSharp;

namespace Engine.UI.Fonts;

/// <summary>A typeface to write with. Characters it lacks come from the fonts of the system.</summary>
[Exposed]
public sealed class Font : EngineObject
{
    private static readonly Dictionary<int, FontFace?> fallbacks = [];
    private static readonly List<FontFace> fallbackFaces = [];
    private static readonly Dictionary<(string Family, int Weight), FontFace> systemFaces = [];

    /// <summary>Fonts that came with the game, for systems that lack them.</summary>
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

    /// <summary>The glyph texture was packed afresh, so texture coordinates taken from it are no longer right.</summary>
    public static event Action<Font>? TextureRebuilt;

    /// <summary>What text is written with that names no font.</summary>
    public static Font Default
    {
        get => standard.OrNull() ?? (standard = FromSystem("Lato"));
        set => standard = value;
    }

    /// <summary>The size that text has whose own size is 0.</summary>
    [Exposed] public int FontSize { get; set; } = 16;

    /// <summary>Holds the glyph texture as its main texture, for texts that are drawn as meshes of the game's own.</summary>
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

    /// <summary>From the baseline to the top of the line, in parts of the font size.</summary>
    public float Ascent => regular.Ascent;

    public float Descent => regular.Descent;

    /// <summary>From one baseline to the next, in parts of the font size.</summary>
    public float LineHeight => regular.Ascent + regular.Descent;

    public override long MemoryEstimate => regular.FileLength + (bold?.FileLength ?? 0);

    /// <summary>Reads a font file (TrueType, OpenType, or a collection of them) out of memory.</summary>
    /// <param name="boldData">The bold cut; without it, bold text is the regular one drawn thicker.</param>
    public static Font Load(string name, ReadOnlySpan<byte> data, ReadOnlySpan<byte> boldData = default) =>
        new(name, Read(name, data), boldData.IsEmpty ? null : Read(name, boldData));

    /// <summary>Takes a font by its family name, which came with the game or is installed, or the nearest the system has to offer.</summary>
    public static Font FromSystem(string family, int weight = 400) =>
        new(family, GetSystemFace(family, weight), GetSystemFace(family, Math.Min(weight + 300, 900)));

    // ---- Glyphs as the game's own text meshes need them ------------------------------------------------------

    /// <summary>Puts characters into the glyph texture ahead of their use.</summary>
    [Exposed]
    public void RequestCharacters(string characters, int size = 0, FontStyle style = FontStyle.Normal)
    {
        foreach (var rune in characters.EnumerateRunes()) _ = GetCharacter(rune.Value, size, style);
    }

    /// <summary>Where a character's picture lies around the pen, and in the glyph texture.</summary>
    public CharacterInfo GetCharacter(int codepoint, int size = 0, FontStyle style = FontStyle.Normal)
    {
        if (size <= 0) size = FontSize;
        var face = Find(codepoint, style, out ushort glyph, out float advance);
        var image = GlyphAtlas.Shared.Get(new GlyphKey(face, glyph, size, Fake(face, style), 0, 0));
        return new CharacterInfo(image, advance * size);
    }

    // ---- For the layout --------------------------------------------------------------------------------------

    internal FontFace GetFace(FontStyle style) => (style & FontStyle.Bold) != 0 && bold is not null ? bold : regular;

    /// <summary>Finds the face that has a character: this font's, else one of the system's.</summary>
    internal FontFace Find(int codepoint, FontStyle style, out ushort glyph, out float advance)
    {
        var face = GetFace(style);
        glyph = face.Find(codepoint, out advance);
        if (glyph != 0) return face;
        if (GetFallback(codepoint) is not { } other) return face;
        glyph = other.Find(codepoint, out advance);
        return other;
    }

    /// <summary>The part of a style that a face can't give by itself and that is therefore drawn on top.</summary>
    internal FontStyle Fake(FontFace face, FontStyle style) => face == bold ? style & ~FontStyle.Bold : style;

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
            Log.Warning($"The font {family} is not installed; {face.Typeface.FamilyName} takes its place.");
        return systemFaces[(family, weight)] = face;
    }

    /// <summary>Finds a face of the system that has a character. Asking the system is slow, so those found before are tried first.</summary>
    private static FontFace? GetFallback(int codepoint)
    {
        if (fallbacks.TryGetValue(codepoint, out var face)) return face;
        face = fallbackFaces.Find(known => known.Find(codepoint, out _) != 0);
        if (face is null && SKFontManager.Default.MatchCharacter(null, SKFontStyle.Normal, ["zh-Hans"], codepoint) is { } typeface)
            fallbackFaces.Add(face = new FontFace(typeface));
        return fallbacks[codepoint] = face;
    }
}
