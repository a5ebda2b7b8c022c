using Engine.Animation;
using Engine.Navigation;
using KX.Core;
using KX.Game;
using KX.Utility;

namespace KX.Entites;

// How it goes from place to place.
public partial class MovableEntity
{
    private ServerMovement? serverMovement;
    private Swimming? swimming;

    private ServerMovement ServerMovement => serverMovement ??= new ServerMovement(this);

    private Swimming Swimming => swimming ??= new Swimming(this);

    // ---- The server moves it ---------------------------------------------------------------------------------

    /// <summary>Puts it to a place, as if it had gone there.</summary>
    /// <param name="w">The yaw in degrees.</param>
    [Exposed] public void ServerMoveTo(float x, float y, float z, float w) => ServerMovement.MoveTo(new Vector4(x, y, z, w));

    [Exposed] public void ForceSyncServerPos(float[] pos) => serverPos = Place(pos);

    /// <summary>Puts it to a place at once.</summary>
    [Exposed] public void ForceSyncPosition(float[] pos) => ServerMovement.Teleport(Place(pos));

    [Exposed] public virtual void ForceSyncPosition2(float x, float y, float z, float w) => ServerMovement.Teleport(new Vector4(x, y, z, w));

    /// <summary>The same in a skill: who falls meanwhile keeps its height.</summary>
    [Exposed] public override void SkillSyncPosition2(float x, float y, float z, float w) => ServerMovement.TeleportInSkill(new Vector4(x, y, z, w));

    public override void SetServerPosAngle(float angle) => serverPos = serverPos with { W = angle };

    private static Vector4 Place(float[] pos) => new(pos[0], pos[1], pos[2], pos[3]);

    // ---- It finds its way ------------------------------------------------------------------------------------

    [Exposed]
    public bool NaviTo(float[] pos)
    {
        if (!ChangeState(ENTITY_STATE.NAVI_MOVE) || !CanSetOff || pos.Length < 4) return false;
        serverPos = Place(pos);
        return motorView!.NaviToPosition(new Vector3(pos[0], pos[1], pos[2]));
    }

    [Exposed]
    public virtual void ChaseTo(float x, float y, float z, float w)
    {
        StopSkillAnimMove();
        if (ChangeState(ENTITY_STATE.CHASE)) NoStateChangeMove(x, y, z, w);
    }

    public void NoStateChangeMove(float x, float y, float z, float w)
    {
        if (!CanSetOff) return;
        serverPos = new Vector4(x, y, z, w);
        motorView!.NaviToPosition(new Vector3(x, y, z));
    }

    [Exposed] public override void StopMove() => motorView.OrNull()?.StopNavigation();

    /// <summary>The motor has stopped: it looks where the server says.</summary>
    public virtual void OnNaviStopped() => positionAgent.OrNull()?.SetPositionAndRotation(positionAgent!.Position, Turn(serverPos.W));

    private bool CanSetOff => motorView.OrNull()?.GameObject.ActiveInHierarchy == true;

    // ---- Ways over the mesh ----------------------------------------------------------------------------------

    /// <summary>The corners of the way that it is on.</summary>
    [Exposed] public Vector3[]? GetNaviPath() => motorView.OrNull()?.navAgent.OrNull() is { HasPath: true } agent ? [.. agent.Path.Corners] : null;

    [Exposed] public Vector3[]? CalculatePath(Vector3 target) => CalculatePathByPoint(GetClientPos(), target);

    [Exposed] public Vector3[]? CalculatePathByPoint(Vector3 start, Vector3 target) => EntityPathfinding.Find(start, target);

    /// <summary>How long the way to a place is. Below 0 it doesn't lead there.</summary>
    [Exposed] public float CalculatePathDis(Vector3 target) => CalculatePathDisByPoints(GetClientPos(), target, float.PositiveInfinity);

    /// <param name="maxDis">A longer way isn't measured to its end, and counts as this below 0.</param>
    [Exposed] public float CalculatePathDisByPoints(Vector3 start, Vector3 target, float maxDis) => EntityPathfinding.Measure(start, target, maxDis);

    /// <summary>Whether a way leads all the way to a place.</summary>
    [Exposed] public bool Reachable(Vector3 target) => EntityPathfinding.Reaches(GetClientPos(), target);

    // ---- What is free ----------------------------------------------------------------------------------------

    /// <param name="layer">The only layer that counts; those that stop it when there is none.</param>
    [Exposed] public bool CheckCanMoveTo(Vector3 start, Vector3 target, int? layer = null) => EntityPathfinding.IsFree(this, start, target, layer);

    /// <summary>Looks around for a free place, from an angle on.</summary>
    [Exposed]
    public Vector3 GetNearestPoint(float angle, float maxDist, float minDist, float intervalAngle) =>
        EntityPathfinding.FindRoom(this, angle, maxDist, minDist, intervalAngle);

    /// <summary>Whether the camera that shows the world has its place or its head in view.</summary>
    [Exposed]
    public bool InVisualField() =>
        WorldCamera.Shows(GetClientPos()) || (skeletonView.OrNull()?.headNode.OrNull() is { } head && WorldCamera.Shows(head.Position));

    // ---- Heights ---------------------------------------------------------------------------------------------

    [Exposed] public float GetPositionHeight(float x, float y, float z) => GetMapHeight(x, y, z);

    /// <summary>How high the ground is; the given height where nobody knows.</summary>
    [Exposed] public float GetMapHeight(float x, float y, float z) => MapCfgMgr.current.OrNull()?.GetHeight(x, y, z) ?? y;

    [Exposed]
    public void ClientCheckHeight()
    {
        if (StickMoving() || !positionAgent) return;
        var place = positionAgent.Position;
        CheckFreeFall(place.X, place.Y, place.Z, -1);
        positionAgent.Position = place with { Y = GetMapHeight(place.X, place.Y, place.Z) };
    }

    public void AdsorbToNavMesh()
    {
        if (motorView && motorView.SamplePositionOnNavMesh(GetClientPos(), float.PositiveInfinity, out var hit)) positionAgent!.Position = hit.Position;
    }

    // ---- Falling, jumping, swimming --------------------------------------------------------------------------

    [Exposed] public bool isFreeFall { get; set; }

    /// <summary>Starts or ends the free fall, with its animation.</summary>
    internal void SetFreeFall(bool isFalling)
    {
        isFreeFall = isFalling;
        SetAnimatorTrigger(AnimatorView.FREE_FALL_END, !isFalling);
        SetMotionTrigger(AnimatorView.FREE_FALL, isFalling);
    }

    [Exposed] public bool forbidFreeFall { get; set; }

    [Exposed] public float checkHeightOffset { get; set; } = 1;

    [Exposed] public bool isSwimming { get; set; }

    /// <summary>Triggers the animation of a new way to move. A dead body keeps its pose, wherever it falls or drifts.</summary>
    internal void SetMotionTrigger(int hash, bool state) => SetAnimatorTrigger(hash, state && !InDeadState());

    /// <summary>Takes back the motion triggers that no transition has used yet. They would end the pose of a dead body.</summary>
    private protected void ResetMotionTriggers()
    {
        SetAnimatorTrigger("jump", false);
        SetAnimatorTrigger(AnimatorView.FREE_FALL, false);
        SetAnimatorTrigger(AnimatorView.SWIM, false);
    }

    /// <summary>Lets its body get into the water, or out of it.</summary>
    internal void SetSwimming(bool swims)
    {
        isSwimming = swims;
        SetAnimatorTrigger(AnimatorView.SWIM_END, !swims);
        SetMotionTrigger(AnimatorView.SWIM, swims);
        if (!animatorView) return;
        animatorView.isSwimming = swims;
        animatorView.SetDisengageLayer();
    }

    /// <summary>Begins to fall when there is no ground. Most never fall.</summary>
    /// <param name="checkLength">How deep it may be; below 0 the usual depth.</param>
    public virtual void CheckFreeFall(float x, float y, float z, float checkLength)
    {
    }

    public virtual void UpdateFreeFall()
    {
    }

    public virtual float GetJumpHeight() => 0;

    /// <summary>Lets its body begin a jump, or land.</summary>
    protected internal void SetJumping(bool isJumping)
    {
        if (!animatorView) return;
        SetAnimatorTrigger("jump_end", !isJumping);
        // A trigger that no transition has used would play the jump on the ground.
        SetMotionTrigger(Animator.HashOf("jump"), isJumping);
        animatorView.isJumping = isJumping;
        animatorView.SetDisengageLayer();
    }

    [Exposed]
    public virtual void OnJumpEnd()
    {
    }

    /// <summary>Begins to swim when it stands in water.</summary>
    public void CheckSwim(Vector3 place) => Swimming.Check(place);

    /// <summary>Swims on, or gets out.</summary>
    public void UpdateSwim() => Swimming.Update();

    // ---- Movements that carry it -----------------------------------------------------------------------------

    [Exposed]
    public override void StartSkillAnimMove(bool moveSkill)
    {
        SetClientAnimMove(moveSkill);
        (animatorView as AvatarAnimatorView).OrNull()?.EnableAnimMove(true);
    }

    [Exposed]
    public override void StopSkillAnimMove()
    {
        SetClientAnimMove(false);
        (animatorView as AvatarAnimatorView).OrNull()?.EnableAnimMove(false);
    }

    [Exposed] public bool SkillAnimMove() => (animatorView as AvatarAnimatorView).OrNull()?.AnimMove() ?? false;

    /// <summary>Its movement went so far in this frame.</summary>
    protected void AnimPositionChange(Vector3 delta) => ServerMovement.FollowPath(delta);
}
