using Engine.UI;

namespace KX.Utility;

/// <summary>Lets its children, pictures of one width that lie side by side, drift to the left. Whatever has left begins again on the right.</summary>
public sealed class LoopMoveBg : Behaviour
{
    /// <summary>Units of the world in a second.</summary>
    public float moveSpeed = 5;

    /// <summary>How wide one of them is; the first tells it.</summary>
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
            if (i > 0) LieBeside((RectTransform)Transform.GetChild(0), child);
        }
    }

    /// <summary>Steps and wraps leave tiny errors, and each would show as a seam.</summary>
    private void LieBeside(RectTransform first, RectTransform child)
    {
        var place = first.AnchoredPosition;
        float widths = MathF.Round((child.AnchoredPosition.X - place.X) / xDistance);
        if (float.IsFinite(widths)) child.AnchoredPosition = new Vector2(place.X + (widths * xDistance), child.AnchoredPosition.Y);
    }
}
