using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;

namespace KX.Utility;

/// <summary>
/// A parser for texts with markup. Removes the tags of links and underlines, and finds the positions of links, underlines and images. The tags
/// of styles and images stay in the text, for the layout.
/// </summary>
internal sealed class Markup
{
    /// <summary>The options of all patterns. Without backtracking, no text that a player writes can take very long to match.</summary>
    private const RegexOptions PatternOptions = RegexOptions.Singleline | RegexOptions.NonBacktracking;

    private static readonly Regex emoji = new(@"<#([_/:\w]+)\^?([\d]*)\^?([\d*\.?\d+]*)>", PatternOptions);
    private static readonly Regex link = new(@"<a=([^>\n\s]+)>(.*?)(?:</a>)", PatternOptions);
    private static readonly Regex underline = new("<uline(?: color=(.+?))?>(.*?)(?:</uline>)", PatternOptions);
    private static readonly Regex image = new(@"<quad name=(.+?) size=(\d*\.?\d+%?) width=(\d*\.?\d+%?) />", PatternOptions);

    private static readonly StringBuilder builder = new();
    private static readonly List<(int At, int Length)> removedTags = [];

    private readonly List<HrefInfo> links = [];
    private readonly List<UnderlineInfo> underlines = [];
    private readonly List<PictureInfo> pictures = [];
    private string lastText = "";
    private string shown = "";
    private int size;

    public IReadOnlyList<HrefInfo> Links => links;

    public IReadOnlyList<UnderlineInfo> Underlines => underlines;

    public IReadOnlyList<PictureInfo> Pictures => pictures;

    /// <summary>Compiles the regular expressions on another thread before the first text needs them, since that takes longer than a frame.</summary>
    public static void Prepare() => Task.Run(static () =>
    {
        foreach (var pattern in (ReadOnlySpan<Regex>)[emoji, link, underline, image]) pattern.Match("<a");
    });

    /// <summary>
    /// Parses a text, and returns the text to lay out. Updates <see cref="Links"/>, <see cref="Underlines"/> and <see cref="Pictures"/>. The
    /// last result is cached.
    /// </summary>
    /// <param name="fontSize">The size of images that don't specify their own.</param>
    public string Read(string text, int fontSize)
    {
        if (text == lastText && fontSize == size) return shown;
        (lastText, size) = (text, fontSize);
        links.Clear();
        underlines.Clear();
        pictures.Clear();
        // Most texts have no markup.
        if (!text.Contains('<')) return shown = text;

        text = emoji.Replace(text, match => $"<quad name={match.Groups[1]} size={Or(match.Groups[2], $"{fontSize}")} width={Or(match.Groups[3], "1")} />");
        text = Unwrap(link, text, (target, from, to) => links.Add(new HrefInfo(target, from, to)));
        text = Unwrap(underline, text, (color, from, to) => underlines.Add(new UnderlineInfo(ReadColor(color), from, to)));
        for (int i = 0; i < links.Count; i++) links[i] = links[i] with { From = GetNewIndex(links[i].From), To = GetNewIndex(links[i].To) };
        foreach (Match match in image.Matches(text)) pictures.Add(PictureInfo.Read(match.Groups[1].Value, match.Index));
        return shown = text;

        static string Or(Group group, string otherwise) => group.Length > 0 ? group.Value : otherwise;
    }

    /// <summary>
    /// Parses a colour: a name such as "red", or hexadecimal digits such as "#ff8000", with or without alpha. Returns null if that fails.
    /// </summary>
    public static Color32? ReadColor(string text)
    {
        switch (text)
        {
            case "cyan": return new Color32(0, 255, 255);
            case "green": return (Color32)Color.Green;
            case "red": return (Color32)Color.Red;
            case "black": return (Color32)Color.Black;
            case "yellow": return (Color32)Color.Yellow;
            case "blue": return (Color32)Color.Blue;
            case "magenta": return new Color32(255, 0, 255);
            case "gray" or "grey": return (Color32)Color.Grey;
            case "white": return (Color32)Color.White;
            case "clear": return (Color32)Color.Clear;
        }

        if (text.Length < 3) return null;
        Span<byte> channels = [255, 255, 255, 255];
        for (int i = 0; i < channels.Length; i++)
        {
            bool isGiven = i < 3 ? text.Length > (i * 2) + 2 : text.Length == 9;
            if (isGiven && !byte.TryParse(text.AsSpan((i * 2) + 1, 2), NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out channels[i])) return null;
        }

        return new Color32(channels[0], channels[1], channels[2], channels[3]);
    }

    /// <summary>Removes the tags that a pattern matches, and keeps the text between them.</summary>
    /// <param name="found">Receives the attribute of each pair of tags, and where the text between them starts and ends in the result.</param>
    private static string Unwrap(Regex tags, string text, Action<string, int, int> found)
    {
        builder.Clear();
        removedTags.Clear();
        int read = 0;
        foreach (Match match in tags.Matches(text))
        {
            var inner = match.Groups[2];
            builder.Append(text, read, match.Index - read);
            int from = builder.Length;
            builder.Append(inner.ValueSpan);
            found(match.Groups[1].Value, from, builder.Length);
            read = match.Index + match.Length;
            removedTags.Add((match.Index, inner.Index - match.Index));
            removedTags.Add((inner.Index + inner.Length, read - inner.Index - inner.Length));
        }

        return builder.Append(text, read, text.Length - read).ToString();
    }

    /// <summary>Converts an index in the text before the last call of <see cref="Unwrap"/> to one in its result.</summary>
    private static int GetNewIndex(int index)
    {
        int gone = 0;
        foreach (var (at, length) in removedTags) gone += Math.Clamp(index - at, 0, length);
        return index - gone;
    }
}

/// <summary>A link: its target, and its range in the text that is laid out. The character at "To" is no longer part of it.</summary>
internal readonly record struct HrefInfo(string Name, int From, int To);

/// <summary>An underlined range of the text that is laid out; "To" is exclusive. If the colour is null, the label's colour is used.</summary>
internal readonly record struct UnderlineInfo(Color32? Color, int From, int To);

/// <summary>An image within a text.</summary>
/// <param name="TextIndex">The index of its tag in the text that is laid out.</param>
/// <param name="Atlas">Null if the tag names none.</param>
/// <param name="Frames">The number of animation frames. If there are several, Name is the number of the first sprite.</param>
internal readonly record struct PictureInfo(int TextIndex, string Name, string? Atlas, int Frames)
{
    /// <summary>Parses "atlas/name:frames", of which only the name is required.</summary>
    /// <param name="textIndex">The index of the tag in the text that is laid out.</param>
    public static PictureInfo Read(string text, int textIndex)
    {
        string[] path = text.Split('/');
        string[] name = path[Math.Min(1, path.Length - 1)].Split(':');
        int frames = name.Length > 1 && int.TryParse(name[1], NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int count) ? count : 1;
        return new PictureInfo(textIndex, name[0], path.Length > 1 ? path[0] : null, frames);
    }
}
