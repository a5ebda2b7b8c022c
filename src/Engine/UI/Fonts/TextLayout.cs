using System.Runtime.InteropServices;
using System.Text;

namespace Engine.UI.Fonts;

/// <summary>The text layout: parses rich text, breaks it into lines and positions its glyphs.</summary>
/// <remarks>
/// Uses the units of the interface instead of pixels, so that line breaks are the same at every scale. Parsing
/// (<see cref="Read"/>) and positioning (<see cref="Arrange"/>) are separate, since often only the size changes.
/// </remarks>
internal sealed class TextLayout
{
    /// <summary>The part of an inline image below the baseline, as a fraction of its height.</summary>
    public const float PictureDescent = 0.125f;

    private readonly TagReader tags = new();
    private readonly List<TextLine> lines = [];
    private TextCell[] cells = [];
    private int cellCount;
    private ReadOnlyMemory<char> text;
    private TextSettings settings;

    public ReadOnlySpan<TextCell> Cells => cells.AsSpan(0, cellCount);

    public ReadOnlySpan<TextLine> Lines => CollectionsMarshal.AsSpan(lines);

    /// <summary>The width of the longest line.</summary>
    public float Width { get; private set; }

    public float Height { get; private set; }

    /// <summary>Parses a text and positions its glyphs within the size in the settings.</summary>
    public void Update(ReadOnlyMemory<char> text, in TextSettings settings)
    {
        Read(text, settings);
        Arrange(settings);
    }

    // ---- Parsing ---------------------------------------------------------------------------------------------

    /// <summary>Discards the parsed text. Required when the memory it was read from is overwritten.</summary>
    public void Invalidate() => cellCount = 0;

    /// <summary>Parses a text and finds its glyphs, unless text and style are the same as last time.</summary>
    public void Read(ReadOnlyMemory<char> given, in TextSettings settings)
    {
        bool known = cellCount > 0 && given.Equals(text) && IsSameWriting(settings, this.settings);
        this.settings = settings;
        text = given;
        if (known) return;
        var characters = given.Span;

        cellCount = 0;
        if (cells.Length < characters.Length) cells = new TextCell[characters.Length];
        tags.Begin(new TextStyle(settings.Size, settings.Style, settings.Color));
        for (int i = 0; i < characters.Length;)
        {
            if (settings.Rich && characters[i] == '<' && tags.TryRead(characters[i..], out int length, out var picture))
            {
                if (picture != default) AddPicture(i, picture);
                i += length;
                continue;
            }

            Rune.DecodeFromUtf16(characters[i..], out var rune, out int taken);
            if (!IsInvisible(rune.Value)) AddCharacter(i, rune.Value);
            i += taken;
        }
    }

    /// <summary>
    /// Whether the layout skips a character: one without a glyph, such as the word joiner that scripts insert after a "&lt;" so that it doesn't
    /// begin a tag, or one that only modifies the emoji before it, whose variants fonts draw as separate symbols.
    /// </summary>
    private static bool IsInvisible(int codepoint) => codepoint is
        '\r' or (>= 0x200C and <= 0x200F) or 0x20E3 or (>= 0x2060 and <= 0x206F) or (>= 0xFE00 and <= 0xFE0F) or 0xFEFF or (>= 0x1F3FB and <= 0x1F3FF)
        or (>= 0xE0000 and <= 0xE0FFF);

    private void AddCharacter(int index, int codepoint)
    {
        ref var cell = ref AddCell(index, codepoint);
        if (codepoint == '\n')
        {
            cell.Kind = CellKind.LineBreak;
            return;
        }

        var style = tags.Style;
        int shown = codepoint is '\t' or 0xA0 ? ' ' : codepoint;
        cell.Face = settings.Font.Find(shown, style.Style, out cell.Glyph, out float advance);
        cell.SyntheticStyle = settings.Font.GetSyntheticStyle(cell.Face, style.Style);
        cell.Kind = codepoint is ' ' or '\t' or 0x3000 or 0x200B ? CellKind.Space : CellKind.Glyph;
        cell.Width = (advance + settings.LetterSpacing) * style.Size * (codepoint == '\t' ? 4 : 1);
        if (cellCount < 2) return;
        ref var left = ref cells[cellCount - 2];
        if (left.Face == cell.Face && left.Size == cell.Size) left.Width += cell.Face.GetKerning(left.Glyph, cell.Glyph) * style.Size;
    }

    private void AddPicture(int index, Vector2 size)
    {
        ref var cell = ref AddCell(index, 0);
        cell.Kind = CellKind.Picture;
        cell.Width = size.X;
        cell.Size = size.Y;
    }

    private ref TextCell AddCell(int index, int codepoint)
    {
        if (cellCount == cells.Length) Array.Resize(ref cells, (cellCount * 2) + 1);
        ref var cell = ref cells[cellCount++];
        cell = new TextCell { Index = index, Codepoint = codepoint, Size = tags.Style.Size, Color = tags.Style.Color };
        return ref cell;
    }

    // ---- Positioning -----------------------------------------------------------------------------------------

    /// <summary>Breaks the text into lines and positions its glyphs.</summary>
    public void Arrange(in TextSettings settings)
    {
        this.settings = settings;
        BreakLines(settings.Wrap && settings.Extents.X > 0 ? settings.Extents.X + 0.01f : float.MaxValue);
        if (settings.Truncate) DropHiddenLines();
        PlaceLines();
    }

    /// <summary>Returns the height of the text wrapped at a width. Glyph positions are invalid until the next <see cref="Arrange"/>.</summary>
    /// <param name="width">The maximum width of a line; 0 for no limit.</param>
    public float GetHeight(float width)
    {
        BreakLines(settings.Wrap && width > 0 ? width + 0.01f : float.MaxValue);
        return Height;
    }

    private void BreakLines(float room)
    {
        lines.Clear();
        (Width, Height) = (0, 0);
        int first = 0;
        do
        {
            int end = FindLineEnd(first, room);
            AddLine(first, end);
            first = end;
        }
        while (first < cellCount);

        // A line break at the very end adds an empty line, for the caret.
        if (cellCount > 0 && cells[cellCount - 1].Kind == CellKind.LineBreak) AddLine(cellCount, cellCount);
    }

    private int FindLineEnd(int first, float room)
    {
        float x = 0;
        int breakAt = first;
        for (int i = first; i < cellCount; i++)
        {
            ref var cell = ref cells[i];
            if (cell.Kind == CellKind.LineBreak) return i + 1;
            if (i > first && LineBreaks.IsAllowed(cells[i - 1], cell)) breakAt = i;
            x += cell.Width;
            if (x > room && cell.Kind != CellKind.Space && i > first) return breakAt > first ? breakAt : i;
        }

        return cellCount;
    }

    private void AddLine(int first, int end)
    {
        float width = 0, x = 0, size = first == end ? settings.Size : 0, picture = 0;
        for (int i = first; i < end; i++)
        {
            ref var cell = ref cells[i];
            x += cell.Width;
            if (cell.Kind is CellKind.Glyph or CellKind.Picture) width = x;
            if (cell.Kind == CellKind.Picture) picture = MathF.Max(picture, cell.Size);
            else size = MathF.Max(size, cell.Size);
        }

        if (size == 0) size = settings.Size;
        float ascent = MathF.Max(settings.Font.Ascent * size, picture * (1 - PictureDescent));
        float descent = MathF.Max(settings.Font.Descent * size, picture * PictureDescent);
        float height = (ascent + descent) * settings.LineSpacing, extra = height - ascent - descent;
        lines.Add(new TextLine(first, end, width, Height, height, ascent + (extra / 2), 0));
        Width = MathF.Max(Width, width);
        Height += height;
    }

    private void DropHiddenLines()
    {
        while (lines.Count > 1 && Height > settings.Extents.Y + 0.5f)
        {
            Height -= lines[^1].Height;
            lines.RemoveAt(lines.Count - 1);
        }
    }

    private void PlaceLines()
    {
        var share = settings.Alignment.GetLeadingFraction();
        float top = (settings.Extents.Y - Height) * share.Y;
        for (int i = 0; i < lines.Count; i++)
        {
            var line = lines[i];
            float x = (settings.Extents.X - line.Width) * share.X;
            line = line with { X = x, Top = line.Top + top };
            lines[i] = line;
            for (int k = line.First; k < line.End; k++)
            {
                cells[k].Position = new Vector2(x, -(line.Top + line.Ascent));
                x += cells[k].Width;
            }
        }
    }

    // ---- Conversions between positions and indices -----------------------------------------------------------

    /// <summary>Finds the left and right end of a range of characters in one line. False when the line shows none of them.</summary>
    /// <param name="to">The index after the last character of the range.</param>
    public bool TryFindSpan(in TextLine line, int from, int to, out float left, out float right)
    {
        (left, right) = (float.MaxValue, float.MinValue);
        foreach (ref readonly var cell in Cells[line.First..line.End])
        {
            if (cell.Kind is not (CellKind.Glyph or CellKind.Picture) || cell.Index < from || cell.Index >= to) continue;
            left = MathF.Min(left, cell.Position.X);
            right = cell.Position.X + cell.Width;
        }

        return left < right;
    }

    /// <summary>Returns the index of the line that contains a character.</summary>
    public int FindLine(int index)
    {
        int line = 0;
        while (line + 1 < lines.Count && (lines[line + 1].First == cellCount ? text.Length : cells[lines[line + 1].First].Index) <= index) line++;
        return line;
    }

    /// <summary>Returns the distance of the caret before a character from the left edge of the text's rectangle.</summary>
    public float GetCaretX(int index)
    {
        var line = lines[FindLine(index)];
        float x = line.X;
        for (int i = line.First; i < line.End && cells[i].Index < index; i++) x += cells[i].Width;
        return x;
    }

    /// <summary>Returns the right edge (x) of the character before an index, even when that character is on the line above.</summary>
    public float GetEndX(int index)
    {
        if (index == 0) return GetCaretX(0);
        var line = lines[FindLine(index - 1)];
        float x = line.X;
        for (int i = line.First; i < line.End && cells[i].Index < index; i++) x += cells[i].Width;
        return x;
    }

    /// <summary>Returns the line in which the caret is shown, and its x coordinate.</summary>
    /// <param name="isAtLineEnd">Whether an index between two wrapped lines means the end of the first, not the start of the second.</param>
    public (int Line, float X) FindCaret(int index, bool isAtLineEnd) =>
        isAtLineEnd ? (FindLine(index - 1), GetEndX(index)) : (FindLine(index), GetCaretX(index));

    /// <summary>Returns the index of the caret position nearest to a point. The origin is the upper left corner; y grows upwards.</summary>
    /// <param name="isAtLineEnd">Whether the caret is at the end of a wrapped line, not at the start of the next, which has the same index.</param>
    public int FindIndex(Vector2 point, out bool isAtLineEnd)
    {
        isAtLineEnd = false;
        int at = 0;
        while (at + 1 < lines.Count && -point.Y >= lines[at].Top + lines[at].Height) at++;
        var line = lines[at];
        float x = line.X;
        for (int i = line.First; i < line.End; i++)
        {
            if (cells[i].Kind == CellKind.LineBreak || point.X < x + (cells[i].Width / 2)) return cells[i].Index;
            x += cells[i].Width;
        }

        if (line.End == cellCount) return text.Length;

        // Without a space to stand before, the caret has to follow the last character.
        isAtLineEnd = cells[line.End - 1].Kind != CellKind.Space;
        return cells[isAtLineEnd ? line.End : line.End - 1].Index;
    }

    private static bool IsSameWriting(in TextSettings a, in TextSettings b) =>
        a.Font == b.Font && a.Size == b.Size && a.Style == b.Style && a.Color == b.Color && a.Rich == b.Rich && a.LetterSpacing == b.LetterSpacing;
}
