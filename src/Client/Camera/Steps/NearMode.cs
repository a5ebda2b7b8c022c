using KX.Core;

namespace KX.Game;

/// <summary>
/// The near mode, which shows the hero's face. Zooming in far enough starts it. Zooming out moves the camera away in two steps; only the message
/// "OUT_NEAR_MODE" ends the mode.
/// </summary>
internal sealed class NearMode(CameraGoal aim, ViewValues view, ViewModes modes, ViewTransition change, Zoom zoom) : ICameraStep
{
    private const float enterNearModeDist = 6;
    private const float nearModeHeight1 = 1.7f;
    private const float nearModeDist2 = 3;
    private const float nearModeHeight2 = 1.46f;

    /// <summary>Seconds in which the camera moves in front of the hero's face.</summary>
    private const float changeTotalTime = 0.7f;

    /// <summary>The minimum zoom strength that moves the camera from <see cref="NearModeStep.StepTwo"/> back to the face.</summary>
    private const float StrongZoom = 10;

    private bool isForbidChangeMode, isForbidPhotoModel;
    private CameraShot start;
    private bool isPrepared;
    private float changeTime;

    public event Action? OnEnterCloseShot;

    public event Action? OnLeaveCloseShot;

    public NearModeStep nearStep { get; private set; }

    private bool WantsNearer => zoom.curScaleSpeed > 0 && zoom.scaleDirection < 0;

    private bool WantsAway => zoom.curScaleSpeed > 0 && zoom.scaleDirection > 0;

    public void Enter()
    {
        modes.ShowNear();
        change.Stop();
        view.inNearMode = true;
        view.maxDistance = view.nearModeMaxDistance;
        GoToFace();
    }

    /// <summary>Ends the near mode, if it is active, and applies the view mode again that the player has chosen last.</summary>
    public void Leave(bool hasHero)
    {
        if (!view.inNearMode)
        {
            modes.Restore();
            return;
        }

        view.inNearMode = false;
        if (hasHero) aim.targetRotation = view.defaultRotation;
        aim.targetDistance = view.defaultDistance;
        zoom.curScaleSpeed = 0;
        modes.Restore();
        OnLeaveCloseShot?.Invoke();
        Facade.instance?.SendMessageCommand("CAMERA_BACK_LAST_MODE", modes.currentDataIndex);
    }

    public void ForbidTouch(bool forbidden)
    {
        if (forbidden != isForbidChangeMode && view.inNearMode) Facade.instance?.SendMessageCommand("OUT_NEAR_MODE");
        isForbidChangeMode = forbidden;
    }

    public void ForbidPhoto(bool forbidden) => isForbidPhotoModel = forbidden;

    /// <summary>Whether a zoom input is accepted: none while the camera moves to the face, and from there only zooming out.</summary>
    /// <param name="delta">Positive to zoom out.</param>
    public bool Allows(float delta) => !view.inNearMode || nearStep switch
    {
        NearModeStep.ToStepOne or NearModeStep.OneToTwo => false,
        NearModeStep.StepOne => delta > 0,
        _ => true,
    };

    public bool Take(ref CameraShot shot, in CameraFrame frame)
    {
        if (!view.inNearMode) AskToEnter();
        if (!view.inNearMode) return false;
        switch (nearStep)
        {
            case NearModeStep.StepOne when WantsAway:
                nearStep = NearModeStep.StepTwo;
                LookAtFace(frame, nearModeDist2, nearModeHeight2);
                aim.targetDistance = nearModeDist2;
                break;
            case NearModeStep.StepTwo when WantsAway:
                nearStep = NearModeStep.StepThree;
                OnLeaveCloseShot?.Invoke();
                Facade.instance?.SendMessageCommand("OUT_NEAR_PREVIOUS_TWO");
                break;
            case NearModeStep.StepTwo when WantsNearer:
                if (zoom.curScaleSpeed >= StrongZoom) GoToFace();
                zoom.curScaleSpeed = 0;
                break;
            case NearModeStep.StepThree when WantsNearer && aim.targetDistance < nearModeDist2:
                GoToFace();
                break;
        }

        return nearStep == NearModeStep.ToStepOne && Approach(ref shot, frame);
    }

    private void AskToEnter()
    {
        if (!WantsNearer || aim.targetDistance >= enterNearModeDist) return;
        zoom.curScaleSpeed = 0;
        if (isForbidChangeMode || isForbidPhotoModel) aim.targetDistance = enterNearModeDist;
        else Facade.instance?.SendMessageCommand("CHECK_ENTER_NEAR_MODE");
    }

    private void GoToFace()
    {
        nearStep = NearModeStep.ToStepOne;
        isPrepared = false;
        Facade.instance?.SendMessageCommand("ENTER_NERA_PREVIOUS_TWO");
    }

    private bool Approach(ref CameraShot shot, in CameraFrame frame)
    {
        if (!isPrepared)
        {
            (isPrepared, start, changeTime) = (true, shot, 0);
            LookAtFace(frame, view.nearModeDist1, nearModeHeight1);
        }

        changeTime += frame.Seconds;
        float progress = Mathx.SmoothStep(changeTime / changeTotalTime);
        shot.Turn(Quaternion.Lerp(start.Rotation, aim.targetRotation, progress));
        shot.Distance = aim.targetDistance = Mathx.Lerp(start.Distance, view.nearModeDist1, progress);
        shot.FieldOfView = Mathx.Lerp(start.FieldOfView, aim.targetFOV, progress);
        shot.Target = frame.LookAt;
        (shot.Offset, shot.Lag) = (view.OffsetOf(shot.Rotation), default);
        if (changeTime < changeTotalTime) return true;
        nearStep = NearModeStep.StepOne;
        OnEnterCloseShot?.Invoke();
        return true;
    }

    /// <summary>Sets the rotation of the camera's goal, for a view of the hero's face from the front.</summary>
    /// <param name="distance">The distance from the hero to the camera, in metres.</param>
    /// <param name="height">The camera's height above the hero's feet, in metres.</param>
    private void LookAtFace(in CameraFrame frame, float distance, float height)
    {
        zoom.curScaleSpeed = 0;
        if (frame.Hero is null) return;
        var from = frame.HeroPlace + (frame.HeroForward * distance) + new Vector3(0, height, 0);
        var face = frame.LookAt with { Y = frame.HeroPlace.Y + view.HeightAt(distance, aim.targetY) };
        aim.targetRotation = Mathx.LookRotation(face - from);
    }
}
