using Engine.Animation;
using Engine.Rendering;
using KX.Core;
using KX.Utility;
using Scripting;

namespace KX.Game;

/// <summary>The camera that follows the hero: a row of steps over one <see cref="CameraShot"/>, and the rig that is moved to it.</summary>
[FrameOrder(-100)]
public class CameraView : View
{
    private ICameraStep[] steps = [];
    private CameraShot shot;
    private bool isStopCal;

    public override string[] messages => CameraMessages.Names;

    public static Camera? worldCamera { get => WorldCamera.Current; set => WorldCamera.Current = value; }

    public Camera? targetCamera { get; set; }

    public CameraData? cameraData { get; private set; }

    /// <summary>Null before there is a hero.</summary>
    public IHero? Hero { get; set; }

    /// <summary>The view has leapt: what hangs on the screen finds its place anew.</summary>
    public event Action? Jumped;

    public event Action? OnEnterCloseShot;

    public event Action? OnLeaveCloseShot;

    // ---- Its rules -------------------------------------------------------------------------------------------

    internal CameraAim Aim { get; } = new();

    internal CameraTarget Target { get; } = new();

    internal ViewModes Modes { get; } = new();

    internal Follow Follow { get; } = new();

    internal Drag Drag { get; } = new();

    internal Zoom Zoom { get; } = new();

    internal NearMode NearMode { get; } = new();

    internal ViewChange ViewChange { get; } = new();

    internal TurnToTarget TurnToTarget { get; } = new();

    internal TurnBehind TurnBehind { get; } = new();

    internal FlightView Flight { get; } = new();

    internal DialogueView Dialogue { get; } = new();

    internal SlowMotion SlowMotion { get; } = new();

    internal Tweens Tweens { get; } = new();

    internal PullIn PullIn { get; } = new();

    internal OccluderFade OccluderFade { get; } = new();

    internal Shake Shake { get; private set; } = null!;

    // ---- Its frames ------------------------------------------------------------------------------------------

    public void Init(Transform cameraLookAt)
    {
        cameraData = GetComponent<CameraData>();
        targetCamera = GetComponentInChildren<Camera>(includeInactive: true);
        Target.lookAtTransform = cameraLookAt;
        Shake = new Shake(GetComponentInChildren<ClipPlayer>(), Transform.Find("ShakeTarget"), targetCamera!.Transform);
        steps = [SlowMotion, ViewChange, Tweens, Dialogue, NearMode, Flight, Zoom, TurnToTarget, TurnBehind, Follow, PullIn];
        shot = new CameraShot { Target = cameraLookAt.Position, Rotation = Transform.Rotation, Distance = Modes.defaultDistance, FieldOfView = targetCamera.FieldOfView };
    }

    public override void OnMessage(IMessage message)
    {
        if (isStopCal && message.name != "RESET_ROOF_ISHIDE_VALUE") return;
        CameraMessages.Deliver(this, message.name, message.body);
    }

    protected override void OnLateFrame()
    {
        if (Target.lookAtTransform.OrNull() is not { } lookAt) return;
        OccluderFade.Update(Transform.Position, lookAt.Position, Time.DeltaTime);
        if (isStopCal) return;
        var agent = Hero?.positionAgent.OrNull();
        var frame = new CameraFrame(Time.DeltaTime, lookAt.Position, agent?.Position ?? default, agent?.EulerAngles.Y ?? 0, Hero);
        foreach (var step in steps)
            if (step.Take(ref shot, frame)) break;

        Transform.SetPositionAndRotation(shot.Place, shot.Rotation * Mathx.AngleAxis(shot.Roll, Vector3.UnitZ));
        targetCamera!.FieldOfView = shot.FieldOfView;
        Shake.Update(shot.Distance);
    }

    /// <summary>Stays as it is, for good; only roofs go on fading.</summary>
    public void StopCal() => isStopCal = true;

    // ---- Where it looks --------------------------------------------------------------------------------------

    /// <summary>Where ahead is, on level ground.</summary>
    public Vector3 forward => Mathx.NormalizeOrZero(Transform.Forward with { Y = 0 });

    public Vector3 GetCameraRotationAngle() => Transform.LocalEulerAngles;

    /// <summary>Angles and distance that it is to get to.</summary>
    public Vector4 GetCameraTargetPosition() => new(Mathx.ToEuler(Aim.targetRotation), Aim.targetDistance);

    /// <summary>Whether it is still turning.</summary>
    public bool IsCameraDragging() => Mathx.Angle(Transform.Rotation, Aim.targetRotation) > 4;

    public void SetCameraPosition(Vector3 angle, float distance)
    {
    }

    public void SetCameraPositionImmediately(Vector3 angle, float distance)
    {
    }

    public void ResetCamera(LuaTable? table)
    {
    }

    /// <summary>As "CAMERA_SET_POSTION" says.</summary>
    internal void SetPosition(LuaTable? table)
    {
    }

    /// <summary>As "CAMERA_SET_FREEZE" says.</summary>
    internal void PlaceFrozen(LuaTable? table)
    {
    }

    internal void LeaveNearMode()
    {
        NearMode.Leave();
        Modes.Restore();
    }

    internal void TellCloseShot(bool isClose) => (isClose ? OnEnterCloseShot : OnLeaveCloseShot)?.Invoke();

    public void ResetTopLogo() => Jumped?.Invoke();

    // ---- The player's hand -----------------------------------------------------------------------------------

    public void OnDragCameraStart() => Drag.Start();

    public void OnDragCamera(float dx, float dy) => Drag.Move(dx, dy);

    public void OnDragCameraEnd() => Drag.End();

    /// <summary>Above 0 it goes away.</summary>
    public void ScaleCamera(float delta) => Zoom.Request(delta);

    // ---- Others hold it --------------------------------------------------------------------------------------

    public void setOffset(float x, float y, float z) => Shake.Offset = new Vector3(x, y, z);

    public void StopShake() => Shake.forbidShake = true;

    public void ResumeShake() => Shake.forbidShake = false;

    public void ResetRoofIsHideValue() => OccluderFade.Reset();
}
