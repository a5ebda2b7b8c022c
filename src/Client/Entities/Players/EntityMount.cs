using Scripting;

namespace KX.Entites;

/// <summary>A mount, such as a horse.</summary>
[Exposed]
public class EntityMount : MovableEntity
{
    public override void OnCreateEntity(LuaTable proxy)
    {
        base.OnCreateEntity(proxy);
        CreateModelView();
        ChangeModel(proxy);
        CreateEffectView();
        CreateAudioView();
    }

    /// <summary>Plays the running animation at the rate that matches a speed.</summary>
    /// <param name="moveSpeed">The speed of its rider, in metres per second.</param>
    [Exposed] public void StartMoveAnim(float moveSpeed) => animatorView.OrNull()?.StartMove(moveSpeed / (normalRunAnimSpeed * modelScale));

    [Exposed] public override void StopMoveAnim() => animatorView.OrNull()?.StopMove();

    [Exposed] public void PlayJumpAnim() => SetJumping(true);

    public override bool IsJumping() => animatorView.OrNull()?.isJumping ?? false;

    [Exposed] public override void OnJumpEnd() => SetJumping(false);
}
