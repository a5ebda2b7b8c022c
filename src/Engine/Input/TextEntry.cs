namespace Engine.Input;

/// <summary>Text input for a focused field: while it is on, keys enter characters, and an input method (IME) may compose them first.</summary>
[Exposed]
public static class TextEntry
{
    private static string comingComposition = "";
    private static int comingCaret;

    [Exposed] public static bool IsOn { get; private set; }

    /// <summary>The uncommitted text of the input method (IME). Shown in the field, but not part of its text.</summary>
    public static string Composition { get; private set; } = "";

    /// <summary>The caret position within the uncommitted text of the input method, <see cref="Composition"/>.</summary>
    public static int CompositionCaret { get; private set; }

    /// <summary>The focused field in pixels from the bottom left of the window. The input method shows its candidates beside it.</summary>
    internal static Rect Field { get; private set; }

    /// <summary>Starts text input, or moves it to another position. To be called in every frame, since a focused field may move.</summary>
    /// <param name="field">The field in pixels from the bottom left of the window.</param>
    public static void Begin(Rect field)
    {
        if (IsOn && field == Field) return;
        IsOn = true;
        Field = field;
        Window.Main?.BeginTextInput(field);
    }

    public static void End()
    {
        if (!IsOn) return;
        IsOn = false;
        Compose("", 0);
        BeginFrame();
        Window.Main?.EndTextInput();
    }

    /// <param name="caret">The caret position in the text; negative if the input method doesn't set it, which means the end.</param>
    internal static void Compose(string text, int caret)
    {
        comingComposition = text;
        comingCaret = caret < 0 ? text.Length : caret;
    }

    internal static void BeginFrame()
    {
        Composition = comingComposition;
        CompositionCaret = comingCaret;
    }
}
