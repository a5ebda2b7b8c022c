namespace KX.Game;

/// <summary>Plays the animations of modular characters, with root motion during skills.</summary>
public class AvatarAnimatorView : AnimatorView
{
    /// <summary>Called with the root motion of each frame.</summary>
    private Action<Vector3>? positionChangeEvent;

    public override void InitAnimatorView(long entityId)
    {
        base.InitAnimatorView(entityId);
        if (!anim) return;
        anim.Travelled -= Tell;
        anim.Travelled += Tell;
    }

    /// <summary>Enables root motion.</summary>
    public void EnableAnimMove(bool enable)
    {
        if (anim) anim.TellsTravel = enable;
    }

    public bool AnimMove() => anim.OrNull()?.TellsTravel ?? false;

    public void RegisterAnimPosChangeListener(Action<Vector3> listener) => positionChangeEvent = listener;

    private void Tell(Vector3 way) => positionChangeEvent?.Invoke(way);
}
