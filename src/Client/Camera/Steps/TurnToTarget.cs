using Scripting;

namespace KX.Game;

/// <summary>Turns the camera until an opponent is ahead, which means above the hero on the screen.</summary>
/// <param name="toViewport">Converts a world position to one on the screen, from 0 to 1. Its Z is negative behind the camera.</param>
internal sealed class TurnToTarget(ViewValues view, DragRotation drag, SmoothTurn turning, Func<Vector3, Vector3> toViewport) : ICameraStep
{
    /// <summary>An opponent closer to the hero than this on the screen counts as ahead. A fraction of the screen's size.</summary>
    private const float MinGap = 0.04f;

    private Vector3 targetPos, selfPos;
    private bool useCachePos, isAsked, needAutoRotate;

    public void Start(LuaTable? target)
    {
        if (target is null || ViewValues.isLockedView || view.inNearMode) return;
        targetPos = new Vector3(target.Get("targetPosX", 0f), target.Get("targetPosY", 0f), target.Get("targetPosZ", 0f));
        useCachePos = target.Get("useCachePos", false);
        isAsked = true;
    }

    public void Stop() => needAutoRotate = isAsked = false;

    public bool Take(ref CameraShot shot, in CameraFrame frame)
    {
        if (!isAsked && !needAutoRotate) return false;
        if (isAsked || !useCachePos) selfPos = frame.HeroPlace;
        float angle = AngleOnScreen();
        if (isAsked && !needAutoRotate) needAutoRotate = angle > view.autoRotateStartAngle;
        isAsked = false;
        if (ViewValues.isLockedView || drag.cameraDragging || frame.Hero is null or { forbidCameraAutoRotate: true }) return false;
        if (angle < view.autoRotateAngle) needAutoRotate = false;
        if (!needAutoRotate)
        {
            turning.Reset();
            return false;
        }

        turning.Turn(ref shot, frame, targetPos - selfPos, angle);
        return true;
    }

    /// <summary>Returns the angle on the screen between straight up and the direction from hero to opponent: 0 to 180 degrees.</summary>
    private float AngleOnScreen()
    {
        Vector3 self = toViewport(selfPos) with { Z = 0 }, foe = toViewport(targetPos);

        // Positions behind the camera are projected upside down.
        if (foe.Z < 0) return 180;
        var way = (foe with { Z = 0 }) - self;
        return way.Length() < MinGap ? 0 : Mathx.Angle(new Vector3(0, 1 - self.Y, 0), way);
    }
}
