using Engine.Animation;
using Engine.Rendering;
using KX.Core;
using KX.Manager;
using KX.Utility;
using Scripting;

namespace KX.Game;

/// <summary>
/// The camera that follows the hero. In each frame, a list of steps changes one <see cref="CameraShot"/>, and the rig is moved to it.
/// </summary>
[FrameOrder(-100)]
public class CameraView : View
{
    private readonly ICameraStep[] steps;
    private CameraShot shot;
    private bool isStopCal;

    /// <summary>The number of callers that have paused the rig by <see cref="TakeControl"/>.</summary>
    private int controlCount;

    public CameraView()
    {
        Follow = new Follow(Aim, Values);
        Drag = new DragRotation(Aim, Values);
        Zoom = new Zoom(Aim, Values);
        ViewTransition = new ViewTransition(Aim, Values);
        Tweens = new Tweens(Aim, Dialogue);
        Modes = new ViewModes(Aim, Values, ViewTransition, Tweens, Zoom);
        NearMode = new NearMode(Aim, Values, Modes, ViewTransition, Zoom);
        Flight = new FlightView(Aim, Values, Modes, Follow);
        SlowMotion = new SlowMotion(Aim, Follow);
        CameraCollision = new CameraCollision(Values);
        var turning = new SmoothTurn(Aim, Values, Follow);
        TurnToTarget = new TurnToTarget(Values, Drag, turning, point => targetCamera!.WorldToViewportPoint(point));
        PathAlignment = new PathAlignment(Values, Drag, turning);
        steps = [SlowMotion, ViewTransition, Tweens, Dialogue, Target, NearMode, new DeviceTilt(Values, Drag, Flight), Flight, Zoom, TurnToTarget, PathAlignment, Follow];
    }

    public override string[] messages => CameraMessages.Names;

    public static Camera? worldCamera { get => WorldCamera.Current; set => WorldCamera.Current = value; }

    public Camera? targetCamera { get; set; }

    public CameraData cameraData => Values.Curves;

    /// <summary>The hero that the camera follows; null until there is one.</summary>
    public IHero? Hero { get; set; }

    public event Action? OnEnterCloseShot { add => NearMode.OnEnterCloseShot += value; remove => NearMode.OnEnterCloseShot -= value; }

    public event Action? OnLeaveCloseShot { add => NearMode.OnLeaveCloseShot += value; remove => NearMode.OnLeaveCloseShot -= value; }

    // ---- Steps -----------------------------------------------------------------------------------------------

    internal CameraGoal Aim { get; } = new();

    internal CameraTarget Target { get; } = new();

    internal ViewValues Values { get; } = new();

    internal ViewModes Modes { get; }

    internal Follow Follow { get; }

    internal DragRotation Drag { get; }

    internal Zoom Zoom { get; }

    internal NearMode NearMode { get; }

    internal ViewTransition ViewTransition { get; }

    internal TurnToTarget TurnToTarget { get; }

    internal PathAlignment PathAlignment { get; }

    internal FlightView Flight { get; }

    internal DialogueView Dialogue { get; } = new();

    internal SlowMotion SlowMotion { get; }

    internal Tweens Tweens { get; }

    internal SlopePitch SlopePitch { get; } = new();

    internal WallAvoidance WallAvoidance { get; } = new();

    internal CameraCollision CameraCollision { get; }

    internal OccluderFade OccluderFade { get; } = new();

    internal Shake Shake { get; private set; } = null!;

    // ---- Update ----------------------------------------------------------------------------------------------

    public void Init(Transform cameraLookAt)
    {
        if (GetComponent<CameraData>().OrNull() is { } curves) Values.Curves = curves;
        targetCamera = GetComponentInChildren<Camera>(includeInactive: true)!;
        Shake = new Shake(Values, GetComponentInChildren<ClipPlayer>(), Transform.Find("ShakeTarget"), targetCamera.Transform);
        Target.Begin(cameraLookAt);
        (Aim.targetFOV, Aim.targetY, Modes.luaTargetY) = (targetCamera.FieldOfView, cameraLookAt.LocalPosition.Y, cameraLookAt.LocalPosition.Y);
        SetCameraPositionImmediately(Values.defaultAngle, Values.currentSavedDistance);
        HandleInput(true);
    }

    /// <summary>
    /// Ends slow motion, shakes and the fading of roofs, which couldn't end by themselves while the camera is disabled. Sets
    /// <see cref="HeroTransforms.IsInCutscene"/>, since the camera no longer follows the hero.
    /// </summary>
    protected override void OnDisable()
    {
        SlowMotion.Dispose();
        if (targetCamera) Shake.Stop();
        OccluderFade.Reset();
        HeroTransforms.IsInCutscene = true;
    }

    protected override void OnDestroy()
    {
        HeroTransforms.IsInCutscene = false;
        HandleInput(false);
        base.OnDestroy();
    }

    public override void OnMessage(IMessage message)
    {
        if (isStopCal && message.name != "RESET_ROOF_ISHIDE_VALUE") return;
        // Whatever controls the camera meanwhile also shakes it.
        if (message.name == "CAMERA_SHAKE" && !IsActiveAndEnabled) return;
        CameraMessages.Deliver(this, message.name, message.body);
        if (message.name is "CAMERA_SHAKE" or "CAMERA_SHAKE_STOP") message.handled = IsActiveAndEnabled;
    }

    protected override void OnLateFrame()
    {
        if (!targetCamera) return;
        bool snaps = !isStopCal && Aim.TryTakeSnap(ref shot);
        Target.SetHeight(Values.HeightAt(shot.Distance, Aim.targetY));
        var lookAt = Target.lookAtTransform;
        if (lookAt) OccluderFade.Update(Transform.Position, lookAt.Position, Time.DeltaTime);
        if (isStopCal) return;

        var agent = Hero?.positionAgent.OrNull();
        var frame = new CameraFrame(
            Time.DeltaTime, lookAt ? lookAt.Position : shot.Target, !lookAt, Hero, agent?.Position ?? default, agent?.Rotation ?? Quaternion.Identity);
        if (snaps) shot.Target = frame.LookAt;
        foreach (var step in steps)
            if (step.Take(ref shot, frame)) break;

        Show(frame);
        if (agent && Hero!.isFly && Hero.IsAutoFly()) agent.LocalRotation = Transform.LocalRotation;
    }

    private void Show(in CameraFrame frame)
    {
        var seen = shot;
        HeroTransforms.IsInCutscene = frame.IsFrozen || Dialogue.isInCloseUpDialog;
        if (!HeroTransforms.IsInCutscene)
        {
            SlopePitch.Take(ref seen, frame);
            WallAvoidance.Take(ref seen, frame, targetCamera!.Aspect);
            CameraCollision.Take(ref seen, frame);
        }

        Transform.SetPositionAndRotation(seen.Place, seen.Rotation * Mathx.AngleAxis(seen.Roll, Vector3.UnitZ));
        (targetCamera!.FieldOfView, targetCamera.Near) = (seen.FieldOfView, CameraCollision.Near);
        Shake.Update(shot.Distance, Transform.LocalEulerAngles.Y);
    }

    /// <summary>Stops the camera for good: it no longer moves, and ignores input and messages. Only roofs continue to fade.</summary>
    public void StopCal()
    {
        isStopCal = true;
        SlowMotion.Dispose();
        Shake.Stop();
    }

    // ---- Rotation and distance -------------------------------------------------------------------------------

    /// <summary>The horizontal direction in which the camera looks: a unit vector, or 0 when it looks straight up or down.</summary>
    public Vector3 forward => Mathx.NormalizeOrZero(Transform.Forward with { Y = 0 });

    /// <summary>The current yaw, in degrees. A new value applies in the next frame, without a transition.</summary>
    public float yaw
    {
        get => Transform.EulerAngles.Y;
        set => SetCameraPositionImmediately(new Vector3(Aim.Pitch, value, 0), Aim.targetDistance);
    }

    /// <summary>The current pitch, in degrees. A new value is limited by the view mode, applies in the next frame, and sets the yaw to 0.</summary>
    public float pitch
    {
        get => Transform.EulerAngles.X;
        set => SetCameraPositionImmediately(new Vector3(Values.Within(Mathx.DeltaAngle(0, value)), 0, 0), Aim.targetDistance);
    }

    public Vector3 GetCameraRotationAngle() => Transform.LocalEulerAngles;

    /// <summary>Returns the goal of the camera: pitch, yaw and roll in degrees, and the distance.</summary>
    public Vector4 GetCameraTargetPosition() => new(Mathx.ToEuler(Aim.targetRotation), Aim.targetDistance);

    /// <summary>
    /// Whether the camera is still turning: its direction is more than 4 degrees from its goal. Ignores roll and the corrections for slopes.
    /// </summary>
    public bool IsCameraDragging() =>
        Mathx.Angle(Vector3.Transform(Vector3.UnitZ, shot.Rotation), Vector3.Transform(Vector3.UnitZ, Aim.targetRotation)) > 4;

    /// <summary>
    /// Moves the camera smoothly to a pitch and yaw, in degrees, and to a distance from its target. Ignores the roll, and also the pitch if the view
    /// mode fixes it.
    /// </summary>
    public void SetCameraPosition(Vector3 angle, float distance)
    {
        Aim.Set(angle, distance);
        PathAlignment.Pause();
    }

    /// <summary>Moves the camera to angles in degrees, and to a distance from its target. Applies in the next frame, without a transition.</summary>
    public void SetCameraPositionImmediately(Vector3 angle, float distance)
    {
        SetCameraPosition(angle, distance);
        Aim.Snap();
        ViewTransition.Stop();
    }

    /// <summary>
    /// Turns the camera to the default angles of the view mode. With "defaultDis" it also returns to the default distance, and with
    /// "immediate" there is no transition.
    /// </summary>
    public void ResetCamera(LuaTable? table)
    {
        if (table?.Get("defaultDis", false) ?? false) Aim.targetDistance = Values.currentSavedDistance = Values.defaultDistance;
        if (Hero is not null) Aim.targetRotation = Values.defaultRotation;
        if (table?.Get("immediate", false) ?? false) Aim.Snap();
    }

    /// <summary>
    /// Moves the camera to the "angle" and "distance" of a table, by default those of the view mode. With "immediate" there is no transition.
    /// </summary>
    internal void SetPosition(LuaTable? table)
    {
        var angle = table?.Get("angle", Values.defaultAngle) ?? Values.defaultAngle;
        float distance = table?.Get("distance", Values.defaultDistance) ?? Values.defaultDistance;
        if (table?.Get("immediate", false) ?? false) SetCameraPositionImmediately(angle, distance);
        else SetCameraPosition(angle, distance);
    }

    /// <summary>Moves the camera to the world position "pos" and the "angle" of a table. It only stays there while it is frozen.</summary>
    internal void PlaceFrozen(LuaTable? table)
    {
        if (table is null) return;
        var angle = table.Get<Vector3>("angle");
        (shot.Rotation, shot.Roll) = (Mathx.Euler(angle.X, angle.Y, 0), angle.Z);
        shot.Stand(table.Get<Vector3>("pos"));
    }

    internal void EnterNearMode()
    {
        TurnToTarget.Stop();
        PathAlignment.Stop();
        NearMode.Enter();
    }

    internal void LeaveNearMode() => NearMode.Leave(Hero is not null);

    internal void PlayShake(string? clip) => Shake.Play(clip, Hero?.positionAgent);

    /// <summary>Has no effect: the positions of name plates are updated each frame.</summary>
    public void ResetTopLogo()
    {
    }

    // ---- Player input ----------------------------------------------------------------------------------------

    /// <summary>Whether player input has no effect: during slow motion or a view transition, and after <see cref="StopCal"/>.</summary>
    internal bool IgnoresInput => isStopCal || SlowMotion.timeScaleMode || ViewTransition.changeViewMode;

    public void OnDragCameraStart() => Drag.Start();

    public void OnDragCamera(float dx, float dy)
    {
        if (!Drag.IsSettled) return;
        DragCamera(dx, dy);
        PathAlignment.Pause();
        TurnToTarget.Stop();
        Hero?.ResetRotateStartCamera();
    }

    public void OnDragCameraEnd() => Drag.End();

    /// <summary>Turns the camera by a drag, in pixels to the right and up.</summary>
    public void DragCamera(float dx, float dy)
    {
        if (!IgnoresInput) Drag.Move(dx, dy);
    }

    /// <summary>Zooms out for a positive value, and in for a negative one. The curves of <see cref="CameraData"/> define how far.</summary>
    public void ScaleCamera(float delta)
    {
        if (!IgnoresInput && NearMode.Allows(delta)) Zoom.Request(delta);
    }

    private void HandleInput(bool listens)
    {
        if (Facade.GetManager<InputManager>() is not { } input) return;
        input.eventInGameCameraDragStart -= OnDragCameraStart;
        input.eventInGameCameraDrag -= OnDragCamera;
        input.eventInGameCameraDragEnd -= OnDragCameraEnd;
        input.eventInGameCameraZoom -= ScaleCamera;
        input.eventInGameCameraSetPosition -= SetCameraPosition;
        if (!listens) return;
        input.eventInGameCameraDragStart += OnDragCameraStart;
        input.eventInGameCameraDrag += OnDragCamera;
        input.eventInGameCameraDragEnd += OnDragCameraEnd;
        input.eventInGameCameraZoom += ScaleCamera;
        input.eventInGameCameraSetPosition += SetCameraPosition;
    }

    private void OnDragCamera(Vector2 way) => OnDragCamera(way.X, way.Y);

    // ---- Control by others -----------------------------------------------------------------------------------

    /// <summary>
    /// Pauses the rig while the caller moves the camera itself. The rig follows the hero again when all callers have disposed of their handles.
    /// </summary>
    internal IDisposable TakeControl()
    {
        controlCount++;
        Enabled = false;
        return new ControlHandle(this);
    }

    private sealed class ControlHandle(CameraView view) : IDisposable
    {
        private bool isOver;

        public void Dispose()
        {
            if (isOver) return;
            isOver = true;
            if (--view.controlCount == 0) view.Enabled = true;
        }
    }

    public void setOffset(float x, float y, float z) => Shake.Offset = new Vector3(x, y, z);

    public void StopShake() => Shake.forbidShake = true;

    public void ResumeShake() => Shake.forbidShake = false;

    public void ResetRoofIsHideValue() => OccluderFade.Reset();
}
