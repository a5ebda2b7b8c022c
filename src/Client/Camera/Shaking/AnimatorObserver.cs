using Engine.Animation;
using KX.Utility;

namespace KX.Game;

/// <summary>Starts the camera animation when the model beside it has played a skill animation and is idle again.</summary>
public class AnimatorObserver : Behaviour
{
    private const string Idle = "idle";

    private Animator? animator;

    /// <summary>Whether the skill animation has started.</summary>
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
