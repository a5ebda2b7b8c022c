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

    /// <summary>Starts text input, or moves it to another field.</summary>
    /// <param name="field">The field in pixels from the bottom left of the window. The input method shows its candidates beside it.</param>
    public static void Begin(Rect field)
    {
        IsOn = true;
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

    internal static void Compose(string text, int caret)
    {
        comingComposition = text;
        comingCaret = caret;
    }

    internal static void BeginFrame()
    {
        Composition = comingComposition;
        CompositionCaret = comingCaret;
    }
}
