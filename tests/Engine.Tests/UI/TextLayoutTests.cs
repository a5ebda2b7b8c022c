/*
 * Lays out short texts with a font of size 20 and checks the resulting lines and cells, then the
 * conversion between text indices and caret positions. Set creates a new layout for each case;
 * with a width of 0, lines end only at the line breaks of the text.
 */
using Engine.UI.Fonts;

namespace Engine.Tests.UI;

public sealed class TextLayoutTests
{
    private static readonly Font font = Font.FromSystem("WenQuanYi Micro Hei");

    [Theory]
    [InlineData("Chinese text 混排中文与拉丁文字，换行正确。", 120)]
    [InlineData("他说：“你好！”然后走了（真的）。", 60)]
    public void Wrapped_lines_fit_without_splitting_words_or_misplacing_punctuation(string text, float width)
    {
        var layout = Set(text, width);
        Assert.True(layout.Lines.Length > 1);
        foreach (var line in layout.Lines)
        {
            Assert.True(line.Width <= width);
            var cells = layout.Cells[line.First..line.End];
            Assert.DoesNotContain((char)cells[0].Codepoint, "，。！”）： ");
            Assert.DoesNotContain((char)cells[^1].Codepoint, "“（");
            // The last cell of the previous line and the first one of this line can't both be
            // Latin letters, or a word would be split.
            if (line.First > 0) Assert.False(char.IsAsciiLetter((char)cells[0].Codepoint) && char.IsAsciiLetter((char)layout.Cells[line.First - 1].Codepoint));
        }
    }

    [Fact]
    public void Valid_tags_style_the_enclosed_text_and_others_are_shown_as_text()
    {
        var layout = Set("a<b>b<size=40>c</size></b><color=#FF000080>d</color><quad name=x size=30 width=2 />e<f><\u2060b><quads>", 0);
        var cells = layout.Cells.ToArray();
        // The picture is the one cell with code point 0. The invisible U+2060 keeps its tag from
        // being valid but gets no cell itself.
        Assert.Equal("abcd\0e<f><b><quads>", string.Concat(cells.Select(cell => (char)cell.Codepoint)));
        Assert.Equal([20, 20, 40, 20, 30, 20], cells.Take(6).Select(cell => (int)cell.Size));
        Assert.Equal(new Color32(255, 0, 0, 128), cells[3].Color);
        // The tag's width is a factor of its size: 30 * 2 = 60.
        Assert.Equal((CellKind.Picture, 60f), (cells[4].Kind, cells[4].Width));
        // Cell indices count the characters of the source, so the three of the first tag lie
        // between a and b.
        Assert.Equal(3, cells[1].Index - cells[0].Index - 1);
    }

    [Fact]
    public void Emoji_are_shown_without_their_modifiers() =>
        Assert.Equal(["👍", "❤", "👩", "👧", "3"], Set("👍🏽❤️👩\u200D👧3️⃣", 0).Cells.ToArray().Select(static cell => char.ConvertFromUtf32(cell.Codepoint)));

    [Fact]
    public void Text_indices_and_caret_positions_convert_both_ways()
    {
        var layout = Set("first line\nsecond 行 line\n", 0);
        Assert.Equal(3, layout.Lines.Length);
        // The text has 25 characters, so index 25 is the caret on the empty third line.
        for (int index = 0; index <= 25; index++)
        {
            var line = layout.Lines[layout.FindLine(index)];
            Assert.Equal(index, layout.FindIndex(new Vector2(layout.GetCaretX(index) + 0.1f, -line.Top - 5), out _));
        }
    }

    [Fact]
    public void A_click_beyond_the_end_of_a_wrapped_line_puts_the_caret_after_its_last_visible_character()
    {
        var layout = Set("他说你好然后 走了真的吗", 60);
        // Three characters of 20 fit in a line. The second line also owns the space at index 6,
        // and the caret stays before it.
        int[] indices = [3, 6, 10, 12];
        for (int i = 0; i < layout.Lines.Length; i++)
        {
            var line = layout.Lines[i];
            int index = layout.FindIndex(new Vector2(1000, -line.Top - 5), out bool isAtLineEnd);
            Assert.Equal((indices[i], (i, line.Width)), (index, layout.FindCaret(index, isAtLineEnd)));
        }
    }

    private static TextLayout Set(string text, float width)
    {
        var layout = new TextLayout();
        layout.Update(text.AsMemory(), new TextSettings(font, 20, new Color32(255, 255, 255), new Vector2(width, 0)));
        return layout;
    }
}
