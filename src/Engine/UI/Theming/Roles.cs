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

    /// <summary>Something at hand on the world: a skill, or a thing.</summary>
    Slot = 18,

    /// <summary>A place for one thing among many on a panel.</summary>
    Cell = 19,

    // From here on they only show something, and never look switched off.

    /// <summary>What a bar on the world fills.</summary>
    Gauge = 20,

    /// <summary>What belongs to the player's side: the fill of a bar, a mark.</summary>
    Ours = 21,

    /// <summary>What belongs to foes.</summary>
    Theirs = 22,

    /// <summary>Goes around the one thing that counts now.</summary>
    Ring = 23,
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

    /// <summary>On the world itself, readable before any land.</summary>
    World = 9,

    /// <summary>The names of the player's side on the world.</summary>
    Ours = 10,

    /// <summary>The names of foes on the world.</summary>
    Theirs = 11,

    /// <summary>The key or the count on a slot.</summary>
    Mark = 12,

    /// <summary>What the player's blow takes from a foe.</summary>
    Blow = 13,
    GreatBlow = 14,

    /// <summary>What a foe's blow takes.</summary>
    Wound = 15,
    Healing = 16,

    /// <summary>The seconds on a slot until it is ready.</summary>
    Countdown = 17,

    /// <summary>The name of a place, over the world for a moment.</summary>
    Place = 18,
}

/// <summary>What the interface lets be heard.</summary>
[Exposed]
public enum SoundRole
{
    None = 0,
    Press = 1,
    Back = 2,

    /// <summary>A panel comes.</summary>
    Open = 3,

    /// <summary>What had to wait can be used again.</summary>
    Ready = 4,

    /// <summary>The player has got something.</summary>
    Taken = 5,

    /// <summary>What the player wants can't be.</summary>
    Refused = 6,

    /// <summary>A wheel moves on by one.</summary>
    Notch = 7,
}
