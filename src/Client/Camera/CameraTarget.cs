namespace KX.Game;

/// <summary>The transform that the camera follows: one on the hero, or temporarily another.</summary>
public sealed class CameraTarget : ICameraStep
{
    private Transform? own, other;
    private bool isFrozen;

    /// <summary>The transform that the camera follows now; null while it is frozen.</summary>
    public Transform? lookAtTransform => isFrozen ? null : other.OrNull() ?? own.OrNull();

    public void Begin(Transform hero) => own = hero;

    /// <summary>Sets the height above the hero's feet at which the camera looks. No effect while another transform is followed.</summary>
    internal void SetHeight(float height)
    {
        if (!own || other) return;
        var place = own.LocalPosition;
        if (place.Y != height) own.LocalPosition = place with { Y = height };
    }

    internal void Freeze() => isFrozen = true;

    /// <summary>Ends a freeze: the camera follows its previous target again. Without a freeze, it returns to the hero.</summary>
    internal void Unfreeze()
    {
        if (!isFrozen) other = null;
        isFrozen = false;
    }

    /// <summary>Follows another transform, such as the copy of a bitten hero, and ends a freeze. Null has no effect.</summary>
    internal void Follow(Transform? target)
    {
        if (target) (other, isFrozen) = (target, false);
    }

    public void Return() => (other, isFrozen) = (null, false);

    /// <summary>Returns true while the camera is frozen, to skip the later steps: it has no target then.</summary>
    public bool Take(ref CameraShot shot, in CameraFrame frame) => frame.IsFrozen;
}
