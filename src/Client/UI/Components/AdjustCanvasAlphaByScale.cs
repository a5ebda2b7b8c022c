using Engine.UI;

namespace KX.Utility;

/// <summary>Sets the opacity of its object according to the x scale of another object.</summary>
[Exposed]
public sealed class AdjustCanvasAlphaByScale : Behaviour
{
    /// <summary>The largest change of the scale that is ignored.</summary>
    private const float Tolerance = 0.01f;

    [Exposed] public Transform? target;

    /// <summary>The opacity over the x scale of <see cref="target"/>.</summary>
    [Exposed] public AnimationCurve proportionCurve = new();

    private CanvasGroup canvasGroup = null!;
    private float lastScaleX = float.NaN;

    protected override void OnAdded() => canvasGroup = GameObject.GetOrAddComponent<CanvasGroup>();

    protected override void OnFrame()
    {
        if (!target || MathF.Abs(target!.LocalScale.X - lastScaleX) <= Tolerance) return;
        lastScaleX = target.LocalScale.X;
        canvasGroup.Alpha = proportionCurve.Evaluate(lastScaleX);
    }
}
