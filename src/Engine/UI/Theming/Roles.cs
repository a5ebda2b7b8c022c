namespace Engine.UI.Theming;

/// <summary>What a box of the interface is there for; the theme knows how that looks.</summary>
[Exposed]
public enum SkinRole
{
    Panel = 0,

    /// <summary>A group of things on a panel.</summary>
    Card = 1,
    Popup = 2,
    Divider = 3,
    Veil = 4,
    Button = 5,

    /// <summary>The one button that a screen leads to.</summary>
    Primary = 6,

    /// <summary>A button that shows itself only when the pointer comes.</summary>
    Quiet = 7,
    Tab = 8,
    TabMark = 9,
    Field = 10,
    Track = 11,
    TrackFill = 12,
    Knob = 13,
    Switch = 14,
    Row = 15,
    Bar = 16,

    /// <summary>A control that lies on the world itself, without a panel.</summary>
    Floating = 17,
}

/// <summary>What a text is there for; the theme knows its size and colour.</summary>
[Exposed]
public enum TextRole
{
    Body = 0,
    Caption = 1,
    Heading = 2,
    Title = 3,
    Button = 4,
    OnAccent = 5,

    /// <summary>In an empty field.</summary>
    Hint = 6,

    /// <summary>The name of the game.</summary>
    Wordmark = 7,

    /// <summary>Whoever says what stands beside it.</summary>
    Speaker = 8,
}
