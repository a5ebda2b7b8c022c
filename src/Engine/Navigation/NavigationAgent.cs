namespace Engine.Navigation;

/// <summary>Finds its way over the navigation mesh to a destination, and round others who do the same.</summary>
/// <remarks>
/// Each frame it plans the next position before the frame hooks run; after them it moves its object there, unless it is only to
/// plan. It always starts from where the object is, so code may place the object as it likes.
/// </remarks>
public sealed class NavigationAgent : Behaviour
{
    private const int None = -1;

    /// <summary>Closer than this a corner is reached. Who turned sooner would run against what he has to go round, and could stay there.</summary>
    private const float Near = 0.001f;

    /// <summary>Closer than this the agent has arrived: nothing is left of the way.</summary>
    private const float Arrived = 0.02f;

    private readonly NavigationPath path = new();
    private int nextCorner;
    private int area = None;
    private int version = None;
    private bool pathIsStale;

    [Stored] public float Speed { get; set; } = 5;

    /// <summary>How fast the speed may change, in units per second per second.</summary>
    [Stored] public float Acceleration { get; set; } = 40;

    /// <summary>How fast the object is turned the way it walks, in degrees per second.</summary>
    [Stored] public float AngularSpeed { get; set; } = 720;

    /// <summary>How far before the destination the agent stops.</summary>
    [Stored] public float StoppingDistance { get; set; }

    /// <summary>What others keep away from its middle.</summary>
    [Stored] public float Radius { get; set; } = 0.5f;

    /// <summary>Whether the agent moves its object, or only plans.</summary>
    [Stored] public bool MovesObject { get; set; } = true;

    [Stored] public bool TurnsObject { get; set; } = true;

    [Stored] public bool AvoidsOthers { get; set; } = true;

    /// <summary>Whether the agent crosses off-mesh links by itself, or waits before them for <see cref="CompleteLink"/>.</summary>
    [Stored] public bool CrossesLinks { get; set; } = true;

    /// <summary>Stays where it is, but keeps its path.</summary>
    public bool IsStopped { get; set; }

    public Vector3 Destination { get; private set; }

    public bool HasPath => path.Status != PathStatus.None;

    /// <summary>The mesh changed under the path, which is looked for anew within a few frames. A new destination never has to wait.</summary>
    public bool IsPathPending => HasPath && pathIsStale;

    /// <summary>The way that is left and the corners behind it.</summary>
    public NavigationPath Path => path;

    /// <summary>Along the path; 0 at its end, and without one.</summary>
    public float RemainingDistance
    {
        get
        {
            if (!HasPath || nextCorner >= path.Corners.Count) return 0;
            // How high it stands doesn't count here: code may put it on the ground, of which the mesh is a rough picture.
            if (nextCorner == path.Corners.Count - 1 && Plane.Distance(Transform.Position, path.Corners[nextCorner]) < Arrived) return 0;
            float distance = Vector3.Distance(Transform.Position, path.Corners[nextCorner]);
            for (int i = nextCorner + 1; i < path.Corners.Count; i++) distance += Vector3.Distance(path.Corners[i - 1], path.Corners[i]);
            return distance;
        }
    }

    public Vector3 Velocity { get; private set; }

    /// <summary>Where the object is to be at the end of this frame.</summary>
    public Vector3 NextPosition { get; private set; }

    public bool IsOnMesh
    {
        get
        {
            if (IsActiveAndEnabled && !IsOnLink) FindPlace();
            return IsActiveAndEnabled && !IsOnLink && area != None;
        }
    }

    /// <summary>The agent stands before an off-mesh link or crosses it.</summary>
    public bool IsOnLink { get; private set; }

    /// <summary>Looks for the way to a destination. False when the agent is on no mesh.</summary>
    public bool SetDestination(Vector3 destination)
    {
        if (!IsOnMesh) return false;
        Destination = destination;
        return FindPath();
    }

    public void ClearPath()
    {
        path.Clear();
        nextCorner = 0;
        pathIsStale = false;
        IsOnLink = false;
        Velocity = Vector3.Zero;
    }

    /// <summary>Finds a path from here without taking it.</summary>
    public bool CalculatePath(Vector3 destination, NavigationPath into) => NavigationWorld.FindPath(Transform.Position, destination, into);

    /// <summary>Puts the object at the far end of the link it stands before.</summary>
    public void CompleteLink()
    {
        if (!IsOnLink) return;
        Transform.Position = NextPosition = path.Corners[nextCorner];
        EndLink();
    }

    protected internal override void OnEnable()
    {
        area = None;
        NextPosition = Transform.Position;
        AgentCrowd.Add(this);
    }

    protected internal override void OnDisable()
    {
        AgentCrowd.Remove(this);
        ClearPath();
    }

    // ---- One frame -------------------------------------------------------------------------------------------

    /// <summary>Where the object was when the frame was planned.</summary>
    internal Vector3 PlannedFrom { get; private set; }

    /// <summary>Brings the agent's place and path up to date with the mesh. True when it looked for a path, which takes time.</summary>
    internal bool Refresh(bool mayFindPath)
    {
        PlannedFrom = Transform.Position;
        if (!IsOnLink) FindPlace();
        if (!IsPathPending || !mayFindPath || area == None || IsOnLink) return false;
        FindPath();
        return true;
    }

    /// <summary>The velocity that leads along the path, regardless of others.</summary>
    internal Vector3 GetWish()
    {
        if (!HasPath || IsStopped || area == None || IsOnLink) return Vector3.Zero;
        while (nextCorner < path.Corners.Count - 1 && !path.IsLinkTo(nextCorner)
            && Plane.Distance(PlannedFrom, path.Corners[nextCorner]) < Near) nextCorner++;
        if (path.IsLinkTo(nextCorner))
        {
            IsOnLink = true;
            return Vector3.Zero;
        }

        float left = RemainingDistance - StoppingDistance;
        if (left <= 0) return Vector3.Zero;
        var way = path.Corners[nextCorner] - PlannedFrom;
        way.Y = 0;

        // Just so fast that it can still stop in time, never past the corner, and a little farther in than where it has to stop.
        float speed = MathF.Min(Speed, MathF.Sqrt(2 * Acceleration * left));
        if (Time.DeltaTime > 0) speed = MathF.Min(speed, MathF.Min(way.Length(), left + (Arrived / 2)) / Time.DeltaTime);
        return Mathx.NormalizeOrZero(way) * speed;
    }

    internal void Plan(Vector3 wish)
    {
        NextPosition = PlannedFrom;
        if (IsOnLink)
        {
            if (CrossesLinks && !IsStopped) NextPosition = Mathx.MoveTowards(PlannedFrom, path.Corners[nextCorner], Speed * Time.DeltaTime);
            return;
        }

        if (area == None) return;
        Velocity = Mathx.MoveTowards(Velocity, wish, Acceleration * Time.DeltaTime);
        if (wish == Vector3.Zero && Velocity.LengthSquared() < 1e-4f)
        {
            Velocity = Vector3.Zero;
            return;
        }

        // Momentum must not carry it past a corner, and behind what it has to go round.
        var step = Velocity * Time.DeltaTime;
        if (HasPath && nextCorner < path.Corners.Count - 1)
        {
            var way = path.Corners[nextCorner] - PlannedFrom;
            way.Y = 0;
            if (way.LengthSquared() < step.LengthSquared()) step = way;
        }

        // Who stands beside the mesh, close to a wall, walks back onto it and doesn't jump.
        var next = NavigationWorld.Mesh.Slide(ref area, PlannedFrom, PlannedFrom + step);
        float distance = Plane.Distance(PlannedFrom, next), most = step.Length() + 1e-4f;
        NextPosition = distance <= most ? next : Vector3.Lerp(PlannedFrom, next, most / distance);
    }

    internal void Move()
    {
        // Code that placed the object since then knows better.
        if (MovesObject && Transform.Position == PlannedFrom && NextPosition != PlannedFrom) Transform.Position = NextPosition;
        if (IsOnLink && CrossesLinks && Transform.Position == path.Corners[nextCorner]) EndLink();
        if (MovesObject && TurnsObject && Velocity.LengthSquared() > 0.01f)
            Transform.Rotation = Mathx.RotateTowards(Transform.Rotation, Mathx.LookRotation(Velocity), AngularSpeed * Time.DeltaTime);
    }

    private void EndLink()
    {
        IsOnLink = false;
        area = None;
        if (nextCorner < path.Corners.Count - 1) nextCorner++;
    }

    private void FindPlace()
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
        pathIsStale = false;
        nextCorner = 1;
        return NavigationWorld.FindPath(Transform.Position, Destination, path);
    }
}
