using Engine.Animation;
using Engine.Physics;
using KX.Const;
using KX.Core;
using KX.Entites;

namespace KX.Game;

/// <summary>A dropped item in the world: it falls, lies on the ground, and flies to the entity that picks it up.</summary>
[Exposed]
public class DropItemView : Entity
{
    private const float RaycastDistance = 3;

    /// <summary>How far below an item without an end position the ground is searched, in metres.</summary>
    private const float Depth = 100;
    private const int GroundLayers = (1 << LayerDefine.LAYER_DEFAULT) | (1 << LayerDefine.LAYER_GROUND);

    private AnimatorLoader animatorLoader = null!;
    private DropPhase dropPhase;
    private DropType dropType = DropType.Parabola;
    private string spawnAniName = "spawn";
    private Vector3 endPosition, moveSpeed;
    private bool isFixedEnd;
    private float dTime, dropTime, rotateSpeed, followSpeed;

    /// <summary>The height of the ground at which an item of the type <see cref="DropType.Fall"/> stops, determined before the fall.</summary>
    private float groundY;

    /// <summary>The height at which a thrown item lands where there is no ground, such as on the bed of a stream.</summary>
    private float heightWithoutGround;

    // ---- Parts -----------------------------------------------------------------------------------------------

    /// <summary>The transform to which the item flies when it is picked up.</summary>
    [Exposed] public Transform? target { get; set; }

    /// <summary>The name plate of the item.</summary>
    [Exposed] public View? toplogo { get; set; }

    [Exposed] public new Transform? model { get; set; }

    /// <summary>The effect that is visible while the item lies on the ground.</summary>
    [Exposed] public Transform? groundFx { get; set; }

    /// <summary>The effect that is visible while the item flies to its target.</summary>
    [Exposed] public Transform? followFx { get; set; }

    /// <summary>The object with the trigger for the pickup. It is active from the start of the drop until the pickup.</summary>
    [Exposed] public Transform? triggerFx { get; set; }

    /// <summary>The item's id on the server.</summary>
    [Exposed] public string gbId { get; set; } = "";

    [Exposed] public int modelId { get; set; }

    [Exposed] public bool hideModel { get; set; }

    /// <summary>Whether the removal of the item has begun. Callbacks may request the removal again, which then has no effect.</summary>
    internal bool IsRemoving { get; set; }

    // ---- Movement, in metres, seconds and degrees ------------------------------------------------------------

    [Exposed] public float maxMoveSpeed { get; set; } = 15;

    [Exposed] public float minVerticalSpeed { get; set; } = 5;

    [Exposed] public float maxVerticalSpeed { get; set; } = 10;

    [Exposed] public float minRotateSpeed { get; set; } = 360;

    [Exposed] public float maxRotateSpeed { get; set; } = 720;

    [Exposed] public float gravityFactor { get; set; } = 1.5f;

    [Exposed] public float stayGroundTime { get; set; } = 3000;

    [Exposed] public float floatGravityFactor { get; set; } = 1;

    [Exposed] public float floatVerticalSpeed { get; set; } = 1;

    [Exposed] public float floatTime { get; set; } = 0.2f;

    [Exposed] public float followAcceleration { get; set; } = 10;

    [Exposed] public float followMaxSpeed { get; set; } = 20;

    /// <summary>
    /// The maximum rotation towards the target per fixed step, in degrees, one second after the pickup. It grows in proportion to the time.
    /// </summary>
    [Exposed] public float maxFollowRotateSpeed { get; set; } = 100;

    [Exposed] public float dropTimeMax { get; set; } = 1;

    [Exposed] public float dropTimeMin { get; set; } = 0.5f;

    // ---- Events ----------------------------------------------------------------------------------------------

    /// <summary>Raised when the item has reached its target. The subscriber has to remove it.</summary>
    [Exposed] public Action<DropItemView>? OnAcquire { get; set; }

    [Exposed] public Action<DropItemView>? OnStartFollow { get; set; }

    [Exposed] public Action<DropItemView>? OnStayGround { get; set; }

    /// <summary>Raised when the item has been on the ground for too long. The subscriber has to remove it.</summary>
    [Exposed] public Action<DropItemView>? OnDisappear { get; set; }

    // ---- Commands --------------------------------------------------------------------------------------------

    /// <summary>Sets the position where the item comes to rest on the ground.</summary>
    /// <param name="isFixed">
    /// Whether a thrown item flies to the position. Otherwise, it flies in a random direction and is moved there when it lands, unless the position
    /// is (0, 0, 0).
    /// </param>
    [Exposed] public void SetEndPosition(bool isFixed, float x, float y, float z) => (isFixedEnd, endPosition) = (isFixed, new Vector3(x, y, z));

    [Exposed] public void SetSpawnAni(string name) => spawnAniName = name;

    [Exposed]
    public void SetFollowTarget(bool isFollow)
    {
    }

    [Exposed]
    public void SetAutoGet(bool isAuto)
    {
    }

    [Exposed]
    public void StartDrop(int showType)
    {
        (dropType, dropPhase, dTime) = ((DropType)showType, DropPhase.Droping, 0);
        dropTime = SharedRandom.Range(dropTimeMin, dropTimeMax);
        if (dropType == DropType.Animation && !model) dropType = DropType.Fall;
        switch (dropType)
        {
            case DropType.StayGround:
                Rest();
                break;
            case DropType.Parabola:
                moveSpeed = isFixedEnd ? InitialVelocityTo(endPosition) : RandomSpeed();
                rotateSpeed = SharedRandom.Range(minRotateSpeed, maxRotateSpeed);
                heightWithoutGround = (HasEnd ? endPosition : Transform.Position).Y;
                break;
            case DropType.Fall:
                var end = End;
                groundY = end.Y;
                Transform.Position = end - (Gravity * 0.5f * dropTime);
                moveSpeed = default;
                break;
            case DropType.Animation:
                Spawn();
                break;
        }
    }

    /// <summary>Lets the item rise a little, and then fly to its target.</summary>
    [Exposed]
    public void PickUp()
    {
        if (dropPhase is DropPhase.Float or DropPhase.FollowTarget) return;
        if (target && target.Position - Transform.Position is var way && way is not { X: 0, Z: 0 })
            Transform.Rotation = Mathx.LookRotation(way with { Y = 0 }) * Mathx.Euler(-90, 90, 0);
        (dropPhase, dTime, moveSpeed) = (DropPhase.Float, 0, new Vector3(0, floatVerticalSpeed, 0));
        OnStartFollow?.Invoke(this);
    }

    // ---- Update ----------------------------------------------------------------------------------------------

    protected override void OnAdded()
    {
        base.OnAdded();
        animatorLoader = GameObject.GetOrAddComponent<AnimatorLoader>();
        animatorLoader.Initialize();
    }

    protected override void OnFixedStep()
    {
        if (dropPhase == DropPhase.Init) return;
        float step = Time.FixedStep;
        switch (dropPhase, dropType)
        {
            case (DropPhase.Droping, DropType.Parabola):
                UpdateThrow(step);
                break;
            case (DropPhase.Droping, DropType.Fall):
                UpdateFall(step);
                break;
            case (DropPhase.Droping, DropType.Animation):
                dTime += step;
                if (dTime >= dropTime) Rest();
                break;
            case (DropPhase.StayGrond, _):
                dTime += step;
                if (dTime > stayGroundTime) Finish(OnDisappear);
                break;
            case (DropPhase.Float, _):
                dTime += step;
                Transform.Position += moveSpeed * step;
                if (dTime >= floatTime) (dropPhase, followSpeed) = (DropPhase.FollowTarget, floatVerticalSpeed);
                break;
            case (DropPhase.FollowTarget, _):
                Follow(step);
                break;
        }
    }

    private void UpdateThrow(float step)
    {
        dTime += step;
        var falls = Gravity * dTime;
        var place = Transform.Position;
        place += LimitStep(place, moveSpeed * step) + (falls * step);
        Transform.Position = place;
        if (model) model.LocalRotation *= Mathx.AngleAxis(rotateSpeed * step, model.Forward);
        bool hasLanded = TryFindGround(place, RaycastDistance, out float height) ? place.Y < height : place.Y < heightWithoutGround && moveSpeed.Y + falls.Y < 0;
        if (!hasLanded) return;
        if (model) model.LocalEulerAngles = default;
        Rest();
    }

    private void UpdateFall(float step)
    {
        var place = Transform.Position + (moveSpeed * step);
        Transform.Position = place with { Y = MathF.Max(place.Y, groundY) };
        moveSpeed += Gravity * step;
        if (place.Y <= groundY) Rest();
    }

    private void Follow(float step)
    {
        if (!target)
        {
            Finish(OnAcquire);
            return;
        }

        dTime += step;
        followSpeed = MathF.Min(followSpeed + (followAcceleration * step), followMaxSpeed);
        var way = target.Position + Vector3.UnitY - Transform.Position;
        Transform.Rotation = Mathx.RotateTowards(Transform.Rotation, Mathx.LookRotation(way, Transform.Up), maxFollowRotateSpeed * dTime);
        bool arrives = way.Length() <= followSpeed * step;
        Transform.Position += arrives ? way : Transform.Forward * followSpeed * step;
        if (arrives) Finish(OnAcquire);
    }

    private void Rest()
    {
        Transform.Position = End;
        (dropPhase, dTime) = (DropPhase.StayGrond, 0);
        OnStayGround?.Invoke(this);
    }

    private void Finish(Action<DropItemView>? callback)
    {
        dropPhase = DropPhase.Init;
        callback?.Invoke(this);
    }

    private void Spawn()
    {
        Transform.Position = End;
        if (model!.GetComponentInChildren<Animator>() is not { } found) return;
        model.GameObject.GetOrAddComponent<NotPooled>();
        CreateAnimatorView(animator = found, isAvatar: false);
        animatorLoader.animatorController = found;
        animatorLoader.onAnimatorChanged = () =>
        {
            if (spawnAniName.Length > 0) PlayAction(spawnAniName);
        };
        animatorLoader.LoadAnimator(modelId, animatorName: null, isItem: false, flyAnime: false);
    }

    // ---- Trajectories ----------------------------------------------------------------------------------------

    private Vector3 Gravity => PhysicsWorld.Gravity * gravityFactor;

    private bool HasEnd => isFixedEnd || endPosition != default;

    private Vector3 End => HasEnd ? GroundBelow(endPosition) : GroundBelow(Transform.Position, Depth);

    /// <summary>Returns the initial velocity with which a thrown item lands at a position after <see cref="dropTime"/>.</summary>
    private Vector3 InitialVelocityTo(Vector3 place)
    {
        float rise = GroundBelow(place).Y - GroundBelow(Transform.Position).Y;
        return ((place - Transform.Position) / dropTime) with { Y = (rise / dropTime) - (0.5f * Gravity.Y * dropTime) };
    }

    private Vector3 RandomSpeed() => (SharedRandom.InsideUnitSphere * maxMoveSpeed) with { Y = SharedRandom.Range(minVerticalSpeed, maxVerticalSpeed) };

    private static Vector3 GroundBelow(Vector3 place, float reach = RaycastDistance) => TryFindGround(place, reach, out float height) ? place with { Y = height } : place;

    private static bool TryFindGround(Vector3 place, float reach, out float height)
    {
        bool isFound = PhysicsWorld.Raycast(place + Vector3.UnitY, -Vector3.UnitY, reach, GroundLayers, out var hit);
        height = hit.Point.Y;
        return isFound;
    }

    /// <summary>Shortens a step at a wall, so that no item is thrown through it.</summary>
    private static Vector3 LimitStep(Vector3 place, Vector3 step) =>
        PhysicsWorld.Raycast(place, step, step.Length(), GroundLayers, out var hit) ? hit.Point - place : step;
}
