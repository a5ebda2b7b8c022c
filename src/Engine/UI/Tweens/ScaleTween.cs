namespace Engine.UI.Tweens;

/// <summary>Animates the object's scale.</summary>
[Exposed]
public sealed class ScaleTween : VectorTween
{
    protected override void Apply(float progress) => Transform.LocalScale = At(progress);
}

/// <summary>Animates a factor on the object's own scale, which other code may change meanwhile.</summary>
[Exposed]
public sealed class ScaleTweenEx : VectorTween
{
    private Vector3 start;

    /// <summary>The last scale that the tween has set; null before the first one.</summary>
    private Vector3? last;

    protected override void Apply(float progress)
    {
        if (Transform.LocalScale != last) start = Transform.LocalScale;
        Transform.LocalScale = start * At(progress);
        last = Transform.LocalScale;
    }
}

/// <summary>Animates <see cref="RectTransform.SizeDelta"/>, which is the size of the rectangle unless its anchors stretch it.</summary>
[Exposed]
public sealed class SizeDeltaTween : BaseTween
{
    [Exposed, Stored] public Vector2 from { get; set; }

    [Exposed, Stored] public Vector2 to { get; set; }

    [Exposed]
    public override void ResetTween() => Apply(0);

    protected override void Apply(float progress) => RectTransform.SizeDelta = from + ((to - from) * progress);
}
