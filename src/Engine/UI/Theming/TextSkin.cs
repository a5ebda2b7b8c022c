namespace Engine.UI.Theming;

/// <summary>Styles the label on its object by the theme: font, size and colour.</summary>
/// <remarks>The theme's colour is multiplied by the label's own. Font and size are set only when the role changes, so that scripts can
/// override them.</remarks>
[Exposed]
public sealed class TextSkin : ControlPart
{
    private const int None = -1;

    /// <summary>The role whose font and size were set last; -1 for none. Stored, so that a copy of the object keeps a size set by a script.</summary>
    [Stored] private int styledRole = None;

    private Color from;
    private Color to;

    [Exposed, Stored]
    public TextRole Role
    {
        get;
        set
        {
            field = value;
            Dress();
        }
    }

    /// <summary>Returns the colour of a role, for parts of a text and for elements without this component.</summary>
    [Exposed] public static Color ColorOf(TextRole role) => Theme.Current.GetTextColor(role, Controls.ControlState.Normal, isOn: false);

    protected override void Aim()
    {
        if (GetComponent<Label>() is not { } label) return;
        if (styledRole != (int)Role) SetStyle(label);
        from = label.Tint;
        to = Theme.GetTextColor(Role, State, IsOn);
    }

    private void SetStyle(Label label)
    {
        styledRole = (int)Role;
        label.FontSize = Theme.GetSize(Role);
        label.Font = Role is TextRole.Title or TextRole.Wordmark or TextRole.Place ? Theme.TitleFont : Theme.TextFont;
        label.FontStyle = IsBold(Role) ? Fonts.FontStyle.Bold : Fonts.FontStyle.Normal;
        if (Role is TextRole.Body or TextRole.Speaker) label.LineSpacing = 1.2f;
        if (Theme.GetOutline(Role) is > 0 and var outline) (label.OutlineWidth, label.OutlineColor) = (outline, Theme.Outline);
    }

    private static bool IsBold(TextRole role) =>
        role is TextRole.Heading or TextRole.OnAccent or TextRole.Blow or TextRole.GreatBlow or TextRole.Wound or TextRole.Healing or TextRole.Countdown;

    protected override void Show(float progress)
    {
        if (GetComponent<Label>() is { } label) label.Tint = Color.Lerp(from, to, progress);
    }
}
