namespace KX.Game;

/// <summary>Whom the camera follows. It can be lent to somebody else, and comes back.</summary>
public sealed class CameraTarget
{
    private Transform? originLookAtTransform;

    /// <summary>Null: the camera is frozen.</summary>
    public Transform? lookAtTransform { get; set; }

    public void Freeze() => (originLookAtTransform, lookAtTransform) = (lookAtTransform, null);

    public void Unfreeze()
    {
        if (originLookAtTransform) lookAtTransform = originLookAtTransform;
    }

    /// <summary>Follows what has the hero in its jaws. The first who was followed is kept.</summary>
    public void Follow(Transform? jaws) => (originLookAtTransform, lookAtTransform) = (originLookAtTransform.OrNull() ?? lookAtTransform, jaws);

    public void Return() => lookAtTransform = originLookAtTransform;

    /// <summary>Follows somebody else for a while.</summary>
    public void Lend(Transform? other)
    {
        originLookAtTransform = lookAtTransform;
        if (other) lookAtTransform = other;
    }
}
