namespace Engine.UI.Tweens;

/// <summary>Scales the object between two sizes.</summary>
[Exposed]
public sealed class ScaleTween : VectorTween
{
    protected override void Apply(float share) => Transform.LocalScale = At(share);
}

/// <summary>Scales the object by factors of the scale that it has, or was given since by somebody else.</summary>
[Exposed]
public sealed class ScaleTweenEx : VectorTween
{
    private Vector3 start;

    /// <summary>What the tween has made of it; null before it has.</summary>
    private Vector3? last;

    protected override void Apply(float share)
    {
        if (Transform.LocalScale != last) start = Transform.LocalScale;
        Transform.LocalScale = start * At(share);
        last = Transform.LocalScale;
    }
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
