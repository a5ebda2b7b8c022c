namespace Engine.Navigation;

/// <summary>Moves an object along a path on the navigation mesh and avoids other agents.</summary>
/// <remarks>
/// Each frame it plans the next position before the frame callbacks run, and moves its object there after them. Code may move the
/// object too: planning always starts at its current position.
/// </remarks>
public sealed class NavigationAgent : Behaviour
{
    private const int None = -1;

    /// <summary>The distance below which a waypoint counts as reached. It is tiny, since an agent that turns too early can get stuck at the
    /// obstacle it has to go round.</summary>
    private const float WaypointTolerance = 0.001f;

    /// <summary>The distance from the end of the path, on the ground plane, below which the agent has arrived.</summary>
    private const float ArrivalTolerance = 0.02f;

    private readonly NavigationPath path = new();
    private int nextWaypoint;
    private int area = None;
    private int version = None;
    private bool pathIsStale;

    /// <summary>Whether the edge of the navigation mesh blocked the last step. Momentum can carry an agent behind an obstacle after a turn.</summary>
    private bool isBlocked;

    [Stored] public float Speed { get; set; } = 5;

    /// <summary>In units per second squared, for speeding up and for slowing down.</summary>
    [Stored] public float Acceleration { get; set; } = 40;

    /// <summary>How fast the object turns towards its direction of movement, in degrees per second.</summary>
    [Stored] public float AngularSpeed { get; set; } = 720;

    /// <summary>The remaining distance along the path at which the agent stops.</summary>
    [Stored] public float StoppingDistance { get; set; }

    /// <summary>The radius that other agents keep free. The distance from walls depends only on the mesh.</summary>
    [Stored] public float Radius { get; set; } = 0.5f;

    /// <summary>Whether the agent moves its object. Otherwise it only plans <see cref="NextPosition"/>.</summary>
    [Stored] public bool MovesObject { get; set; } = true;

    [Stored] public bool TurnsObject { get; set; } = true;

    [Stored] public bool AvoidsOthers { get; set; } = true;

    /// <summary>Whether the agent crosses off-mesh links by itself. Otherwise it waits in front of them for <see cref="CompleteLink"/>.</summary>
    [Stored] public bool CrossesLinks { get; set; } = true;

    /// <summary>Whether the agent pauses. It keeps its path.</summary>
    public bool IsStopped { get; set; }

    public Vector3 Destination { get; private set; }

    public bool HasPath => path.Status != PathStatus.None;

    /// <summary>Whether the path still has to be searched again, because the mesh has changed.</summary>
    public bool IsPathPending => HasPath && pathIsStale;

    /// <summary>The current path, including the waypoints already passed.</summary>
    public NavigationPath Path => path;

    /// <summary>The distance along the path to its end; 0 without a path.</summary>
    public float RemainingDistance
    {
        get
        {
            if (!HasPath || nextWaypoint >= path.Corners.Count) return 0;
            // The height is ignored here: code may put the object on the actual ground, which the mesh only approximates.
            if (nextWaypoint == path.Corners.Count - 1 && Plane.Distance(Transform.Position, path.Corners[nextWaypoint]) < ArrivalTolerance) return 0;
            float distance = Vector3.Distance(Transform.Position, path.Corners[nextWaypoint]);
            for (int i = nextWaypoint + 1; i < path.Corners.Count; i++) distance += Vector3.Distance(path.Corners[i - 1], path.Corners[i]);
            return distance;
        }
    }

    public Vector3 Velocity { get; private set; }

    /// <summary>The planned position of the object at the end of this frame.</summary>
    public Vector3 NextPosition { get; private set; }

    public bool IsOnMesh
    {
        get
        {
            if (IsActiveAndEnabled && !IsOnLink) UpdateArea();
            return IsActiveAndEnabled && !IsOnLink && area != None;
        }
    }

    /// <summary>Whether the agent waits in front of an off-mesh link or crosses it.</summary>
    public bool IsOnLink { get; private set; }

    /// <summary>Finds a path to a destination, or as near to it as possible, and follows it. False, without any effect, while the agent is
    /// disabled, off the mesh or on an off-mesh link.</summary>
    public bool SetDestination(Vector3 destination)
    {
        if (!IsOnMesh) return false;
        Destination = destination;
        return FindPath();
    }

    public void ClearPath()
    {
        path.Clear();
        nextWaypoint = 0;
        pathIsStale = isBlocked = false;
        IsOnLink = false;
        Velocity = Vector3.Zero;
    }

    /// <summary>Finds a path from the current position without following it. False when the position isn't on a navigation mesh.</summary>
    public bool CalculatePath(Vector3 destination, NavigationPath into) => NavigationWorld.FindPath(Transform.Position, destination, into);

    /// <summary>Moves the object to the end of the current off-mesh link. Does nothing while <see cref="IsOnLink"/> is false.</summary>
    public void CompleteLink()
    {
        if (!IsOnLink) return;
        Transform.Position = NextPosition = path.Corners[nextWaypoint];
        EndLink();
    }

    protected internal override void OnEnable()
    {
        area = None;
        NextPosition = Transform.Position;
        AgentAvoidance.Add(this);
    }

    protected internal override void OnDisable()
    {
        AgentAvoidance.Remove(this);
        ClearPath();
    }

    // ---- Update per frame ------------------------------------------------------------------------------------

    /// <summary>The object's position when the agent planned its movement for this frame.</summary>
    internal Vector3 PlannedFrom { get; private set; }

    /// <summary>
    /// Updates which area of the mesh the agent is on. Also searches for the path again if the mesh has changed, or if the agent can't follow it.
    /// </summary>
    /// <param name="mayFindPath">False defers the search to a later frame.</param>
    /// <returns>Whether it searched, which takes time.</returns>
    internal bool Refresh(bool mayFindPath)
    {
        PlannedFrom = Transform.Position;
        if (!IsOnLink) UpdateArea();
        pathIsStale |= isBlocked && HasPath;
        if (!IsPathPending || !mayFindPath || area == None || IsOnLink) return false;
        FindPath();
        return true;
    }

    /// <summary>Returns the desired velocity towards the next waypoint, without avoidance. Skips waypoints that are reached, and stops in front
    /// of an off-mesh link.</summary>
    internal Vector3 GetDesiredVelocity()
    {
        if (!HasPath || IsStopped || area == None || IsOnLink) return Vector3.Zero;
        while (nextWaypoint < path.Corners.Count - 1 && !path.IsLinkTo(nextWaypoint)
            && Plane.Distance(PlannedFrom, path.Corners[nextWaypoint]) < WaypointTolerance) nextWaypoint++;
        if (path.IsLinkTo(nextWaypoint))
        {
            IsOnLink = true;
            return Vector3.Zero;
        }

        float left = RemainingDistance - StoppingDistance;
        if (left <= 0) return Vector3.Zero;
        var toWaypoint = path.Corners[nextWaypoint] - PlannedFrom;
        toWaypoint.Y = 0;

        // Slow enough to stop in time and not to overshoot the waypoint, but aiming slightly beyond the stopping point.
        float speed = MathF.Min(Speed, MathF.Sqrt(2 * Acceleration * left));
        if (Time.DeltaTime > 0) speed = MathF.Min(speed, MathF.Min(toWaypoint.Length(), left + (ArrivalTolerance / 2)) / Time.DeltaTime);
        return Mathx.NormalizeOrZero(toWaypoint) * speed;
    }

    internal void Plan(Vector3 desiredVelocity)
    {
        NextPosition = PlannedFrom;
        if (IsOnLink)
        {
            if (CrossesLinks && !IsStopped) NextPosition = Mathx.MoveTowards(PlannedFrom, path.Corners[nextWaypoint], Speed * Time.DeltaTime);
            return;
        }

        if (area == None) return;
        Velocity = Mathx.MoveTowards(Velocity, desiredVelocity, Acceleration * Time.DeltaTime);
        if (desiredVelocity == Vector3.Zero && Velocity.LengthSquared() < 1e-4f)
        {
            Velocity = Vector3.Zero;
            return;
        }

        // Momentum must not carry the agent past a waypoint, behind the obstacle it has to go round, nor past the end, from where it would turn back.
        var step = Velocity * Time.DeltaTime;
        if (HasPath && nextWaypoint < path.Corners.Count)
        {
            var toWaypoint = path.Corners[nextWaypoint] - PlannedFrom;
            toWaypoint.Y = 0;
            if (toWaypoint.LengthSquared() < step.LengthSquared())
            {
                step = toWaypoint;
                if (nextWaypoint == path.Corners.Count - 1) Velocity = step / Time.DeltaTime;
            }
        }

        // An agent beside the mesh, close to a wall, walks back onto it instead of jumping there.
        var next = NavigationWorld.Mesh.Slide(ref area, PlannedFrom, PlannedFrom + step);
        isBlocked = Plane.Distance(next, PlannedFrom + step) > ArrivalTolerance;
        float distance = Plane.Distance(PlannedFrom, next), most = step.Length() + 1e-4f;
        NextPosition = distance <= most ? next : Vector3.Lerp(PlannedFrom, next, most / distance);
    }

    internal void Move()
    {
        // Skipped if code has moved the object since the frame was planned.
        if (MovesObject && Transform.Position == PlannedFrom && NextPosition != PlannedFrom) Transform.Position = NextPosition;
        if (IsOnLink && CrossesLinks && Transform.Position == path.Corners[nextWaypoint]) EndLink();
        if (MovesObject && TurnsObject && Velocity.LengthSquared() > 0.01f)
            Transform.Rotation = Mathx.RotateTowards(Transform.Rotation, Mathx.LookRotation(Velocity), AngularSpeed * Time.DeltaTime);
    }

    private void EndLink()
    {
        IsOnLink = false;
        area = None;
        if (nextWaypoint < path.Corners.Count - 1) nextWaypoint++;
    }

    private void UpdateArea()
    {
        var mesh = NavigationWorld.Mesh;
        bool changed = version != mesh.Version;
        version = mesh.Version;
        pathIsStale |= changed && HasPath;
        if (changed || area == None || !mesh.Contains(area, Transform.Position))
            area = mesh.FindNearest(Transform.Position, mesh.Settings.AgentHeight / 2, None, out _);
    }

    private bool FindPath()
    {
        pathIsStale = isBlocked = false;
        nextWaypoint = 1;
        return NavigationWorld.FindPath(Transform.Position, Destination, path);
    }
}
