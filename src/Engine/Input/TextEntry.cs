namespace Engine.Input;

/// <summary>Writing into a field: while it is on, keys write characters, and an input method may compose them first.</summary>
[Exposed]
public static class TextEntry
{
    private static string comingComposition = "";
    private static int comingCaret;

    [Exposed] public static bool IsOn { get; private set; }

    /// <summary>What the player is composing and has not settled on yet. Shown in the field, but not part of its text.</summary>
    public static string Composition { get; private set; } = "";

    /// <summary>Where the caret stands in the composed text.</summary>
    public static int CompositionCaret { get; private set; }

    /// <summary>Begins, or moves the place beside which the input method shows its choices: pixels from the bottom left.</summary>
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
