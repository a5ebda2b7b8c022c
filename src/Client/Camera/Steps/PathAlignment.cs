using KX.Core;

namespace KX.Game;

/// <summary>Turns the camera behind a hero who has followed a path for <see cref="ViewValues.naviRotateStartTime"/>.</summary>
internal sealed class PathAlignment(ViewValues view, DragRotation drag, SmoothTurn turning) : ICameraStep
{
    /// <summary>The hero's turning speed that ends a <see cref="Pause"/> of the alignment, in degrees per second.</summary>
    private const float TurnSpeed = 30;

    private bool needNaviRotate, naviRotateStart, naviRotating, pausedW;

    /// <summary>During a <see cref="Pause"/>, the hero's heading in the last frame, in degrees. Null until the first frame after a reset.</summary>
    private float? naviW;
    private float naviWTime;

    public void Start()
    {
        if (view.inNearMode || GameSettings.OfPlayer?.Get("cameraAutoRotate", false) != true) return;
        Stop();
        needNaviRotate = true;
    }

    public void Stop()
    {
        ResetTimer();
        needNaviRotate = pausedW = false;
    }

    /// <summary>Pauses the alignment after the player or a script has turned the camera, until the hero turns faster than <see cref="TurnSpeed"/>.</summary>
    public void Pause()
    {
        if (!needNaviRotate) return;
        ResetTimer();
        pausedW = true;
    }

    public bool Take(ref CameraShot shot, in CameraFrame frame)
    {
        if (!needNaviRotate || ViewValues.isLockedView || drag.cameraDragging || frame.Hero is not { forbidCameraAutoRotate: false } hero) return false;
        if (hero.CallLua<bool>("hasRotateBossTarget")) return false;
        if (hero.StickInputing())
        {
            Stop();
            return false;
        }

        var ahead = frame.HeroForward with { Y = 0 };
        TrackHeading(Mathx.ToEuler(frame.HeroRotation).Y, frame.Seconds);
        if (!naviRotateStart) return false;
        float angle = Mathx.Angle(Vector3.Transform(Vector3.UnitZ, shot.Rotation) with { Y = 0 }, ahead);
        if (angle < view.naviRotateAngle) ResetTimer();
        naviRotating = naviRotateStart && angle > (naviRotating ? view.naviRotateAngle : view.naviRotateStartAngle);
        if (naviRotating) turning.Turn(ref shot, frame, ahead, angle);
        else turning.Reset();
        return naviRotating;
    }

    private void ResetTimer() => (naviRotateStart, naviRotating, naviW, naviWTime) = (false, false, null, 0);

    private void TrackHeading(float heading, float seconds)
    {
        float change = MathF.Abs(Mathx.DeltaAngle(naviW ?? heading, heading));
        if (pausedW)
        {
            pausedW = change <= TurnSpeed * seconds;
            (naviW, naviWTime) = (heading, 0);
        }
        else if (naviW is null) naviW = heading;
        else
        {
            naviWTime += seconds;
            naviRotateStart |= naviWTime > view.naviRotateStartTime;
        }
    }
}
