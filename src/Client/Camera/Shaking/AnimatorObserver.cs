using Engine.Animation;
using KX.Utility;

namespace KX.Game;

/// <summary>
/// Plays the camera animation selected in <see cref="ShakeHelper"/> when the animator on this object has finished a skill. Only once per
/// activation.
/// </summary>
public class AnimatorObserver : Behaviour
{
    private const string Idle = "idle";

    private Animator? animator;

    /// <summary>Whether the animator has left the idle state since this component was enabled.</summary>
    public bool isTestAnimationDoneReady { get; private set; }

    public bool isStartedCameraAnimation { get; private set; }

    protected override void OnAdded() => animator = GetComponent<Animator>();

    protected override void OnFrame()
    {
        if (isStartedCameraAnimation || !animator || isTestAnimationDoneReady == (animator!.GetState().Name != Idle)) return;
        if (!isTestAnimationDoneReady)
        {
            isTestAnimationDoneReady = true;
            return;
        }

        GameLog.Log("skill animation over");
        isStartedCameraAnimation = true;
        ShakeHelper.instance.OrNull()?.PlayTargetAnim();
    }

    protected override void OnDisable()
    {
        isTestAnimationDoneReady = isStartedCameraAnimation = false;
        ShakeHelper.instance.OrNull()?.StopTargetAnim();
    }
}
