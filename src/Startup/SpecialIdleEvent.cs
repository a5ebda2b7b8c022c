using Engine.Animation;

namespace KX.Game;

/// <summary>Raises the animation events OnEnterIdle and OnExitIdle when the animator state that it belongs to begins and ends.</summary>
public sealed class SpecialIdleEvent : StateBehaviour
{
    protected override void OnEnter(Animator animator, in StateInfo state) => AnimationEventCalls.Call(animator.GameObject, new ClipEvent(0, "OnEnterIdle"));

    protected override void OnExit(Animator animator, in StateInfo state) => AnimationEventCalls.Call(animator.GameObject, new ClipEvent(0, "OnExitIdle"));
}
