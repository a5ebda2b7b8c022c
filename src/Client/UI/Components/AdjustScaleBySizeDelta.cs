using Engine.UI;
using KX.Core;

namespace KX.Utility;

/// <summary>
/// Scales its object to the size of a rectangle in the interface, times <see cref="proportion"/>. The width becomes the x scale, the height the z
/// scale.
/// </summary>
public sealed class AdjustScaleBySizeDelta : Behaviour
{
    /// <summary>The largest change of width or height that is ignored, in interface units.</summary>
    private const float Tolerance = 0.1f;

    public RectTransform? target;
    public Vector2 proportion = Vector2.One;

    private Vector2 lastSizeDelta;
    private bool hasLoggedError;

    public void SetScale()
    {
        lastSizeDelta = target!.Rect.Size;
        Transform.LocalScale = new Vector3(lastSizeDelta.X * proportion.X, Transform.LocalScale.Y, lastSizeDelta.Y * proportion.Y);
    }

    protected override void OnFirstFrame()
    {
        if (target) SetScale();
    }

    protected override void OnFrame()
    {
        if (target)
        {
            var change = Vector2.Abs(target.Rect.Size - lastSizeDelta);
            if (change.X > Tolerance || change.Y > Tolerance) SetScale();
        }
        else if (!hasLoggedError)
        {
            hasLoggedError = true;
            Log.Error($"{LogTexts.NoTarget}{this}");
        }
    }
}
