using Engine.Graphics;
using Engine.Rendering;
using Engine.UI;
using Framework;
using KX.Const;
using KX.Core;
using KX.Game;
using KX.Manager;
using Scripting;

namespace KX.Entites;

/// <summary>The hero: the player's own entity, of which there is only one.</summary>
[Exposed]
public partial class EntityMainPlayer : EntityPlayer, IHero
{
    public const string CAMERA_TARGET_NAME = "HP_camera_target";
    public const string MAIN_CAMERA = "MainCamera";

    private WorldTap? worldTap;
    private FreeFall? freeFall;
    private Routine? bossDefeatEffect;

    private WorldTap WorldTap => worldTap ??= new WorldTap(this);

    private FreeFall FreeFall => freeFall ??= new FreeFall(this);

    /// <summary>The hero that was created last, even if it has been destroyed; null before the first one.</summary>
    [Exposed] public static EntityMainPlayer? p { get; private set; }

    [Exposed] public override bool isMainPlayer => true;

    [Exposed] public CameraView? cameraView { get; private set; }

    /// <summary>The transform on the hero that the camera normally follows. Setting another one has no effect.</summary>
    [Exposed] public Transform? cameraTarget { get; set; }

    public PlayerMotorView? playerMotorView => motorView as PlayerMotorView;

    public PlayerAudioView? playerAudioView => audioView as PlayerAudioView;

    public CameraEffectView? cameraEffectView { get; private set; }

    public ScreenEffectView? screenEffectView { get; private set; }

    public LookAtView? lookAtView => positionAgent.OrNull()?.GetComponent<LookAtView>();

    // ---- Creation and destruction ----------------------------------------------------------------------------

    public override void OnCreateEntity(LuaTable proxy)
    {
        if (p && p != this) p.OnDestroyEntity();
        p = this;
        base.OnCreateEntity(proxy);
        (HeroTransforms.Agent, HeroTransforms.PositionRoot) = (positionAgent, positionRoot);
        SceneArea.AddObject(positionAgent!);
        cameraTarget = positionAgent!.Find(CAMERA_TARGET_NAME).OrNull() ?? positionAgent;
        if (GameObject.Find("UICanvas").OrNull()?.Transform is { } canvas)
        {
            uiCamera = canvas.Find("Camera").OrNull()?.GetComponent<Camera>();
            (limitRecta, limitRectb, limitRectc) = (canvas.Find("limitRecta") as RectTransform, canvas.Find("limitRectb") as RectTransform, canvas.Find("limitRectc") as RectTransform);
        }

        HandleInput(true);
        if (Transform.Find(MAIN_CAMERA).OrNull() is { } rig) OnCameraViewCreated(rig.GameObject);
        ListenToTriggers();
        facade.SendMessageCommand("MAIN_PLAYER_CREATE", positionAgent);
    }

    /// <summary>Destroys the hero, and releases its input and camera. Does nothing if the hero has been destroyed already.</summary>
    [Exposed]
    public override void OnDestroyEntity()
    {
        if (proxy is null) return;
        HandleInput(false);
        // The components run until the end of the frame, but the motor and the camera can't ask a hero whose script table is released.
        if (playerMotorView) playerMotorView!.Enabled = false;
        if (cameraView) cameraView!.Hero = null;
        bossDefeatEffect?.Stop();
        if (p == this) (HeroTransforms.Agent, HeroTransforms.PositionRoot, CameraView.worldCamera) = (null, null, null);
        facade.SendMessageCommand("MAIN_PLAYER_DESTROY");
        base.OnDestroyEntity();
    }

    protected override MotorView CreateMotorView(GameObject agent) => agent.GetOrAddComponent<PlayerMotorView>();

    protected override void OnExitIdleState() => facade.SendMessageCommand("EXIT_IDLE");

    protected override int TriggerLayer => LayerDefine.LAYER_MAINPLAYERTRIGGER;

    protected override int EffectLayer => LayerDefine.LAYER_MAINPLAYER_EFFECT;

    [Exposed]
    public override void CreateEffectView()
    {
        base.CreateEffectView();
        screenEffectView = GameObject.GetOrAddComponent<ScreenEffectView>();
        screenEffectView.Initialize();
    }

    [Exposed]
    public override void CreateAudioView()
    {
        if (!audioView) audioView = positionAgent!.GameObject.GetOrAddComponent<PlayerAudioView>();
        playerAudioView!.actionBGMStopped = OnBGMStopped;
    }

    private void OnCameraViewCreated(GameObject rig)
    {
        // Added first, since the camera view keeps the messages for shakes from later subscribers.
        cameraEffectView = rig.GetOrAddComponent<CameraEffectView>();
        cameraEffectView.Initialize();
        cameraView = rig.GetOrAddComponent<CameraView>();
        cameraView.Hero = this;
        cameraView.Init(cameraTarget!);
        cameraView.OnEnterCloseShot += () => LookIntoCamera(true);
        cameraView.OnLeaveCloseShot += () => LookIntoCamera(false);
        CameraView.worldCamera = cameraView.targetCamera;
        playerMotorView!.cameraViewTrans = rig.Transform;
    }

    private void ListenToTriggers()
    {
        var listener = positionAgent!.GameObject.GetOrAddComponent<TriggerListener>();
        listener.actionTriggerEnter = (entityId, triggerType) => CallLua("onTriggerEnter", entityId, triggerType);
        listener.actionTriggerExit = (entityId, triggerType) => CallLua("onTriggerExit", entityId, triggerType);
    }

    private void HandleInput(bool listens)
    {
        if (Facade.GetManager<InputManager>() is not { } input || playerMotorView.OrNull() is not { } motor) return;
        input.eventInGameNaviMove -= motor.HandleStickMove;
        input.eventInGameNaviClick -= OnClickGameWorld;
        input.eventInGameFlyDirectionDrag -= motor.HandleFlyRotate;
        if (!listens) return;
        input.eventInGameNaviMove += motor.HandleStickMove;
        input.eventInGameNaviClick += OnClickGameWorld;
        input.eventInGameFlyDirectionDrag += motor.HandleFlyRotate;
    }

    // ---- Player input ----------------------------------------------------------------------------------------

    /// <summary>Handles a tap on the world: selects the entity there, or moves the hero to the position.</summary>
    /// <param name="pos">In pixels from the bottom left of the window. Ignored in areas that block taps, as <see cref="limitRecta"/>.</param>
    public void OnClickGameWorld(Vector2 pos)
    {
        if (GetField("isCameraNearMode", false) || GetField("isJoystickMove", false) || IsOnInterface(pos)) return;
        if (cameraView.OrNull()?.targetCamera.OrNull() is { } camera) WorldTap.Handle(camera, pos);
    }

    [Exposed] public Camera? uiCamera { get; set; }

    // ---- Areas of the interface that block taps on the world -------------------------------------------------

    [Exposed] public RectTransform? limitRecta { get; set; }

    [Exposed] public RectTransform? limitRectb { get; set; }

    [Exposed] public RectTransform? limitRectc { get; set; }

    private bool IsOnInterface(Vector2 pos) =>
        limitRecta.OrNull()?.ContainsScreenPoint(pos) == true || limitRectb.OrNull()?.ContainsScreenPoint(pos) == true || limitRectc.OrNull()?.ContainsScreenPoint(pos) == true;

    [Exposed] public void SetSpeedOffset(Vector2 offset) => playerMotorView!.SpeedOffset = offset;

    [Exposed] public void SetRotateBeforeRoll() => playerMotorView.OrNull()?.SetRotate();

    [Exposed] public void ResetMotorMove() => playerMotorView.OrNull()?.ResetStickPan();

    [Exposed] public void StopNavi() => playerMotorView.OrNull()?.StopNavi();

    [Exposed]
    public override void StartMoveAnim()
    {
        SetAnimatorBool(AnimatorView.IS_MAIN_PLAYER, true);
        base.StartMoveAnim();
    }

    [Exposed]
    public override void OnJumpEnd()
    {
        base.OnJumpEnd();
        CallLua("onJumpEnd");
    }

    // ---- Position and direction ------------------------------------------------------------------------------

    [Exposed]
    public void OnEnterSpace()
    {
        if (GetField("isInFly", false)) ChangeFlyState(true);
        var place = GetField("position", Vector4.Zero);
        SetAgentPosition(place.X, GetPositionHeight(place.X, place.Y, place.Z), place.Z, place.W);
    }

    [Exposed]
    public void OnLeaveSpace()
    {
        if (motorView.OrNull()?.navAgent.OrNull() is { } agent) agent.Enabled = false;
    }

    public void DevTeleport(int spaceId, Vector3 desPos) => CallLua("devTeleport", spaceId, desPos.X, desPos.Y, desPos.Z);

    public void DevTeleport(Vector3 desPos) => DevTeleport(0, desPos);

    /// <summary>Returns the hero's yaw in degrees.</summary>
    public float GetFaceTo() => positionAgent.OrNull()?.EulerAngles.Y ?? 0;

    public void SetFaceTo(float faceTo)
    {
        if (positionAgent) positionAgent.EulerAngles = positionAgent.EulerAngles with { Y = faceTo };
    }

    public void DeltaFaceTo(float delta) => SetFaceTo(GetFaceTo() + delta);

    public override void CheckFreeFall(float x, float y, float z, float checkLength) => FreeFall.Check(new Vector3(x, y, z), checkLength);

    public override void UpdateFreeFall() => FreeFall.Update();

    /// <summary>Starts to fall or swim if the hero is in the air or in water.</summary>
    [Exposed]
    public void CheckInitState()
    {
        var place = GetClientPos();
        CheckFreeFall(place.X, place.Y, place.Z, -1);
        CheckSwim(place);
    }

    // ---- Flight ----------------------------------------------------------------------------------------------

    public FlyMode flyMode { get; private set; }

    public VerticalBtnState flyVertBtnSt { get; set; }

    [Exposed] public bool flyMoving { get; set; }

    private bool autoForword;

    [Exposed]
    public override void ChangeFlyState(bool fly)
    {
        if (isFly == fly) return;
        base.ChangeFlyState(fly);
        if (!fly)
        {
            ResetFlightMovement();
            CheckInitState();
        }

        facade.SendMessageCommand(fly ? "ON_FLY_START" : "ON_FLY_END");
    }

    [Exposed]
    public override void ChangeBoostState(bool boost)
    {
        base.ChangeBoostState(boost);
        if (isFly) facade.SendMessageCommand(boost ? "ON_FLY_BOOST_START" : "ON_FLY_BOOST_END");
    }

    [Exposed]
    public void SetFlyMode(FlyMode mode)
    {
        flyMode = mode;
        if (isFly && !IsAutoFly()) ResetFlightMovement();
        facade.SendMessageCommand("ON_FLY_MODE_CHANGE");
    }

    private void ResetFlightMovement()
    {
        (verticalFlySpeed, forwardFlySpeed, flyVertBtnSt) = (0, default, VerticalBtnState.None);
        playerMotorView.OrNull()?.Flight.End();
    }

    [Exposed] public void SetAutoForward(bool auto) => autoForword = auto;

    public bool IsAutoFly() => flyMode != FlyMode.Normal;

    public bool IsAutoFlyForwad() => IsAutoFly() && autoForword;

    public bool IsInGyroFly() => isFly && flyMode == FlyMode.Gyro;

    public bool IsInForwardFly() => flyMode == FlyMode.Forward;

    /// <summary>
    /// The smallest sideways tilt of the device that turns the camera in flight, in g. Ignored while the tilt also changes the camera's pitch.
    /// </summary>
    public float gyroMinX { get; set; } = 0.17f;

    /// <summary>The camera turns up when the acceleration along the screen's height is below this value, in g. An upright device has -1.</summary>
    public float gyroUpMaxY { get; set; } = -0.85f;

    /// <summary>The camera turns down when the acceleration along the screen's height is above this value, in g. A flat device has 0.</summary>
    public float gyroDownMinY { get; set; } = -0.5f;

    /// <summary>The acceleration along the screen's height, in g, at which the camera turns down with full speed.</summary>
    public float gyroDownMaxY { get; set; } = -0.1f;

    /// <summary>The camera's yaw speed when the device is tilted sideways by 1 g, in degrees per thirtieth of a second.</summary>
    public float gyroX { get; set; } = 3;

    /// <summary>The maximum speed at which tilting the device changes the camera's pitch, in degrees per thirtieth of a second.</summary>
    public float gyroY { get; set; } = 2;

    public Vector2 TurnOf(Vector3 acceleration)
    {
        var (aside, lean) = (acceleration.X, acceleration.Y);
        if (MathF.Abs(aside) <= gyroMinX && lean >= gyroUpMaxY && lean <= gyroDownMinY) return default;
        float pitch = lean < gyroUpMaxY ? (lean - gyroUpMaxY) / (gyroUpMaxY + 1)
            : lean > gyroDownMinY ? MathF.Min((lean - gyroDownMinY) / (gyroDownMaxY - gyroDownMinY), 1) : 0;
        return new Vector2(aside * gyroX, pitch * gyroY);
    }

    [Exposed]
    public void OnFlyUpDown(bool pressed, bool isUp) =>
        flyVertBtnSt = !pressed ? VerticalBtnState.None : isUp ? VerticalBtnState.Up : VerticalBtnState.Down;

    [Exposed]
    public void InitFlyParams(LuaTable table)
    {
        playerMotorView.OrNull()?.InitFlyParams(table);
        gyroMinX = table.Get(nameof(gyroMinX), gyroMinX);
        gyroUpMaxY = table.Get(nameof(gyroUpMaxY), gyroUpMaxY);
        gyroDownMinY = table.Get(nameof(gyroDownMinY), gyroDownMinY);
        gyroDownMaxY = table.Get(nameof(gyroDownMaxY), gyroDownMaxY);
        gyroX = table.Get(nameof(gyroX), gyroX);
        gyroY = table.Get(nameof(gyroY), gyroY);
    }

    [Exposed] public void SetFlyProperty(LuaTable table) => playerMotorView.OrNull()?.SetFlyProperty(table);

    [Exposed] public void InitFlyMaxY(float maxY) => playerMotorView.OrNull()?.InitFlyMaxY(maxY);

    public bool HasRotateStartCamera() => playerMotorView.OrNull()?.Flight.HasRotateStartCamera ?? false;

    public void ResetRotateStartCamera() => playerMotorView.OrNull()?.ResetRotateStartCamera();

    // ---- Camera ----------------------------------------------------------------------------------------------

    [Exposed] public bool forbidCameraAutoRotate { get; set; }

    /// <summary>Applies the camera angles and distance in the field "cameraPos" of the hero's Lua table.</summary>
    /// <remarks>When the screen doesn't rotate with the device, the field is "verticalCameraPos".</remarks>
    [Exposed]
    public void SetCameraConfig()
    {
        bool turns = Facade.GetManager<IUserInterface>().ScreenAutoRotation();
        if (GetField<LuaTable?>(turns ? "cameraPos" : "verticalCameraPos", null) is { } cameraPos)
            SetCameraPosition(cameraPos, GetField("changeCameraConfigImmediate", true));
    }

    /// <summary>Moves the camera around the hero.</summary>
    /// <param name="cameraPos">The pitch x and yaw y in degrees, and the distance w. Missing values stay as they are. A roll z has no effect.</param>
    [Exposed]
    public void SetCameraPosition(LuaTable cameraPos, bool immediate)
    {
        if (!cameraView) return;
        var now = cameraView.GetCameraTargetPosition();
        var angle = new Vector3(cameraPos.Get("x", now.X), cameraPos.Get("y", now.Y), cameraPos.Get("z", now.Z));
        float distance = cameraPos.Get("w", now.W);
        if (immediate) cameraView.SetCameraPositionImmediately(angle, distance);
        else cameraView.SetCameraPosition(angle, distance);
    }

    [Exposed] public Vector3 GetCameraRatationAngle() => cameraView.OrNull()?.GetCameraRotationAngle() ?? default;

    /// <summary>Whether a position is in view of the camera that renders the world, and not hidden by the ground or a wall.</summary>
    [Exposed] public bool IsInCameraView(Vector3 position) => WorldCamera.Shows(position) && !WorldCamera.IsHidden(position);

    [Exposed] public void SetMainPlayerRightPosVec3(Vector3 vector3) => cameraView.OrNull()?.setOffset(vector3.X, vector3.Y, vector3.Z);

    /// <summary>Shows the defeat of a boss in slow motion. The constructor of <see cref="BossDefeatEffect"/> describes the table.</summary>
    [Exposed]
    public void SetCameraShow(Entity monster, LuaTable pTable)
    {
        if (cameraView.OrNull()?.targetCamera.OrNull() is not { } camera || !GameObject.ActiveInHierarchy) return;
        bossDefeatEffect?.Stop();
        bossDefeatEffect = StartRoutine(new BossDefeatEffect(this, camera, monster.GetClientPos(), pTable));
    }

    /// <summary>Sets the camera's view distance to 1 metre, which hides nearly everything, or back to 2000 metres.</summary>
    [Exposed]
    public void SetCameraCullingMask(bool isMask)
    {
        if (cameraView.OrNull()?.targetCamera.OrNull() is not { } camera) return;
        camera.Far = isMask ? 1 : 2000;
        if (!isMask) cameraEffectView.OrNull()?.SetQuality(RenderQuality.GlobalQualityLevel);
    }

    [Exposed] public void SetCameraEffectViewQuality(int qualityLevel) => cameraEffectView.OrNull()?.SetQuality(qualityLevel);

    [Exposed] public void SetCameraPluginData(LuaTable plugin) => cameraEffectView.OrNull()?.SetCameraPlugin(plugin);

    [Exposed] public LuaTable? GetCameraPluginData() => CallLua<LuaTable>("getCameraPlugin");

    [Exposed] public void SetSpecialCameraData(LuaTable tab) => cameraEffectView.OrNull()?.SetSpecialCameraData(tab);

    [Exposed] public void ResetSpecialCameraData() => cameraEffectView.OrNull()?.ResetSpecialCameraData();

    public void ColorBlendTo(Texture lutBlendTexture, float blendTimeInSec) => cameraEffectView.OrNull()?.ColorBlendTo(lutBlendTexture, blendTimeInSec);

    public void ResetColorGrading() => cameraEffectView.OrNull()?.ResetColorGrading();

    /// <summary>
    /// Hides the hero's model while a creature holds a copy of it in its jaws, and lets the camera follow the jaws. The hero's object stays active,
    /// since it contains the camera.
    /// </summary>
    /// <param name="copy">The copy; null when the hero is released.</param>
    protected internal override void OnBitten(Transform? copy)
    {
        modelView.OrNull()?.GameObject.SetActive(!copy);
        if (copy)
        {
            var seen = new GameObject("seen").Transform;
            seen.SetParent(copy, keepWorldPlacement: false);
            seen.GameObject.AddComponent<BiteCameraAnchor>();
            facade.SendMessageCommand("CAMERA_BITE_START", seen);
        }
        else
        {
            facade.SendMessageCommand("CAMERA_BITE_END");
        }
    }

    [Exposed] public void PlayTransparent(bool enable) => shaderView.OrNull()?.PlayTransparent(enable);

    // ---- Look-at ---------------------------------------------------------------------------------------------

    [Exposed]
    public void SetLookAtCamera(bool active, float angle, float range) =>
        lookAtView.OrNull()?.SetLookAtCamera(active ? cameraView.OrNull()?.targetCamera : null, angle, range);

    private void LookIntoCamera(bool isClose)
    {
        if (lookAtView) lookAtView.inCameraCloseShot = isClose;
        CallLua(isClose ? "onEnterCloseShot" : "onExitCloseShot");
    }

    [Exposed] public void SetLookAtTarget(Transform? target, float angle, float range) => lookAtView.OrNull()?.SetLookAtTarget(target, angle, range);

    // ---- Music and screen effects ----------------------------------------------------------------------------

    [Exposed] public void PlayBGM(string bgm, LuaTable? bgmParams) => playerAudioView.OrNull()?.PlayBGMusic(bgm, bgmParams);

    [Exposed] public bool StopBGM() => playerAudioView.OrNull()?.StopBGMusic() ?? false;

    [Exposed] public void KillBGM() => playerAudioView.OrNull()?.KillBGMusic();

    [Exposed] public bool IsBGMPlaying() => playerAudioView.OrNull()?.isBGMPlaying ?? false;

    [Exposed] public void OnBGMStopped() => CallLua("onBGMusicStopped");

    [Exposed] public void SetAudioBoundHeight(int id, float srcHeight) => playerAudioView.OrNull()?.SetAudioBoundHeight(id, srcHeight);

    [Exposed] public void PlayScreenEffect(string key, LuaTable effect) => screenEffectView.OrNull()?.PlayEffect(key, effect);

    [Exposed] public void StopScreenEffect(string key) => screenEffectView.OrNull()?.StopEffect(key);

    [Exposed] public void KillScreenEffect(string key) => screenEffectView.OrNull()?.KillEffect(key);
}
