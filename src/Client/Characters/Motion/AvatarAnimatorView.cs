namespace KX.Game;

/// <summary>Plays the movements of people, whose skills may carry them along.</summary>
public class AvatarAnimatorView : AnimatorView
{
    /// <summary>Hears how far the movement went in each frame.</summary>
    private Action<Vector3>? positionChangeEvent;

    public override void InitAnimatorView(long entityId)
    {
        base.InitAnimatorView(entityId);
        if (!anim) return;
        anim.Travelled -= Tell;
        anim.Travelled += Tell;
    }

    /// <summary>Lets the movement carry the entity.</summary>
    public void EnableAnimMove(bool enable)
    {
        if (anim) anim.TellsTravel = enable;
    }

    public bool AnimMove() => anim.OrNull()?.TellsTravel ?? false;

    public void RegisterAnimPosChangeListener(Action<Vector3> listener) => positionChangeEvent = listener;

    private void Tell(Vector3 way) => positionChangeEvent?.Invoke(way);
}
