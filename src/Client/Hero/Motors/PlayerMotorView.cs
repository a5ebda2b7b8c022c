using KX.Entites;
using Scripting;

namespace KX.Game;

/// <summary>The hero's motor: moves the hero by the stick, to tapped positions, and in flight.</summary>
public class PlayerMotorView : MotorView
{
    /// <summary>Whether the stick is released, and the scripts have been notified of that.</summary>
    private bool releaseStick;

    private StickWalk? stickWalk;
    private Flight? flight;

    public EntityMainPlayer Hero => (EntityMainPlayer)entity!;

    internal StickWalk StickWalk => stickWalk ??= new StickWalk(this);

    internal Flight Flight => flight ??= new Flight(this);

    /// <summary>The transform that defines "forward" for the stick; null for the hero's own.</summary>
    public Transform? cameraViewTrans { get; set; }

    /// <summary>The deflection of the stick, with a length from 0 to 1: x to the right, y forward.</summary>
    public Vector2 stickPan { get; private set; }

    /// <summary>
    /// Not zero while scripts move the hero: it then slides without running animation, unless the stick is held. The value itself isn't used.
    /// </summary>
    public Vector2 SpeedOffset { get; set; }

    protected override void OnAdded()
    {
        base.OnAdded();
        if (navAgent) navAgent.Enabled = navAgent.CrossesLinks = false;
    }

    protected override void OnFrame()
    {
        if (!entity) return;
        if (Hero.isFly && Hero.IsAutoFly()) Flight.Update();
        else StickWalk.Update();
        base.OnFrame();
    }

    // ---- Player input ----------------------------------------------------------------------------------------

    public void HandleStickMove(Vector2 pan)
    {
        stickPan = pan;
        if (!StickInputing() && !releaseStick) entity.OrNull()?.CallLua("resetNearRangeChase");
        releaseStick = !StickInputing();
    }

    /// <summary>Starts to follow a path to a tapped position, if the hero may move. Without a path, the hero stops.</summary>
    public void HandleClickMove(Vector3 tpos)
    {
        // The movement state of the stick lasts until the frame after its release, and would prevent the path.
        if (!StickInputing() && SpeedOffset == default && Hero.StickMoving()) Hero.ChangeState(ENTITY_STATE.IDLE);
        var target = LuaValue.From(tpos);
        if (!Hero.GameObject.ActiveInHierarchy || !Hero.CallLua<bool>("checkMoveState", true, target) || !Hero.ChangeState(ENTITY_STATE.CLICK_MOVE)) return;
        Hero.CallLua("startInputMove", true, target);
        NaviToPosition(tpos);
    }

    public void HandleFlyRotate(Vector2 pan) => Flight.flyPan = pan;

    public void ResetStickPan() => stickPan = default;

    public override bool StickInputing() => stickPan != default;

    public void StopNavi()
    {
        CancelStart();
        if (entity.OrNull()?.NaviMoving() == true) entity!.ChangeState(ENTITY_STATE.IDLE);
    }

    public override void onNaviStopped() => entity.OrNull()?.CallLua("onNaviStopped");

    // ---- Directions ------------------------------------------------------------------------------------------

    /// <summary>Converts input of the stick to a horizontal direction in the world: a unit vector, or 0 without input.</summary>
    public Vector3 GetMoveForward(Vector2 pan)
    {
        var eyes = cameraViewTrans.OrNull() ?? Transform;
        return Mathx.NormalizeOrZero((pan.Y * Level(eyes.Forward)) + (pan.X * Level(eyes.Right)));
    }

    private static Vector3 Level(Vector3 direction) => Mathx.NormalizeOrZero(direction with { Y = 0 });

    public override void SetRotate()
    {
        if (StickInputing()) LerpRotation(GetMoveForward(stickPan));
    }

    public void LerpRotation(Vector3 direction)
    {
        if (direction != default) Transform.Rotation = Mathx.LookRotation(direction);
    }

    // ---- Configuration of the flight by scripts --------------------------------------------------------------

    public void InitFlyParams(LuaTable table) => Flight.InitFlyParams(table);

    public void SetFlyProperty(LuaTable table) => Flight.SetFlyProperty(table);

    public void InitFlyMaxY(float maxY) => Flight.sceneMaxY = maxY;

    public void ResetRotateStartCamera() => Flight.ResetRotateStartCamera();
}
