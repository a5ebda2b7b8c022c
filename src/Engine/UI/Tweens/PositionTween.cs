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

/// <summary>The base of tweens that start from wherever the object is, and bring it back there unless somebody else has moved it since.</summary>
[Exposed]
public abstract class MoveFromPlace : BaseTween
{
    private Vector3 start;

    /// <summary>From the anchors, so that it stays right when the parent changes its size.</summary>
    private Vector3 Place
    {
        get => Transform is RectTransform rect ? new Vector3(rect.AnchoredPosition, rect.Depth) : Transform.LocalPosition;
        set
        {
            if (Transform is RectTransform rect) (rect.AnchoredPosition, rect.Depth) = (new Vector2(value.X, value.Y), value.Z);
            else Transform.LocalPosition = value;
        }
    }

    /// <summary>Where the tween has put the object; null before it has.</summary>
    private Vector3? last;

    [Exposed]
    public override void ResetTween()
    {
        if (Place == last) Place = start;
        last = null;
    }

    protected override void BegainPlay()
    {
        if (Place != last) last = null;
        base.BegainPlay();
    }

    protected void Move(Vector3 way)
    {
        if (last is null) start = Place;
        Place = start + way;
        last = Place;
    }
}

/// <summary>Moves the object by a distance from wherever it is.</summary>
[Exposed]
public sealed class MoveTween : MoveFromPlace
{
    [Exposed, Stored] public Vector3 distance { get; set; }

    protected override void Apply(float share) => Move(distance * share);
}

/// <summary>Shakes the object about its place, less and less.</summary>
[Exposed]
public sealed class ShakeTween : MoveFromPlace
{
    /// <summary>How far it goes at first, along each axis.</summary>
    [Exposed, Stored] public Vector3 strength { get; set; } = new(10, 10, 0);

    /// <summary>Shakes during the whole time.</summary>
    [Exposed, Stored] public int vibrato { get; set; } = 10;

    protected override void Apply(float share)
    {
        float angle = share * vibrato * MathF.Tau;
        var way = new Vector3(MathF.Sin(angle), MathF.Sin((angle * 1.3f) + 1), MathF.Sin(angle * 0.7f));
        Move(share >= 1 ? Vector3.Zero : strength * way * (1 - share));
    }
}
