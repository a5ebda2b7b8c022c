namespace Engine.UI.Tweens;

/// <summary>Animates the position of an interface element relative to its anchors.</summary>
[Exposed]
public sealed class PositionTween : VectorTween
{
    protected override void Apply(float progress)
    {
        var at = At(progress);
        RectTransform.AnchoredPosition = new Vector2(at.X, at.Y);
        RectTransform.Depth = at.Z;
    }
}

/// <summary>Animates the object's local position.</summary>
[Exposed]
public sealed class MovePosition : VectorTween
{
    protected override void Apply(float progress) => Transform.LocalPosition = At(progress);
}

/// <summary>Base class of tweens that start at the object's current position, and override other movement while they run. A reset moves the
/// object back to the start, unless other code has moved it since the last step.</summary>
[Exposed]
public abstract class MoveFromPlace : BaseTween
{
    private Vector3 start;

    /// <summary>The object's local position; for a <see cref="UI.RectTransform"/>, relative to its anchors, so that it stays valid when the parent is
    /// resized.</summary>
    private Vector3 Place
    {
        get => Transform is RectTransform rect ? new Vector3(rect.AnchoredPosition, rect.Depth) : Transform.LocalPosition;
        set
        {
            if (Transform is RectTransform rect) (rect.AnchoredPosition, rect.Depth) = (new Vector2(value.X, value.Y), value.Z);
            else Transform.LocalPosition = value;
        }
    }

    /// <summary>The last position that the tween has set; null if the next call of <see cref="Move"/> starts from the object's
    /// current position.</summary>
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

    protected void Move(Vector3 offset)
    {
        if (last is null) start = Place;
        Place = start + offset;
        last = Place;
    }
}

/// <summary>Moves the object by a distance from its current position.</summary>
[Exposed]
public sealed class MoveTween : MoveFromPlace
{
    [Exposed, Stored] public Vector3 distance { get; set; }

    protected override void Apply(float progress) => Move(distance * progress);
}

/// <summary>Shakes the object around its position, with decreasing strength.</summary>
[Exposed]
public sealed class ShakeTween : MoveFromPlace
{
    /// <summary>The initial amplitude along each axis, in units of the local position.</summary>
    [Exposed, Stored] public Vector3 strength { get; set; } = new(10, 10, 0);

    /// <summary>The number of shakes over the whole duration.</summary>
    [Exposed, Stored] public int vibrato { get; set; } = 10;

    protected override void Apply(float progress)
    {
        float angle = progress * vibrato * MathF.Tau;
        var offset = new Vector3(MathF.Sin(angle), MathF.Sin((angle * 1.3f) + 1), MathF.Sin(angle * 0.7f));
        Move(progress >= 1 ? Vector3.Zero : strength * offset * (1 - progress));
    }
}
