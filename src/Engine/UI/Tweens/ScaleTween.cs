namespace Engine.UI.Tweens;

/// <summary>Scales the object between two sizes.</summary>
[Exposed]
public sealed class ScaleTween : FromToTween<Vector3>
{
    protected override void Apply(float share) => Transform.LocalScale = from + ((to - from) * share);
}

/// <summary>Scales the object by factors of the scale that it has when the tween first plays.</summary>
[Exposed]
public sealed class ScaleTweenEx : FromToTween<Vector3>
{
    private Vector3? start;

    protected override void Apply(float share) => Transform.LocalScale = (start ??= Transform.LocalScale) * (from + ((to - from) * share));
}

/// <summary>Changes the size of the object's rectangle.</summary>
[Exposed]
public sealed class SizeDeltaTween : FromToTween<Vector2>
{
    protected override void Apply(float share) => RectTransform.SizeDelta = from + ((to - from) * share);
}
