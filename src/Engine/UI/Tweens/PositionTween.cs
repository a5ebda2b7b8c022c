namespace Engine.UI.Tweens;

/// <summary>Moves the object between two places, seen from its anchors.</summary>
[Exposed]
public sealed class PositionTween : VectorTween
{
    protected override void Apply(float share)
    {
        var at = At(share);
        RectTransform.AnchoredPosition = new Vector2(at.X, at.Y);
        RectTransform.Depth = at.Z;
    }
}

/// <summary>Moves the object between two places in its parent's space.</summary>
[Exposed]
public sealed class MovePosition : VectorTween
{
    protected override void Apply(float share) => Transform.LocalPosition = At(share);
}

/// <summary>Moves the object by a distance from wherever it is.</summary>
[Exposed]
public sealed class MoveTween : BaseTween
{
    private Vector3? start;

    [Exposed, Stored] public Vector3 distance { get; set; }

    [Exposed]
    public override void ResetTween()
    {
        if (start is { } place) Transform.LocalPosition = place;
        start = null;
    }

    protected override void Apply(float share) => Transform.LocalPosition = (start ??= Transform.LocalPosition) + (distance * share);
}

/// <summary>Shakes the object about its place, less and less.</summary>
[Exposed]
public sealed class ShakeTween : BaseTween
{
    private Vector3? start;

    /// <summary>How far it goes at first, along each axis.</summary>
    [Exposed, Stored] public Vector3 strength { get; set; } = new(10, 10, 0);

    /// <summary>Shakes during the whole time.</summary>
    [Exposed, Stored] public int vibrato { get; set; } = 10;

    [Exposed]
    public override void ResetTween()
    {
        if (start is { } place) Transform.LocalPosition = place;
        start = null;
    }

    protected override void Apply(float share)
    {
        start ??= Transform.LocalPosition;
        float angle = share * vibrato * MathF.Tau;
        var way = new Vector3(MathF.Sin(angle), MathF.Sin((angle * 1.3f) + 1), MathF.Sin(angle * 0.7f));
        Transform.LocalPosition = start.Value + (share >= 1 ? Vector3.Zero : strength * way * (1 - share));
    }
}
