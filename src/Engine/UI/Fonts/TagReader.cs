/*
 * Tracks the style in effect while a text is read from front to back. Begin sets the base style;
 * then each successful TryRead updates Style, which TextLayout copies into the cells that follow.
 * Opening tags save the style before them in a list, from which closing tags restore it, while
 * images leave it unchanged.
 */
using System.Globalization;

namespace Engine.UI.Fonts;

/// <summary>Parses the tags of rich text. Unknown and invalid tags are treated as text.</summary>
internal sealed class TagReader
{
    private static readonly (string Name, Color Color)[] names =
    [
        ("white", Color.White), ("black", Color.Black), ("red", Color.Red), ("green", new(0, 0.5f, 0)), ("blue", Color.Blue),
        ("yellow", new(1, 1, 0)), ("orange", new(1, 0.65f, 0)), ("cyan", new(0, 1, 1)), ("magenta", new(1, 0, 1)),
        ("grey", Color.Grey), ("gray", Color.Grey), ("lime", new(0, 1, 0)), ("purple", new(0.5f, 0, 0.5f)), ("clear", Color.Clear),
    ];

    /// <summary>
    /// The first letter identifies a tag, since b, i, size and color all begin differently.
    /// </summary>
    private readonly List<(char Tag, TextStyle Before)> open = [];
    /// <summary>
    /// The opacity of the base colour, which also scales the colours of tags: with 128, a tag's
    /// alpha of 0.5 becomes about 0.25.
    /// </summary>
    private byte alpha;

    public TextStyle Style { get; private set; }

    public void Begin(TextStyle style)
    {
        open.Clear();
        alpha = style.Color.A;
        Style = style;
    }

    /// <summary>Parses the tag at the beginning of a text, and applies it to <see cref="Style"/>. False if it is unknown or invalid.</summary>
    /// <param name="length">The number of characters of the tag.</param>
    /// <param name="picture">The size of an inline image; zero for other tags.</param>
    public bool TryRead(ReadOnlySpan<char> text, out int length, out Vector2 picture)
    {
        picture = default;
        length = text.IndexOf('>') + 1;
        // Without a ">" the length is 0, and "<>" gives 2; neither has a name to read.
        if (length < 3) return false;
        var tag = text[1..(length - 1)];
        if (tag[0] == '/') return TryClose(tag[1..]);
        if (tag.StartsWith("quad") && (tag.Length == 4 || tag[4] is ' ' or '/')) return TryReadPicture(tag, out picture);

        int equals = tag.IndexOf('=');
        // Quotes are optional. Without "=" the value is empty, so a bare "size" or "color" fails
        // to parse and stays text.
        var value = equals < 0 ? default : tag[(equals + 1)..].Trim('"');
        TextStyle? next = (equals < 0 ? tag : tag[..equals]) switch
        {
            "b" => Style with { Style = Style.Style | FontStyle.Bold },
            "i" => Style with { Style = Style.Style | FontStyle.Italic },
            "size" when TryReadNumber(value, out float size) => Style with { Size = size },
            "color" when TryReadColor(value, out var color) => Style with { Color = (Color32)color.WithAlpha(color.A * alpha / 255) },
            _ => null,
        };
        if (next is not { } style) return false;
        open.Add((tag[0], Style));
        Style = style;
        return true;
    }

    public static bool TryReadColor(ReadOnlySpan<char> text, out Color color)
    {
        if (text.StartsWith('#')) return Color.TryParse(text, out color);
        foreach (var (name, named) in names)
        {
            if (!text.Equals(name, StringComparison.OrdinalIgnoreCase)) continue;
            color = named;
            return true;
        }

        color = default;
        return false;
    }

    /// <summary>Closes the last open tag with a name. Tags opened after it stay in effect. False only for an unknown name.</summary>
    private bool TryClose(ReadOnlySpan<char> name)
    {
        if (name is not ("b" or "i" or "size" or "color")) return false;
        for (int i = open.Count - 1; i >= 0; i--)
        {
            if (open[i].Tag != name[0]) continue;
            var before = open[i].Before;
            // Restores only what this tag changed: in "<size=20><b></size>" the size goes back,
            // but bold stays. Closing the inner of two b tags also leaves bold on, because it was
            // on before that tag.
            Style = name[0] switch
            {
                'b' => Style with { Style = (Style.Style & ~FontStyle.Bold) | (before.Style & FontStyle.Bold) },
                'i' => Style with { Style = (Style.Style & ~FontStyle.Italic) | (before.Style & FontStyle.Italic) },
                's' => Style with { Size = before.Size },
                _ => Style with { Color = before.Color },
            };
            open.RemoveAt(i);
            return true;
        }

        // A closing tag without a matching open one still counts as read, so it is hidden and
        // changes nothing.
        return true;
    }

    private bool TryReadPicture(ReadOnlySpan<char> tag, out Vector2 picture)
    {
        // The width is a factor on the height: size=20 and width=1.5 give 30 by 20. A missing or
        // invalid attribute falls back to the current font size or to a square.
        float height = TryReadAttribute(tag, "size=", out float size) ? size : Style.Size;
        float width = TryReadAttribute(tag, "width=", out float ratio) ? ratio : 1;
        picture = new Vector2(height * width, height);
        return true;
    }

    private static bool TryReadAttribute(ReadOnlySpan<char> tag, string name, out float value)
    {
        value = 0;
        int at = tag.IndexOf(name);
        if (at < 0) return false;
        var rest = tag[(at + name.Length)..];
        // The value ends at a space or slash, so "size=20/" yields 20.
        int end = rest.IndexOfAny(' ', '/');
        return TryReadNumber(end < 0 ? rest : rest[..end], out value);
    }

    /// <summary>
    /// The range also rejects NaN and infinity, which would spoil the sums of the layout.
    /// </summary>
    private static bool TryReadNumber(ReadOnlySpan<char> text, out float value) =>
        float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out value) && value is > 0 and <= 1000;
}
