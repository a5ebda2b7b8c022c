using Engine.Animation;

namespace KX.Game;

/// <summary>Sits on the state in which a figure stands about, and tells its owner when that begins and ends.</summary>
public sealed class SpecialIdleEvent : StateBehaviour
{
    protected override void OnEnter(Animator animator, in StateInfo state) => AnimationEventCalls.Call(animator.GameObject, new ClipEvent(0, "OnEnterIdle"));

    protected override void OnExit(Animator animator, in StateInfo state) => AnimationEventCalls.Call(animator.GameObject, new ClipEvent(0, "OnExitIdle"));
}
