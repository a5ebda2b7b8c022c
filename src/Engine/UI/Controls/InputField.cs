using Engine.Input;
using Engine.UI.Events;

namespace Engine.UI.Controls;

/// <summary>A text input field.</summary>
/// <remarks>
/// Text that an input method is still composing is underlined, and not yet part of the field's text. The field handles keys
/// before panels and scripts do, and consumes those that end editing.
/// </remarks>
[Exposed, FrameOrder(-999)]
public class InputField : Selectable, IDragHandler, IPointerClickHandler, ISubmitHandler, IScrollHandler
{
    private const float BlinkTime = 0.53f;
    private const float CaretWidth = 1.5f;
    private const char Bullet = '•';

    private static InputField? focused;

    private readonly TextEditor editor = new();

    // The boxes behind the selected text. Stored, so that a copied field finds the boxes that were copied with it.
    [Stored] private List<Box> selectionBoxes = [];
    [Stored] private Box? caret;
    [Stored] private Box? underline;

    private string shownComposition = "";
    private double lastChange;

    /// <summary>The label's anchored x position while its text fits into the field.</summary>
    private float homeX;

    /// <summary>The anchored x position to which the field has last scrolled the label.</summary>
    private float scrolledX = float.NaN;

    public InputField() => editor.Validate = (text, index, added) => ValidateInput is { } validate ? validate(text, index, added) : added;

    // ---- Properties ------------------------------------------------------------------------------------------

    [Exposed, Stored]
    public string Text
    {
        get => editor.Text;
        set
        {
            if (editor.Text == (value ?? "")) return;
            editor.Text = value ?? "";
            OnTextChanged();
        }
    }

    /// <summary>The label that shows the text: a child of the field, since it is moved when the text is longer than the field.</summary>
    [Exposed, Stored] public Label? TextLabel { get; set; }

    /// <summary>The element that is shown while the field is empty; null for none.</summary>
    [Exposed, Stored] public Graphic? Placeholder { get; set; }

    [Exposed, Stored]
    public bool IsMultiLine
    {
        get => editor.IsMultiLine;
        set => editor.IsMultiLine = value;
    }

    /// <summary>Maximum number of characters for typing and pasting; 0 for no limit. Text set by code isn't limited.</summary>
    [Exposed, Stored]
    public int CharacterLimit
    {
        get => editor.Limit;
        set => editor.Limit = value;
    }

    /// <summary>Whether dots are shown instead of the characters.</summary>
    [Exposed, Stored]
    public bool IsPassword
    {
        get => editor.IsSecret;
        set
        {
            editor.IsSecret = value;
            ShowText();
        }
    }

    [Exposed, Stored] public Color CaretColor { get; set; } = Color.White;

    [Exposed, Stored] public Color SelectionColor { get; set; } = new(1, 1, 1, 0.25f);

    /// <summary>Filters typed and pasted characters. Called with the current text, the index of the insertion and the character; returns the
    /// character to insert, or 0 for none.</summary>
    [Exposed] public Func<string, int, char, char>? ValidateInput { get; set; }

    /// <summary>Raised with the new text whenever it changes.</summary>
    [Exposed] public event Action<string>? ValueChanged;

    /// <summary>Raised with the text whenever editing ends, also by Escape or by disabling the field.</summary>
    [Exposed] public event Action<string>? EndEdit;

    /// <summary>Raised with the text, after <see cref="EndEdit"/>, when the player has finished with Return.</summary>
    [Exposed] public event Action<string>? Submitted;

    public override void ClearListeners()
    {
        base.ClearListeners();
        ValidateInput = null;
        ValueChanged = EndEdit = Submitted = null;
    }

    [Exposed] public bool IsFocused => focused == this;

    [Exposed]
    public int CaretPosition
    {
        get => editor.Caret;
        set => editor.MoveTo(value, select: false);
    }

    // ---- Pointer and selection -------------------------------------------------------------------------------

    [Exposed]
    public override void OnSelect(UIEvent data)
    {
        base.OnSelect(data);
        if (!IsInteractable) return;
        focused = this;
        // All text is selected, so that typing replaces it. A click then moves the caret.
        editor.SelectAll();
        TextEntry.Begin(RectTransform.FindScreenRect());
        ShowText();
    }

    [Exposed]
    public override void OnDeselect(UIEvent data)
    {
        base.OnDeselect(data);
        EndEditing();
    }

    /// <summary>True: a click gives a field the keyboard focus even without <see cref="Selectable.TakesKeys"/>.</summary>
    protected override bool TakesKeysByClick => true;

    [Exposed]
    public override void OnPointerDown(PointerEvent pointer)
    {
        base.OnPointerDown(pointer);
        if (!IsFocused || !TryFindIndex(pointer, out int index, out bool isAtLineEnd)) return;
        if (pointer.ClickCount == 2) editor.SelectWordAt(index);
        else if (pointer.ClickCount > 2) editor.SelectAll();
        else editor.MoveTo(index, (Keyboard.Modifiers & KeyModifiers.Shift) != 0, isAtLineEnd);
        lastChange = Time.UnscaledTime;
    }

    [Exposed]
    public virtual void OnDrag(PointerEvent pointer)
    {
        if (IsFocused && pointer.ClickCount == 1 && TryFindIndex(pointer, out int index, out bool isAtLineEnd)) editor.MoveTo(index, select: true, isAtLineEnd);
    }

    public virtual void OnPointerClick(PointerEvent pointer)
    {
    }

    [Exposed]
    public virtual void OnSubmit(UIEvent data)
    {
    }

    /// <summary>Consumes the mouse wheel in a multi-line field; otherwise passes it on to the parent.</summary>
    public virtual void OnScroll(PointerEvent pointer)
    {
        if (!IsMultiLine) UIEvents.SendUpwards(Transform.Parent?.GameObject, EventKind.Scroll, pointer);
    }

    // ---- Editing ---------------------------------------------------------------------------------------------

    protected internal override void OnFrame()
    {
        if (!IsFocused) return;
        if (!IsInteractable)
        {
            EndEditing();
            return;
        }

        string before = editor.Text;
        for (int i = 0; i < Keyboard.Strokes.Length; i++)
        {
            var stroke = Keyboard.Strokes[i];
            lastChange = Time.UnscaledTime;
            if (editor.Process(stroke) || MoveLine(stroke) || stroke.Key is not (Key.Tab or Key.Return or Key.PadEnter or Key.Escape)) continue;
            // Raises ValueChanged before EndEdit and Submitted, whose subscribers may clear the field.
            if (before != editor.Text) OnTextChanged();
            // The remaining keys belong to the newly selected field. Without this, the same Tab would leave that one, too.
            Keyboard.DropStrokes(i + 1);
            Finish(stroke);
            return;
        }

        if (before != editor.Text) OnTextChanged();
        else if (TextEntry.Composition != shownComposition) ShowText();
    }

    /// <summary>Scrolls the text of the focused field to its caret. Called after the layout, which may move the label with each typed character.</summary>
    internal static void UpdateFocused()
    {
        if (!focused) return;
        focused!.ShowCaret();
        TextEntry.Begin(focused.RectTransform.FindScreenRect());
    }

    protected internal override void OnEnable()
    {
        base.OnEnable();
        HideCaret();
        ShowText();
    }

    private void EndEditing()
    {
        if (!IsFocused) return;
        focused = null;
        TextEntry.End();
        HideCaret();
        if (TextLabel.OrNull() is { } label) ScrollTo(label, offset: 0);
        ShowText();
        EndEdit?.Invoke(Text);
    }

    /// <summary>Ends editing after Return or Escape, and after Tab if there is another control, which is then selected.</summary>
    private void Finish(in KeyStroke stroke)
    {
        if (stroke.Key == Key.Tab) Selectable.SelectNext(EventSystem.Current!, (stroke.Modifiers & KeyModifiers.Shift) != 0);
        else EventSystem.Current.OrNull()?.Select(null);
        if (stroke.Key is Key.Return or Key.PadEnter) Submitted?.Invoke(Text);
    }

    private bool MoveLine(in KeyStroke stroke)
    {
        if (!IsMultiLine || stroke.Key is not (Key.Up or Key.Down) || TextLabel.OrNull() is not { } label) return false;
        var layout = label.Layout;
        var (line, x) = layout.FindCaret(editor.Caret, editor.IsAtLineEnd);
        line += stroke.Key == Key.Up ? -1 : 1;
        if (line < 0 || line >= layout.Lines.Length) return true;
        float y = -(layout.Lines[line].Top + (layout.Lines[line].Height / 2));
        editor.MoveTo(layout.FindIndex(new Vector2(x, y), out bool isAtLineEnd), (stroke.Modifiers & KeyModifiers.Shift) != 0, isAtLineEnd);
        return true;
    }

    private void OnTextChanged()
    {
        ShowText();
        ValueChanged?.Invoke(Text);
    }

    // ---- Display ---------------------------------------------------------------------------------------------

    private void ShowText()
    {
        if (TextLabel.OrNull() is not { } label) return;
        label.Rich = false;
        label.Wrap = IsMultiLine;
        shownComposition = IsFocused ? TextEntry.Composition : "";
        string text = IsPassword ? new string(Bullet, Text.Length) : Text;
        label.Text = text.Insert(Math.Min(editor.Caret, text.Length), shownComposition);
        if (Placeholder.OrNull() is { } placeholder) placeholder.GameObject.SetActive(label.Text.Length == 0);
    }

    private void ShowCaret()
    {
        if (TextLabel.OrNull() is not { } label) return;
        // The label updates its layout when it is drawn, but the caret needs the positions now.
        _ = label.UpdatedLayout;
        int start = editor.Caret, end = start + TextEntry.CompositionCaret;
        ScrollTo(label, end);
        ShowSelection(label);
        bool isBlinkedOut = (Time.UnscaledTime - lastChange) % (BlinkTime * 2) > BlinkTime;
        ShowSpan(ref caret, label, end, end, CaretColor, !isBlinkedOut, CaretWidth);
        ShowSpan(ref underline, label, start, start + shownComposition.Length, CaretColor, shownComposition.Length > 0, 1);
    }

    private void HideCaret()
    {
        caret.OrNull()?.GameObject.SetActive(false);
        underline.OrNull()?.GameObject.SetActive(false);
        foreach (var box in selectionBoxes) box.OrNull()?.GameObject.SetActive(false);
    }

    private void ShowSelection(Label label)
    {
        var layout = label.Layout;
        int used = 0;
        for (int i = 0; editor.HasSelection && i < layout.Lines.Length; i++)
        {
            var line = layout.Lines[i];
            if (line.First == line.End) continue;
            int from = Math.Max(editor.SelectionStart, layout.Cells[line.First].Index);
            int to = Math.Min(editor.SelectionEnd, layout.Cells[line.End - 1].Index + 1);
            if (from >= to) continue;
            if (used == selectionBoxes.Count) selectionBoxes.Add(AddBox(label, "Selection"));
            Place(selectionBoxes[used++], layout.GetCaretX(from), layout.GetEndX(to), -line.Top, line.Height, SelectionColor, 2);
        }

        for (int i = used; i < selectionBoxes.Count; i++) selectionBoxes[i].GameObject.SetActive(false);
    }

    private void ShowSpan(ref Box? box, Label label, int from, int to, Color color, bool visible, float thickness)
    {
        if (!box) box = AddBox(label, "Mark");
        box!.GameObject.SetActive(visible);
        if (!visible) return;
        var layout = label.Layout;
        var (index, x) = layout.FindCaret(from, editor.IsAtLineEnd && shownComposition.Length == 0);
        var line = layout.Lines[index];
        if (from == to) Place(box, x, x + thickness, -line.Top, line.Height, color, 0);
        else Place(box, x, layout.GetEndX(to), -line.Top - line.Height + thickness, thickness, color, 0);
    }

    private static Box AddBox(Label label, string name)
    {
        var child = new GameObject(name, typeof(RectTransform), typeof(Box)) { Layer = label.GameObject.Layer };
        child.Transform.SetParent(label.Transform, keepWorldPlacement: false);
        var box = child.GetComponent<Box>()!;
        box.RaycastTarget = false;
        return box;
    }

    private static void Place(Box box, float left, float right, float top, float height, Color color, float radius)
    {
        var rect = box.RectTransform;
        rect.AnchorMin = rect.AnchorMax = rect.Pivot = new Vector2(0, 1);
        rect.AnchoredPosition = new Vector2(left, top);
        rect.SizeDelta = new Vector2(right - left, height);
        box.Color = color;
        box.Radius = radius;
        box.GameObject.SetActive(true);
    }

    /// <summary>Scrolls a single-line text that is longer than the field, so that the caret position at an index is visible.</summary>
    private void ScrollTo(Label label, int index)
    {
        if (IsMultiLine) return;
        var rect = label.RectTransform;
        float room = rect.Rect.Width - CaretWidth, x = label.Layout.GetCaretX(index);
        float offset = GetScroll(label);
        if (x + offset > room) offset = room - x;
        if (x + offset < 0) offset = -x;
        if (label.Layout.Width <= room) offset = 0;
        ScrollTo(label, offset);
    }

    private void ScrollTo(Label label, float offset)
    {
        _ = GetScroll(label);
        scrolledX = homeX + offset;
        label.RectTransform.AnchoredPosition = label.RectTransform.AnchoredPosition with { X = scrolledX };
    }

    /// <summary>Returns the label's distance from where it is while its text fits: 0 if a layout has placed it since it was scrolled.</summary>
    private float GetScroll(Label label)
    {
        float x = label.RectTransform.AnchoredPosition.X;
        if (x != scrolledX) homeX = x;
        return x - homeX;
    }

    private bool TryFindIndex(PointerEvent pointer, out int index, out bool isAtLineEnd)
    {
        (index, isAtLineEnd) = (0, false);
        if (TextLabel.OrNull() is not { } label || !label.RectTransform.TryFindPoint(pointer.Position, out var point)) return false;
        index = label.UpdatedLayout.FindIndex(point - new Vector2(label.RectTransform.Rect.X, label.RectTransform.Rect.YMax), out isAtLineEnd);
        return true;
    }
}
