namespace KX.Game;

/// <summary>Whom the camera follows: the hero, or whoever he is lent to for a while.</summary>
public sealed class CameraTarget : ICameraStep
{
    private Transform? own, other;
    private bool isFrozen;

    /// <summary>Null: the camera is frozen.</summary>
    public Transform? lookAtTransform => isFrozen ? null : other.OrNull() ?? own.OrNull();

    public void Begin(Transform hero) => own = hero;

    /// <summary>Looks higher or lower at the hero. Whoever else is followed stays as he is.</summary>
    internal void Raise(float height)
    {
        if (!own || other) return;
        var place = own.LocalPosition;
        if (place.Y != height) own.LocalPosition = place with { Y = height };
    }

    internal void Freeze() => isFrozen = true;

    /// <summary>Goes on; when it was not frozen, back to the hero.</summary>
    internal void Unfreeze()
    {
        if (!isFrozen) other = null;
        isFrozen = false;
    }

    /// <summary>Follows somebody else: what has the hero in its jaws, or whom a script wants to be seen.</summary>
    internal void Follow(Transform? somebody)
    {
        if (somebody) (other, isFrozen) = (somebody, false);
    }

    public void Return() => (other, isFrozen) = (null, false);

    /// <summary>Whoever comes after it needs somebody to follow.</summary>
    public bool Take(ref CameraShot shot, in CameraFrame frame) => frame.IsFrozen;
}
