/*
 * Blends a box from the look it shows now to the one the theme gives for its role and control
 * state. Aim fixes both ends, and Show writes the mix for a progress value to the Box.
 */
namespace Engine.UI.Theming;

/// <summary>Applies the theme to the <see cref="Box"/> on its object.</summary>
[Exposed]
public sealed class Skin : ControlPart
{
    private Look from;
    private Look to;
    private Look shown;

    [Exposed, Stored]
    public SkinRole Role
    {
        get;
        set
        {
            field = value;
            Dress();
        }
    }

    protected override void Aim()
    {
        // Starting from the last look shown, not from the old target, keeps an interrupted
        // transition from jumping.
        from = shown;
        to = Theme.GetLook(Role, State, IsOn);
    }

    protected override void Show(float progress)
    {
        shown = Look.Lerp(from, to, progress);
        if (GetComponent<Box>() is not { } box) return;
        box.Color = shown.Fill;
        box.LineColor = shown.Line;
        box.LineWidth = shown.LineWidth;
        box.Radius = shown.Radius;
        box.ShadowSize = shown.Shadow;
        box.ShadowOffset = new Vector2(0, -shown.Shadow / 4);
        box.ShadowColor = new Color(0, 0, 0, 0.45f);
        if (Transform.LocalScale.X != shown.Scale) Transform.LocalScale = new Vector3(shown.Scale);
    }
}
