using Engine.UI.Controls;
using Engine.UI.Fonts;

namespace Engine.UI.Theming;

/// <summary>The theme of the interface: colours, font sizes, distances and animation times.</summary>
/// <remarks>
/// The design: calm dark panels through which the world is visible, ivory text, thin lines, and a single amber accent
/// for what matters now. All styles are derived from these few values. Some prefabs have colours of their own, such
/// as the startup screens and progress bars.
/// </remarks>
public sealed class Theme
{
    /// <summary>The theme in use. Existing elements get the colours of a new theme when they are enabled again or their control changes its
    /// state. Existing texts keep their font and size.</summary>
    public static Theme Current { get; set; } = new();

    // ---- Colours ---------------------------------------------------------------------------------------------

    /// <summary>The background of panels, slightly transparent.</summary>
    public Color Panel { get; init; } = new(0.105f, 0.098f, 0.102f, 0.9f);

    /// <summary>The colour of text, lines and raised parts, with different opacity.</summary>
    public Color Ivory { get; init; } = new(0.965f, 0.925f, 0.86f);

    /// <summary>The colour of highlighted elements.</summary>
    public Color Accent { get; init; } = new(0.925f, 0.66f, 0.33f);

    /// <summary>The colour of text on the accent colour.</summary>
    public Color OnAccent { get; init; } = new(0.16f, 0.1f, 0.04f);

    /// <summary>The colour that darkens everything behind a modal panel.</summary>
    public Color Veil { get; init; } = new(0.04f, 0.035f, 0.045f, 0.62f);

    /// <summary>The colour of the player and allies over the game world, for example of their health bars, and of healing numbers.</summary>
    public Color Ours { get; init; } = Hex(0xFFD27A);

    /// <summary>The lighter colour for the names of the player and allies, and for the damage numbers of normal hits on opponents.</summary>
    public Color OursText { get; init; } = Hex(0xFFE3A8);

    /// <summary>The colour of opponents over the game world. Their names have the lighter <see cref="TheirsText"/>.</summary>
    public Color Theirs { get; init; } = Hex(0xA06BFF);

    public Color TheirsText { get; init; } = Hex(0xD5BFFF);

    /// <summary>The colour of damage numbers for hits on the player's side.</summary>
    public Color Wound { get; init; } = Hex(0xFF7D66);

    /// <summary>The colour of the outline of text over the game world.</summary>
    public Color Outline { get; init; } = Hex(0x1B191A, 0.69f);

    // ---- Type ------------------------------------------------------------------------------------------------

    public Font TextFont { get; init; } = Font.Default;

    /// <summary>The font of large headings.</summary>
    public Font TitleFont { get; init; } = Font.FromSystem("EB Garamond");

    /// <summary>Returns the font size of a role. From captions to titles, each size is about a quarter larger than the one before.</summary>
    public int GetSize(TextRole role) => role switch
    {
        TextRole.Caption or TextRole.Mark => 13,
        TextRole.Heading or TextRole.Countdown => 20,
        TextRole.Blow or TextRole.Wound or TextRole.Healing => 26,
        TextRole.GreatBlow => 34,
        TextRole.Title => 34,
        TextRole.Place => 64,
        TextRole.Wordmark => 104,
        _ => 16,
    };

    /// <summary>Returns the width of the text outline for a role. Those listed before <see cref="TextRole.World"/> have none (0).</summary>
    public float GetOutline(TextRole role) => role == TextRole.Place ? 3 : role >= TextRole.World ? 1.5f : 0;

    // ---- Distances and corner radii --------------------------------------------------------------------------

    public float Unit { get; init; } = 8;

    public float ControlHeight { get; init; } = 40;

    public float Radius { get; init; } = 6;

    public float PanelRadius { get; init; } = 14;

    /// <summary>The corner radius of slots and cells.</summary>
    public float SlotRadius { get; init; } = 10;

    // ---- Animation -------------------------------------------------------------------------------------------

    /// <summary>The duration of state transitions in seconds: short enough that the player never waits for them.</summary>
    public float AnswerTime { get; init; } = 0.12f;

    /// <summary>The duration of the appearance animation of panels in seconds.</summary>
    public float ArrivalTime { get; init; } = 0.22f;

    // ---- Sounds ----------------------------------------------------------------------------------------------

    private static readonly string[] sounds = [.. Enum.GetNames<SoundRole>().Select(static name => $"event:/UI/{name}")];

    public string GetSound(SoundRole role) => sounds[(int)role];

    // ---- Derived styles --------------------------------------------------------------------------------------

    /// <summary>Returns the style of a UI box by its role and the state of its control.</summary>
    public Look GetLook(SkinRole role, ControlState state, bool isOn)
    {
        var look = GetBase(role, state, isOn);
        if (state == ControlState.Disabled && role < SkinRole.Gauge) return look.Fade(0.4f);
        if (state != ControlState.Focused || !ShowsFocusRing(role)) return look;
        // The focus ring must contrast with the control.
        return look with { Line = role == SkinRole.Primary || (role == SkinRole.Switch && isOn) ? Ivory : Accent, LineWidth = 2 };
    }

    /// <summary>Returns the text colour of a role for the state of its control.</summary>
    public Color GetTextColor(TextRole role, ControlState state, bool isOn)
    {
        var color = role switch
        {
            TextRole.OnAccent => OnAccent,
            TextRole.Speaker => Accent,
            TextRole.Caption or TextRole.Hint => Shade(0.58f),
            TextRole.Ours or TextRole.Blow => OursText,
            TextRole.Theirs => TheirsText,
            TextRole.Wound => Wound,
            TextRole.Healing => Ours,
            TextRole.GreatBlow => Accent,
            TextRole.Button when isOn => Accent,
            TextRole.Button => Shade(state is ControlState.Hover or ControlState.Pressed or ControlState.Focused ? 1 : 0.82f),
            _ => Ivory,
        };
        return state == ControlState.Disabled ? color.WithAlpha(color.A * 0.45f) : color;
    }

    private Look GetBase(SkinRole role, ControlState state, bool isOn) => role switch
    {
        SkinRole.Panel => new Look(Panel, Shade(0.1f), 1, PanelRadius) { Shadow = 28 },
        SkinRole.Card => new Look(Shade(0.035f), Shade(0.06f), 1, Radius + 4),
        SkinRole.Popup => new Look(Panel.WithAlpha(0.98f), Shade(0.16f), 1, Radius + 2) { Shadow = 20 },
        SkinRole.Divider => new Look(Shade(0.09f), default, 0, 0),
        SkinRole.Veil => new Look(Veil, default, 0, 0),
        SkinRole.Button => new Look(Raised(state, 0.075f), Shade(state == ControlState.Hover ? 0.3f : 0.16f), 1, Radius),
        SkinRole.Primary => new Look(Lit(state), Color.Clear, 0, Radius),
        SkinRole.Quiet => new Look(Raised(state, 0), Color.Clear, 0, Radius),
        SkinRole.Tab => new Look(isOn ? Accent.WithAlpha(0.13f) : Raised(state, 0), Color.Clear, 0, Radius),
        SkinRole.TabMark => new Look(isOn ? Accent : Accent.WithAlpha(0), default, 0, 2),
        SkinRole.Field => new Look(new Color(0, 0, 0, state == ControlState.Hover ? 0.2f : 0.28f), Shade(state == ControlState.Hover ? 0.28f : 0.14f), 1, Radius),
        SkinRole.Track => new Look(Shade(0.16f), default, 0, 99),
        SkinRole.TrackFill => new Look(Lit(state), default, 0, 99),
        SkinRole.Knob => new Look(Ivory, new Color(0, 0, 0, 0.25f), 1, 99) { Shadow = 6, Scale = state == ControlState.Pressed ? 1.15f : state == ControlState.Normal ? 1 : 1.08f },
        SkinRole.Switch => new Look(isOn ? Lit(state) : Shade(state == ControlState.Hover ? 0.22f : 0.15f), Color.Clear, 0, 99),
        SkinRole.Row => new Look(isOn ? Accent.WithAlpha(0.15f) : Raised(state, 0), Color.Clear, 0, Radius),
        SkinRole.Floating => new Look(Panel.WithAlpha(state == ControlState.Hover ? 0.86f : 0.72f), Shade(state == ControlState.Hover ? 0.3f : 0.12f), 1, Radius),
        SkinRole.Slot => new Look(Panel.WithAlpha(state == ControlState.Pressed ? 0.9f : 0.72f), Shade(state == ControlState.Hover ? 0.34f : 0.14f), 1, SlotRadius),
        SkinRole.Cell => new Look(isOn ? Accent.WithAlpha(0.13f) : Raised(state, 0.035f), isOn ? Accent : Shade(state == ControlState.Hover ? 0.22f : 0.07f), isOn ? 1.5f : 1, SlotRadius),
        SkinRole.Gauge => new Look(Panel.WithAlpha(0.78f), default, 0, 99),
        SkinRole.Ours => new Look(Ours, default, 0, 99),
        SkinRole.Theirs => new Look(Theirs, default, 0, 99),
        SkinRole.Ring => new Look(Color.Clear, Accent, 2, SlotRadius),
        SkinRole.Bar => new Look(Shade(state == ControlState.Normal ? 0.2f : 0.4f), default, 0, 99),
        _ => new Look(Color.Clear, default, 0, 0),
    };

    /// <summary>Whether boxes of a role show the focus ring of their control.</summary>
    private static bool ShowsFocusRing(SkinRole role) =>
        role is SkinRole.Button or SkinRole.Primary or SkinRole.Quiet or SkinRole.Tab or SkinRole.Field or SkinRole.Knob or SkinRole.Switch or SkinRole.Row or SkinRole.Floating or SkinRole.Cell;

    private Color Shade(float alpha) => Ivory.WithAlpha(alpha);

    private static Color Hex(uint rgb, float alpha = 1) => new((rgb >> 16) / 255f, ((rgb >> 8) & 255) / 255f, (rgb & 255) / 255f, alpha);

    private Color Raised(ControlState state, float rest) => Shade(state switch
    {
        ControlState.Hover => rest + 0.055f,
        ControlState.Pressed => rest + 0.025f,
        _ => rest,
    });

    private Color Lit(ControlState state) => state switch
    {
        ControlState.Hover => Color.Lerp(Accent, Color.White, 0.14f),
        ControlState.Pressed => Color.Lerp(Accent, Color.Black, 0.12f),
        _ => Accent,
    };
}
