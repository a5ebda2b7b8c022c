namespace Engine.UI.Tweens;

/// <summary>Scales the object between two sizes.</summary>
[Exposed]
public sealed class ScaleTween : VectorTween
{
    protected override void Apply(float share) => Transform.LocalScale = At(share);
}

/// <summary>Scales the object by factors of the scale that it has when the tween first plays.</summary>
[Exposed]
public sealed class ScaleTweenEx : VectorTween
{
    private Vector3? start;

    protected override void Apply(float share) => Transform.LocalScale = (start ??= Transform.LocalScale) * At(share);
}

/// <summary>Changes the size of the object's rectangle.</summary>
[Exposed]
public sealed class SizeDeltaTween : BaseTween
{
    [Exposed, Stored] public Vector2 from { get; set; }

    [Exposed, Stored] public Vector2 to { get; set; }

    [Exposed]
    public override void ResetTween() => Apply(0);

    protected override void Apply(float share) => RectTransform.SizeDelta = from + ((to - from) * share);
}
