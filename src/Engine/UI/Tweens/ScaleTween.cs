namespace Engine.UI.Tweens;

/// <summary>Animates the scale.</summary>
[Exposed]
public sealed class ScaleTween : VectorTween
{
    protected override void Apply(float share) => Transform.LocalScale = At(share);
}

/// <summary>Animates a factor on the object's own scale, which other code may change meanwhile.</summary>
[Exposed]
public sealed class ScaleTweenEx : VectorTween
{
    private Vector3 start;

    /// <summary>The last scale that the tween has set; null before the first one.</summary>
    private Vector3? last;

    protected override void Apply(float share)
    {
        if (Transform.LocalScale != last) start = Transform.LocalScale;
        Transform.LocalScale = start * At(share);
        last = Transform.LocalScale;
    }
}

/// <summary>Animates the size of the object's rectangle.</summary>
[Exposed]
public sealed class SizeDeltaTween : BaseTween
{
    [Exposed, Stored] public Vector2 from { get; set; }

    [Exposed, Stored] public Vector2 to { get; set; }

    [Exposed]
    public override void ResetTween() => Apply(0);

    protected override void Apply(float share) => RectTransform.SizeDelta = from + ((to - from) * share);
}
