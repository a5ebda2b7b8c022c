namespace KX.Game;

/// <summary>Plays the movements of people, whose skills may carry them along.</summary>
public class AvatarAnimatorView : AnimatorView
{
    /// <summary>Hears how far the movement went in each frame.</summary>
    private Action<Vector3>? positionChangeEvent;

    /// <summary>Lets the movement carry the entity.</summary>
    public void EnableAnimMove(bool enable)
    {
    }

    public bool AnimMove() => false;

    public void RegisterAnimPosChangeListener(Action<Vector3> listener) => positionChangeEvent = listener;
}
