using Engine.Navigation;
using Engine.Physics;
using KX.Core;
using KX.Entites;

namespace KX.Game;

/// <summary>Moves the place of an entity: along paths, up to walls, and round to where it shall look.</summary>
public class MotorView : View
{
    private static readonly Vector3 defaultColliderCenter = new(0, 1, 0);

    private float _speed = 5;

    public MovableEntity? entity { get; set; }

    /// <summary>Degrees a second.</summary>
    public float angularSpeed { get; set; } = 600;

    /// <summary>Follows paths. It is off while there is none.</summary>
    public NavigationAgent? navAgent { get; protected set; }

    public NavigationObstacle? navObs { get; private set; }

    public Vector3 navDest { get; set; }

    public Vector3 faceDest { get; set; }

    public float speed
    {
        get => _speed;
        set
        {
            if (!navAgent) return;
            _speed = navAgent.Speed = value;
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
    }

    // ---- Finding its way -------------------------------------------------------------------------------------

    /// <summary>Sets off for a place. False when its entity may not, or there is no way.</summary>
    public virtual bool NaviToPosition(Vector3 pos) => false;

    public virtual void StopNavigation()
    {
    }

    public virtual void onNaviStopped() => entity.OrNull()?.OnNaviStopped();

    /// <summary>The nearest place where one can walk.</summary>
    public bool SamplePositionOnNavMesh(Vector3 pos, float maxDist, out NavigationHit hit) => NavigationWorld.SamplePosition(pos, maxDist, out hit);

    /// <summary>Moves the entity elsewhere at once; a path that it is on goes on from there.</summary>
    public void Teleport(Vector3 position, Quaternion rotation)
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
    }

    public bool IsFaceTo(float[] pos) => false;

    public void StopFaceTo()
    {
    }

    public void SetAngularSpeed(float speed) => angularSpeed = speed;

    /// <summary>Whether the player holds the stick.</summary>
    public virtual bool StickInputing() => false;

    /// <summary>Turns to where the stick points.</summary>
    public virtual void SetRotate()
    {
    }

    // ---- Its body --------------------------------------------------------------------------------------------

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

    // ---- Others go round it ----------------------------------------------------------------------------------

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
    }

    /// <summary>Cuts a hole into the mesh where it stands, in one of the next frames.</summary>
    public void OpenNavMeshObstacleCarve()
    {
    }

    public void CloseNavMeshObstacleCarve()
    {
    }
}
