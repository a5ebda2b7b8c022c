using System.Text;
using Engine.Input;

namespace Engine.UI.Controls;

/// <summary>The editing logic of a text field: text, caret and selection, without any drawing.</summary>
internal sealed class TextEditor
{
    private string text = "";

    public string Text
    {
        get => text;
        set
        {
            text = value;
            Caret = Math.Min(Caret, text.Length);
            Anchor = Math.Min(Anchor, text.Length);
        }
    }

    /// <summary>The index at which the next character is inserted.</summary>
    public int Caret
    {
        get;
        private set => (field, IsAtLineEnd) = (value, false);
    }

    /// <summary>Whether the caret is shown at the end of a wrapped line, not at the start of the next one, which has the same index.</summary>
    public bool IsAtLineEnd { get; private set; }

    /// <summary>The other end of the selection; equal to the caret when nothing is selected.</summary>
    public int Anchor { get; private set; }

    public bool IsMultiLine { get; set; }

    /// <summary>Whether the text is a password, which can't be copied or cut to the clipboard.</summary>
    public bool IsSecret { get; set; }

    /// <summary>Maximum number of characters for typing and pasting; 0 for no limit. <see cref="Text"/> can be set to a longer one.</summary>
    public int Limit { get; set; }

    /// <summary>Filters typed and pasted characters. Called with the current text, the index of the insertion and the character; returns the
    /// character to insert, or 0 for none.</summary>
    public Func<string, int, char, char>? Validate { get; set; }

    public int SelectionStart => Math.Min(Caret, Anchor);

    public int SelectionEnd => Math.Max(Caret, Anchor);

    public bool HasSelection => Caret != Anchor;

    public void MoveTo(int index, bool select, bool isAtLineEnd = false)
    {
        Caret = Math.Clamp(index, 0, text.Length);
        IsAtLineEnd = isAtLineEnd;
        if (!select) Anchor = Caret;
    }

    public void SelectAll() => (Anchor, Caret) = (0, text.Length);

    public void SelectWordAt(int index)
    {
        Anchor = FindWordEdge(Math.Min(index + 1, text.Length), -1);
        Caret = FindWordEdge(Anchor, 1);
        while (Caret > Anchor && char.IsWhiteSpace(text[Caret - 1])) Caret--;
    }

    /// <summary>Applies a key or a typed character. Returns false for other keys, such as up and down, which the caller can handle.</summary>
    public bool Process(in KeyStroke stroke)
    {
        if (stroke.IsText)
        {
            Insert(stroke.Character.ToString());
            return true;
        }

        bool select = (stroke.Modifiers & KeyModifiers.Shift) != 0;
        bool control = (stroke.Modifiers & (KeyModifiers.Control | KeyModifiers.Command)) != 0;
        if (control && ProcessCommand((char)stroke.Character.Value)) return true;
        switch (stroke.Key)
        {
            case Key.Left: MoveTo(HasSelection && !select ? SelectionStart : Step(Caret, -1, control), select); return true;
            case Key.Right: MoveTo(HasSelection && !select ? SelectionEnd : Step(Caret, 1, control), select); return true;
            case Key.Home: MoveTo(control ? 0 : FindLineEdge(-1), select); return true;
            case Key.End: MoveTo(control ? text.Length : FindLineEdge(1), select); return true;
            case Key.Backspace: Delete(Step(Caret, -1, control)); return true;
            case Key.Delete: Delete(Step(Caret, 1, control)); return true;
            case Key.Return or Key.PadEnter when IsMultiLine: Insert("\n"); return true;
            default: return false;
        }
    }

    /// <summary>Inserts typed or pasted text in place of the selection. Line breaks and tabs that the field can't contain become a space.</summary>
    public void Insert(string typed)
    {
        DeleteSelection();
        bool isApart = false;
        foreach (var rune in typed.EnumerateRunes())
        {
            // The last two are the line and the paragraph separator.
            if ((Rune.IsControl(rune) && (rune.Value != '\n' || !IsMultiLine)) || rune.Value is 0x2028 or 0x2029)
            {
                isApart |= Rune.IsWhiteSpace(rune) && (rune.Value != '\r' || !IsMultiLine);
                continue;
            }

            if (isApart && Caret > 0 && !char.IsWhiteSpace(text[Caret - 1]) && !Rune.IsWhiteSpace(rune)) InsertOne(" ");
            isApart = false;
            InsertOne(rune.ToString());
        }
    }

    private void InsertOne(string character)
    {
        if (Limit > 0 && text.Length + character.Length > Limit) return;
        if (Validate is not null)
        {
            Span<char> accepted = stackalloc char[character.Length];
            for (int i = 0; i < character.Length; i++)
            {
                accepted[i] = Validate(text, Caret, character[i]);
                if (accepted[i] == 0) return;
            }

            character = accepted.ToString();
        }

        text = text.Insert(Caret, character);
        MoveTo(Caret + character.Length, select: false);
    }

    private bool ProcessCommand(char letter)
    {
        switch (letter)
        {
            case 'a': SelectAll(); return true;
            case 'c' or 'x' when IsSecret: return true;
            case 'c': Copy(); return true;
            case 'x':
                Copy();
                DeleteSelection();
                return true;
            case 'v': Insert(Application.Clipboard); return true;
            default: return false;
        }
    }

    private void Copy()
    {
        if (HasSelection) Application.Clipboard = text[SelectionStart..SelectionEnd];
    }

    private void Delete(int otherEnd)
    {
        if (!HasSelection) Anchor = otherEnd;
        DeleteSelection();
    }

    private void DeleteSelection()
    {
        if (!HasSelection) return;
        int start = SelectionStart;
        text = text.Remove(start, SelectionEnd - start);
        MoveTo(start, select: false);
    }

    private int Step(int from, int direction, bool byWord)
    {
        if (byWord) return FindWordEdge(from, direction);
        int to = from + direction;
        if (to < 0 || to > text.Length) return from;
        // Surrogate pairs stay together.
        return to > 0 && to < text.Length && char.IsLowSurrogate(text[to]) ? to + direction : to;
    }

    private int FindWordEdge(int from, int direction)
    {
        int at = from;
        while (Inside(at) && char.IsWhiteSpace(At(at))) at += direction;
        while (Inside(at) && !char.IsWhiteSpace(At(at))) at += direction;
        return at;

        bool Inside(int index) => direction > 0 ? index < text.Length : index > 0;
        char At(int index) => text[direction > 0 ? index : index - 1];
    }

    private int FindLineEdge(int direction)
    {
        int found = direction < 0 ? text.LastIndexOf('\n', Math.Max(0, Caret - 1), Caret) + 1 : text.IndexOf('\n', Caret);
        return found < 0 ? text.Length : found;
    }
}
