namespace KX.Game;

/// <summary>Plays the animations of modular characters, with root motion during skills.</summary>
public class AvatarAnimatorView : AnimatorView
{
    /// <summary>Called in each frame with root motion. The argument is the movement in world space.</summary>
    private Action<Vector3>? positionChangeEvent;

    public override void InitAnimatorView(long entityId)
    {
        base.InitAnimatorView(entityId);
        if (!anim) return;
        anim.Travelled -= OnTravelled;
        anim.Travelled += OnTravelled;
    }

    /// <summary>Enables or disables root motion. The registered listener receives the movement, and must apply it to the entity.</summary>
    public void EnableAnimMove(bool enable)
    {
        if (anim) anim.TellsTravel = enable;
    }

    public bool AnimMove() => anim.OrNull()?.TellsTravel ?? false;

    public void RegisterAnimPosChangeListener(Action<Vector3> listener) => positionChangeEvent = listener;

    private void OnTravelled(Vector3 way) => positionChangeEvent?.Invoke(way);
}
