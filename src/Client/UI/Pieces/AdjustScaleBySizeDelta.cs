using Engine.UI;
using KX.Core;

namespace KX.Utility;

/// <summary>Scales an object with a rectangle of the interface: the rectangle's width sets the x scale, its height the z scale.</summary>
public sealed class AdjustScaleBySizeDelta : Behaviour
{
    /// <summary>Smaller changes of the size are ignored.</summary>
    private const float Tolerance = 0.1f;

    public RectTransform? target;
    public Vector2 proportion = Vector2.One;

    private Vector2 lastSizeDelta;
    private bool hasComplained;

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
        else if (!hasComplained)
        {
            hasComplained = true;
            Log.Error($"{LogTexts.NoTarget}{this}");
        }
    }
}
