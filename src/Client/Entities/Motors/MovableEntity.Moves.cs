using Engine.Animation;
using Engine.Navigation;
using KX.Core;
using KX.Game;
using KX.Utility;

namespace KX.Entites;

// Movement and positions.
public partial class MovableEntity
{
    private ServerMovement? serverMovement;
    private Swimming? swimming;

    private ServerMovement ServerMovement => serverMovement ??= new ServerMovement(this);

    private Swimming Swimming => swimming ??= new Swimming(this);

    // ---- Positions from the server ---------------------------------------------------------------------------

    /// <summary>
    /// Applies one step of a movement from the server: moves the entity, on the ground unless its field "ignoreMapHeight" is true, and plays its
    /// walking or flying animation until <see cref="StopMove"/>.
    /// </summary>
    /// <param name="w">The yaw in degrees.</param>
    [Exposed] public void ServerMoveTo(float x, float y, float z, float w) => ServerMovement.MoveTo(new Vector4(x, y, z, w));

    [Exposed] public void ForceSyncServerPos(float[] pos) => serverPos = Place(pos);

    /// <summary>
    /// Teleports the entity to a position, given as x, y, z and the yaw in degrees. If it follows a path, it continues to the same destination.
    /// </summary>
    [Exposed] public void ForceSyncPosition(float[] pos) => ServerMovement.Teleport(Place(pos));

    [Exposed] public virtual void ForceSyncPosition2(float x, float y, float z, float w) => ServerMovement.Teleport(new Vector4(x, y, z, w));

    /// <summary>Teleports the entity during a skill. In free fall it keeps its height.</summary>
    /// <param name="w">The yaw in degrees.</param>
    [Exposed] public override void SkillSyncPosition2(float x, float y, float z, float w) => ServerMovement.TeleportInSkill(new Vector4(x, y, z, w));

    public override void SetServerPosAngle(float angle) => serverPos = serverPos with { W = angle };

    private static Vector4 Place(float[] pos) => new(pos[0], pos[1], pos[2], pos[3]);

    // ---- Navigation ------------------------------------------------------------------------------------------

    [Exposed]
    public bool NaviTo(float[] pos)
    {
        if (!CanNavigate || pos.Length < 4 || !ChangeState(ENTITY_STATE.NAVI_MOVE)) return false;
        serverPos = Place(pos);
        return motorView!.NaviToPosition(new Vector3(pos[0], pos[1], pos[2]));
    }

    [Exposed]
    public virtual void ChaseTo(float x, float y, float z, float w)
    {
        StopSkillAnimMove();
        if (CanNavigate && ChangeState(ENTITY_STATE.CHASE)) NoStateChangeMove(x, y, z, w);
    }

    public void NoStateChangeMove(float x, float y, float z, float w)
    {
        if (!CanNavigate) return;
        serverPos = new Vector4(x, y, z, w);
        motorView!.NaviToPosition(new Vector3(x, y, z));
    }

    [Exposed] public override void StopMove() => motorView.OrNull()?.StopNavigation();

    /// <summary>
    /// Turns the entity to the yaw of <see cref="serverPos"/> when its motor has stopped following a path. Not called for the hero.
    /// </summary>
    public virtual void OnNaviStopped() => positionAgent.OrNull()?.SetPositionAndRotation(positionAgent!.Position, Turn(serverPos.W));

    private bool CanNavigate => motorView.OrNull()?.GameObject.ActiveInHierarchy == true;

    // ---- Pathfinding -----------------------------------------------------------------------------------------

    /// <summary>Returns the waypoints of the path that the entity follows; null when it follows none.</summary>
    [Exposed] public Vector3[]? GetNaviPath() => motorView.OrNull()?.navAgent.OrNull() is { HasPath: true } agent ? [.. agent.Path.Corners] : null;

    [Exposed] public Vector3[]? CalculatePath(Vector3 target) => CalculatePathByPoint(GetClientPos(), target);

    [Exposed] public Vector3[]? CalculatePathByPoint(Vector3 start, Vector3 target) => EntityPathfinding.Find(start, target);

    /// <summary>Returns the length of the path to a position; negative when none leads there.</summary>
    [Exposed] public float CalculatePathDis(Vector3 target) => CalculatePathDisByPoints(GetClientPos(), target, float.PositiveInfinity);

    /// <summary>Returns the length of the path between two positions; negative when none leads from one to the other.</summary>
    /// <param name="maxDis">The limit for the length. A longer path gives this value, negated.</param>
    [Exposed] public float CalculatePathDisByPoints(Vector3 start, Vector3 target, float maxDis) => EntityPathfinding.MeasurePath(start, target, maxDis);

    /// <summary>Whether a path leads the entity to a position.</summary>
    [Exposed] public bool Reachable(Vector3 target) => EntityPathfinding.Reaches(GetClientPos(), target);

    // ---- Free positions --------------------------------------------------------------------------------------

    /// <summary>
    /// Whether the entity can move in a straight line from where it is, in the direction and over the distance from <paramref name="start"/> to
    /// <paramref name="target"/>.
    /// </summary>
    /// <param name="layer">The only layer that is checked; by default all those that block the entity.</param>
    [Exposed] public bool CheckCanMoveTo(Vector3 start, Vector3 target, int? layer = null) => EntityPathfinding.IsFree(this, start, target, layer);

    /// <summary>Returns a position near the entity that it can reach in a straight line; its own position when there is none.</summary>
    /// <param name="angle">The first direction to try, in degrees from the entity's forward direction.</param>
    /// <param name="maxDist">The distance of the position from the entity; less in front of an obstacle.</param>
    /// <param name="minDist">Directions with an obstacle up to this distance are skipped.</param>
    /// <param name="intervalAngle">The angle in degrees between the directions that are tried.</param>
    [Exposed]
    public Vector3 GetNearestPoint(float angle, float maxDist, float minDist, float intervalAngle) =>
        EntityPathfinding.FindFreePosition(this, angle, maxDist, minDist, intervalAngle);

    /// <summary>Whether the entity's position or its head is in view of the camera that renders the world.</summary>
    [Exposed]
    public bool InVisualField() =>
        WorldCamera.Shows(GetClientPos()) || (skeletonView.OrNull()?.headNode.OrNull() is { } head && WorldCamera.Shows(head.Position));

    // ---- Heights ---------------------------------------------------------------------------------------------

    [Exposed] public float GetPositionHeight(float x, float y, float z) => GetMapHeight(x, y, z);

    /// <summary>Returns the height of the ground; the given height where it is unknown.</summary>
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
    [Exposed]
    public void SetFreeFall(bool isFalling)
    {
        isFreeFall = isFalling;
        ShowFreeFall(isFalling);
    }

    /// <summary>Starts or ends the animation of a free fall.</summary>
    internal void ShowFreeFall(bool isFalling)
    {
        SetAnimatorTrigger(AnimatorView.FREE_FALL_END, !isFalling);
        SetMotionTrigger(AnimatorView.FREE_FALL, isFalling);
    }

    [Exposed] public bool forbidFreeFall { get; set; }

    [Exposed] public float checkHeightOffset { get; set; } = 1;

    [Exposed] public bool isSwimming { get; set; }

    /// <summary>Sets or resets an animator trigger for movement. Never sets it for a defeated entity, which has to keep its pose.</summary>
    internal void SetMotionTrigger(int hash, bool state) => SetAnimatorTrigger(hash, state && !InDeadState());

    /// <summary>Resets the motion triggers that no transition has used yet. They would end the pose of a defeated entity.</summary>
    private protected void ResetMotionTriggers()
    {
        SetAnimatorTrigger("jump", false);
        SetAnimatorTrigger(AnimatorView.FREE_FALL, false);
        SetAnimatorTrigger(AnimatorView.SWIM, false);
    }

    /// <summary>Starts or ends swimming, with its animation.</summary>
    internal void SetSwimming(bool swims)
    {
        isSwimming = swims;
        SetAnimatorTrigger(AnimatorView.SWIM_END, !swims);
        SetMotionTrigger(AnimatorView.SWIM, swims);
        if (!animatorView) return;
        animatorView.isSwimming = swims;
        animatorView.SetDisengageLayer();
    }

    /// <summary>Starts a free fall when there is no ground below a position. Most entities never fall.</summary>
    /// <param name="checkLength">How far the ground may be below the position, in metres; negative for the default.</param>
    public virtual void CheckFreeFall(float x, float y, float z, float checkLength)
    {
    }

    public virtual void UpdateFreeFall()
    {
    }

    public virtual float GetJumpHeight() => 0;

    /// <summary>Starts or ends the animation of a jump.</summary>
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

    /// <summary>Starts swimming when the position is in water, unless the entity flies, falls or jumps.</summary>
    public void CheckSwim(Vector3 place) => Swimming.Check(place);

    /// <summary>Ends swimming when the entity has left the water. The hero then falls if there is no ground.</summary>
    public void UpdateSwim() => Swimming.Update();

    // ---- Root motion -----------------------------------------------------------------------------------------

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

    /// <summary>Moves the entity by the root motion of this frame, as far as obstacles and the scripts allow.</summary>
    protected void AnimPositionChange(Vector3 delta) => ServerMovement.ApplyRootMotion(delta);
}
