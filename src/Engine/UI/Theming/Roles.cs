namespace Engine.UI.Theming;

/// <summary>The role of a box in the interface, from which the theme derives its style. The values are stored.</summary>
[Exposed]
public enum SkinRole
{
    Panel = 0,

    /// <summary>A group of elements on a panel.</summary>
    Card = 1,
    Popup = 2,
    Divider = 3,
    Veil = 4,
    Button = 5,

    /// <summary>The main button of a screen.</summary>
    Primary = 6,

    /// <summary>A button whose box is visible only while it is hovered, pressed or focused.</summary>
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

    /// <summary>A control, or the background of a text, directly over the game world.</summary>
    Floating = 17,

    /// <summary>A box of the HUD over the game world, such as a quick slot.</summary>
    Slot = 18,

    /// <summary>A cell on a panel for one item, skill or key.</summary>
    Cell = 19,

    // The following roles only display something and are never shown as disabled.

    /// <summary>The background of a bar over the game world.</summary>
    Gauge = 20,

    /// <summary>An element of the player and allies: the fill of a bar, a marker.</summary>
    Ours = 21,

    /// <summary>An element of opponents, such as the fill of a health bar.</summary>
    Theirs = 22,

    /// <summary>A ring that highlights an element, such as the selected one.</summary>
    Ring = 23,
}

/// <summary>The role of a text, from which the theme derives its size and colour. The values are stored.</summary>
[Exposed]
public enum TextRole
{
    Body = 0,
    Caption = 1,
    Heading = 2,
    Title = 3,
    Button = 4,
    OnAccent = 5,

    /// <summary>The placeholder in an empty input field.</summary>
    Hint = 6,

    /// <summary>The name of the game.</summary>
    Wordmark = 7,

    /// <summary>The name of another player in the chat, and other text in the accent colour.</summary>
    Speaker = 8,

    /// <summary>Text directly over the game world, readable on any background.</summary>
    World = 9,

    /// <summary>The names of the player and allies over the game world.</summary>
    Ours = 10,

    /// <summary>The names of opponents over the game world.</summary>
    Theirs = 11,

    /// <summary>Small outlined text, such as the key or the item count on a slot.</summary>
    Mark = 12,

    /// <summary>The damage number of a hit on an opponent.</summary>
    Blow = 13,

    /// <summary>The damage number of a critical hit on an opponent.</summary>
    GreatBlow = 14,

    /// <summary>The damage number of a hit on the player's side.</summary>
    Wound = 15,
    Healing = 16,

    /// <summary>The remaining cooldown of a quick slot in seconds.</summary>
    Countdown = 17,

    /// <summary>The name of a place, shown for a moment over the game world.</summary>
    Place = 18,
}

/// <summary>The role of an interface sound. The values are stored.</summary>
[Exposed]
public enum SoundRole
{
    None = 0,
    Press = 1,
    Back = 2,

    /// <summary>A panel opens.</summary>
    Open = 3,

    /// <summary>A cooldown is over.</summary>
    Ready = 4,

    /// <summary>The player has received or equipped something.</summary>
    Taken = 5,

    /// <summary>The player's action isn't possible.</summary>
    Refused = 6,

    /// <summary>A number picker is turned.</summary>
    Notch = 7,
}
