using Engine.UI;

namespace KX.Utility;

/// <summary>
/// A scrolling background: moves its children, two images of equal width side by side, to the left. An image that has left the view
/// reappears on the right.
/// </summary>
public sealed class LoopMoveBg : Behaviour
{
    /// <summary>The speed at which the background scrolls, in world units per second.</summary>
    public float moveSpeed = 5;

    /// <summary>The width of an image in interface units, read from the first image at the start.</summary>
    public float xDistance = 1000;

    protected override void OnFirstFrame()
    {
        if (Transform.ChildCount > 0) xDistance = ((RectTransform)Transform.GetChild(0)).SizeDelta.X;
    }

    protected override void OnFixedStep()
    {
        for (int i = 0; i < Transform.ChildCount; i++)
        {
            var child = (RectTransform)Transform.GetChild(i);
            child.Position -= child.Right * (moveSpeed * Time.FixedStep);
            if (child.AnchoredPosition.X <= -xDistance) child.AnchoredPosition = new Vector2(xDistance, 0);
            if (i > 0) AlignWith((RectTransform)Transform.GetChild(0), child);
        }
    }

    /// <summary>Moves an image to a whole number of widths from the first one, since tiny rounding errors would show as seams.</summary>
    private void AlignWith(RectTransform first, RectTransform child)
    {
        var position = first.AnchoredPosition;
        float widths = MathF.Round((child.AnchoredPosition.X - position.X) / xDistance);
        if (float.IsFinite(widths)) child.AnchoredPosition = new Vector2(position.X + (widths * xDistance), child.AnchoredPosition.Y);
    }
}
