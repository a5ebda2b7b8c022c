using System.Collections;
using Engine.Navigation;
using Engine.Physics;
using KX.Const;
using KX.Core;
using KX.Entites;
using KX.Utility;

namespace KX.Game;

/// <summary>The motor of an entity: moves it along paths, and turns it.</summary>
public class MotorView : View
{
    private static readonly Vector3 defaultColliderCenter = new(0, 1, 0);

    /// <summary>The squared speed below which an agent that has arrived counts as standing.</summary>
    private const float navStopSpeed = 10;

    /// <summary>The number of frames without movement after which the entity is at rest.</summary>
    private const int restingFrames = 3;

    private float ownSpeed = 5;
    private bool needRotate;
    private bool isLerpRoate;

    /// <summary>Whether the agent has reported its arrival somewhere other than the destination. The first such report is ignored.</summary>
    private bool arrivedTooEarly;

    /// <summary>The latest run of <see cref="StartPathWhenReady"/>.</summary>
    private Routine? pendingStart;

    /// <summary>The last destination that was requested while the entity could not start yet.</summary>
    private Vector3? pendingDestination;
    private bool isOpenNavMeshObstacle;
    private Vector3 restingPlace;
    private int rested;

    public MovableEntity? entity { get; set; }

    /// <summary>The speed of <see cref="FaceToTarget"/>, in degrees per second. Unless the field "isLerpRoate" is true, it turns at once.</summary>
    public float angularSpeed { get; set; } = 600;

    /// <summary>The agent that follows paths, disabled while the entity follows none; null for entities that can't navigate.</summary>
    public NavigationAgent? navAgent { get; protected set; }

    public NavigationObstacle? navObs { get; private set; }

    public Vector3 navDest { get; set; }

    public Vector3 faceDest { get; set; }

    public float speed
    {
        get => ownSpeed;
        set
        {
            if (!navAgent) return;
            ownSpeed = navAgent.Speed = value;
        }
    }

    protected override void OnAdded()
    {
        base.OnAdded();
        (navAgent, navObs) = (GetComponent<NavigationAgent>(), GetComponent<NavigationObstacle>());
    }

    protected override void OnFirstFrame() => StopNavigation();

    protected override void OnFrame()
    {
        if (navObs) UpdateObstacle();
        if (navAgent && navAgent.IsActiveAndEnabled) HandleNavigation();
        if (needRotate) HandleRotate();
    }

    // ---- Pathfinding -----------------------------------------------------------------------------------------

    /// <summary>
    /// Starts to follow a path to a position, or as near to it as possible. Returns false when the entity may not move or isn't on the navigation
    /// mesh, and makes it idle if it should already move. Returns true when the entity has to wait first: the path is then searched later.
    /// </summary>
    public virtual bool NaviToPosition(Vector3 pos)
    {
        StopFaceTo();
        if (!entity || !navAgent) return false;
        if (!MayNavigate()) return RefusePath();

        // A disabled object no longer runs its routine.
        bool isWaiting = pendingStart is IWait { KeepWaiting: true };
        if (!isWaiting && !MustWait) return StartPath(pos);
        pendingDestination = pos;
        if (isWaiting) return true;
        if (navObs) (navObs.Enabled, rested) = (false, 0);
        pendingStart = StartRoutine(StartPathWhenReady());
        return true;
    }

    /// <summary>Starts to follow a path to <see cref="pendingDestination"/> as soon as the entity can.</summary>
    private IEnumerator StartPathWhenReady()
    {
        // The next frame closes the hole that the entity's own obstacle has cut into the navigation mesh. A skill or a jump may last longer.
        do yield return null;
        while (pendingDestination is not null && entity && MayNavigate() && MustWait);

        var pos = pendingDestination;
        pendingDestination = null;
        if (pos is not null && entity && entity.NaviAgentActive()) StartPath(pos.Value);
    }

    /// <summary>Whether the entity can't start a path yet: because of a skill or its own obstacle, or because it is too high in the air.</summary>
    private bool MustWait => !entity!.NaviAgentActive() || (navObs && navObs.Enabled) || (IsInAir && !navAgent!.IsOnMesh);

    /// <summary>Cancels a navigation that has not started yet.</summary>
    internal void CancelStart() => pendingDestination = null;

    private bool StartPath(Vector3 pos)
    {
        navAgent!.Enabled = true;
        if (!navAgent.IsOnMesh && !navAgent.IsOnLink) return RefusePath();
        (navAgent.IsStopped, navAgent.MovesObject) = (false, true);
        // Without a path, the next frame ends the navigation.
        bool isAccepted = navAgent.SetDestination(pos);
        (navDest, arrivedTooEarly) = (pos, false);
        if (entity!.isMainPlayer) facade.SendMessageCommand("CAMERA_NAVI_ROTATE");
        Animate();
        return isAccepted;
    }

    /// <summary>Ends the state for following a path, which would otherwise last until the next request. Returns false.</summary>
    private bool RefusePath()
    {
        navAgent!.Enabled = false;
        if (entity!.NaviAgentActive()) entity.ChangeState(ENTITY_STATE.IDLE);
        return false;
    }

    public virtual void StopNavigation()
    {
        pendingDestination = null;
        if (!entity) return;
        bool wasOnPath = navAgent.OrNull()?.IsActiveAndEnabled == true;
        if (wasOnPath)
        {
            navAgent!.Enabled = false;
            if (entity.isMainPlayer && Vector3.Distance(navDest, Transform.Position) > 1) facade.SendMessageCommand("CAMERA_NAVI_ROTATE_STOP");
        }

        entity.StopMoveAnim();
        if (wasOnPath) onNaviStopped();
    }

    private bool MayNavigate() => entity!.Enabled && (entity.NaviAgentActive() || entity.ChangeState(ENTITY_STATE.NAVI_MOVE));

    /// <summary>Takes one step along the path. At its end or at an obstacle, makes the entity idle.</summary>
    private void HandleNavigation()
    {
        if (!entity || !entity.IsActiveAndEnabled || !entity.NaviAgentActive()) return;
        var place = Transform.Position;
        entity.CheckSwim(place);
        if (navAgent!.IsPathPending || (navAgent.IsOnLink && navAgent.CrossesLinks)) return;
        if (!Follow(place)) entity.ChangeState(ENTITY_STATE.IDLE);
        else Animate();
    }

    private void Animate()
    {
        if (entity!.isFly) entity.StartFlyMove(default);
        else entity.StartMoveAnim();
    }

    /// <summary>Moves the entity to the agent's next position. Returns false at the end of the path or at an obstacle.</summary>
    /// <param name="place">The entity's position.</param>
    private bool Follow(Vector3 place)
    {
        // A jump may take it off the mesh for a short time.
        if (!navAgent!.IsOnMesh) return IsInAir;
        bool isNear = Vector3.Distance(navDest, place) <= navAgent.StoppingDistance;
        bool isAtEnd = navAgent.RemainingDistance <= navAgent.StoppingDistance;
        if (isAtEnd && !isNear && !arrivedTooEarly) return arrivedTooEarly = true;
        bool goesOn = isNear || isAtEnd ? navAgent.HasPath && navAgent.Velocity.LengthSquared() >= navStopSpeed : IsFree(navAgent.NextPosition - place);
        if (goesOn) Transform.Position = OnGround(navAgent.NextPosition);
        return goesOn;
    }

    /// <summary>Whether no dynamic wall is in the way of a step. The navigation mesh doesn't contain these walls.</summary>
    /// <param name="step">The offset from the entity's position.</param>
    private bool IsFree(Vector3 step)
    {
        float length = step.Length(), free = length;
        var direction = Mathx.NormalizeOrZero(step);
        var wanted = direction;
        return MoveUtil.CheckCanMoveTo(entity, length, ref direction, ref free, 1 << LayerDefine.LAYER_DYNAMIC_WALL)
            && length - free <= 0.01f && Vector3.DistanceSquared(direction, wanted) < 1e-10f;
    }

    /// <summary>
    /// Returns a position at the exact height of the ground, which the navigation mesh only approximates. An entity in the air isn't moved to the
    /// ground.
    /// </summary>
    private Vector3 OnGround(Vector3 place) =>
        entity!.isFly ? place : place with { Y = IsInAir ? Transform.Position.Y : entity.GetPositionHeight(place.X, place.Y, place.Z) };

    private bool IsInAir => entity!.isFreeFall || entity.IsJumping();

    public virtual void onNaviStopped() => entity.OrNull()?.OnNaviStopped();

    /// <summary>Finds the nearest position on the navigation mesh. Returns false if there is none within <paramref name="maxDist"/>.</summary>
    public bool SamplePositionOnNavMesh(Vector3 pos, float maxDist, out NavigationHit hit) => NavigationWorld.SamplePosition(pos, maxDist, out hit);

    /// <summary>Teleports the entity. If it follows a path, searches a new one to the same destination.</summary>
    internal void Teleport(Vector3 position, Quaternion rotation)
    {
        bool isOnPath = navAgent.OrNull()?.IsActiveAndEnabled == true;
        if (isOnPath)
        {
            navAgent!.ClearPath();
            navAgent.Enabled = false;
        }

        Transform.SetPositionAndRotation(position, rotation);
        if (!isOnPath) return;
        navAgent!.Enabled = true;
        if (navAgent.IsOnMesh) navAgent.SetDestination(navDest);
    }

    // ---- Turning ---------------------------------------------------------------------------------------------

    public void FaceToTarget(float[] pos)
    {
        if (!entity) return;
        (needRotate, isLerpRoate, faceDest) = (true, entity.GetField("isLerpRoate", false), new Vector3(pos[0], 0, pos[2]));
    }

    public bool IsFaceTo(float[] pos) => AngleTo(new Vector3(pos[0], 0, pos[2]), out _) <= 5;

    public void StopFaceTo() => needRotate = false;

    private void HandleRotate()
    {
        needRotate = AngleTo(faceDest, out var tgtRotation) >= 0.1f;
        if (needRotate) Transform.Rotation = isLerpRoate ? Mathx.RotateTowards(Transform.Rotation, tgtRotation, angularSpeed * Time.DeltaTime) : tgtRotation;
    }

    /// <summary>Returns the angle in degrees by which the entity faces away from a position; 0 when it stands there.</summary>
    /// <param name="tgtRotation">The rotation with which it would face the position.</param>
    private float AngleTo(Vector3 target, out Quaternion tgtRotation)
    {
        var place = Transform.Position;
        var lookDir = new Vector3(target.X - place.X, 0, target.Z - place.Z);
        tgtRotation = lookDir == default ? Transform.Rotation : Mathx.LookRotation(lookDir);
        return Mathx.Angle(Transform.Rotation, tgtRotation);
    }

    public void SetAngularSpeed(float speed) => angularSpeed = speed;

    /// <summary>Whether the player holds the joystick or a movement key. Always false for entities other than the hero.</summary>
    public virtual bool StickInputing() => false;

    /// <summary>Turns the hero in the direction of the joystick. Does nothing for other entities.</summary>
    public virtual void SetRotate()
    {
    }

    // ---- Colliders -------------------------------------------------------------------------------------------

    private CapsuleCollider Capsule
    {
        get
        {
            if (GetComponent<CapsuleCollider>() is { } known) return known;
            var made = GameObject.AddComponent<CapsuleCollider>();
            made.Center = defaultColliderCenter;
            return made;
        }
    }

    private BoxCollider Box
    {
        get
        {
            if (GetComponent<BoxCollider>() is { } known) return known;
            var made = GameObject.AddComponent<BoxCollider>();
            made.Center = defaultColliderCenter;
            return made;
        }
    }

    public void SetCapsuleRadius(float radius) => Capsule.Radius = radius;

    public void SetCapsuleHeight(float height)
    {
        var capsule = Capsule;
        (capsule.Height, capsule.Center) = (height, capsule.Center with { Y = height / 2 });
    }

    public void EnableCapsule(bool enable) => Capsule.Enabled = enable;

    public void SetBoxSize(Vector3 size)
    {
        var box = Box;
        (box.Size, box.Center) = (size, box.Center with { Y = size.Y / 2 });
    }

    public void EnableBox(bool enable) => Box.Enabled = enable;

    public void SetLayer(int layer) => GameObject.Layer = layer;

    // ---- Navigation obstacle ---------------------------------------------------------------------------------

    public NavigationObstacle? GetNavMeshObstacle() => navObs;

    public void SetNavMeshObstacleSize(Vector3 size)
    {
        if (navObs) (navObs.Size, navObs.Center) = (size, navObs.Center with { Y = size.Y / 2 });
    }

    public void SetNavMeshObstacleCenter(Vector3 center)
    {
        if (navObs) navObs.Center = center;
    }

    public void SetNavMeshObstacleEnable(bool isEnable)
    {
        isOpenNavMeshObstacle = isEnable;
        if (navObs && !isEnable) navObs.Enabled = false;
    }

    /// <summary>Lets an entity with a <see cref="NavigationObstacle"/> cut a hole into the navigation mesh below it whenever it is at rest.</summary>
    public void OpenNavMeshObstacleCarve()
    {
        if (navObs) navObs.IsCarving = true;
        SetNavMeshObstacleEnable(true);
    }

    public void CloseNavMeshObstacleCarve()
    {
        if (navObs) navObs.IsCarving = false;
    }

    /// <summary>
    /// Enables the navigation obstacle only while the entity is at rest: a moving one would carve the navigation mesh again in each frame.
    /// </summary>
    private void UpdateObstacle()
    {
        var place = Transform.Position;
        rested = place == restingPlace ? rested + 1 : 0;
        restingPlace = place;
        navObs!.Enabled = isOpenNavMeshObstacle && rested >= restingFrames && pendingDestination is null && navAgent.OrNull()?.Enabled != true;
    }
}
