using Engine.UI.Tweens;

namespace Addons.Tweens;

/// <summary>The interpolation between waypoints.</summary>
[Exposed]
public enum PathKind
{
    Linear = 0,
    Curved = 1,
}

/// <summary>The easing of the movement along the path.</summary>
[Exposed]
public enum PathEase
{
    Linear = 0,
    In = 1,
    Out = 2,
    InOut = 3,
}

/// <summary>Whether the object also follows the height of the path.</summary>
[Exposed]
public enum PathMode
{
    Space = 0,

    /// <summary>The object keeps its height.</summary>
    Ground = 1,
}

/// <summary>The direction in which the object looks.</summary>
[Exposed]
public enum PathView
{
    /// <summary>The rotation doesn't change.</summary>
    Kept = 0,
    Ahead = 1,

    /// <summary>The object looks at <see cref="PathAnimation.lookAtPos"/>.</summary>
    Place = 2,
}

/// <summary>The Euler angles that the movement leaves as they are.</summary>
[Exposed]
[Flags]
public enum PathLock
{
    None = 0,
    X = 1,
    Y = 2,
    Z = 4,
}

/// <summary>Moves its object, such as a bird, along a path of waypoints.</summary>
[Exposed]
public sealed class PathAnimation : Behaviour
{
    private readonly Way way = new();
    private Tweener? tweener;

    /// <summary>A name for scripts, such as that of the prefab to move along the path.</summary>
    [Exposed, Stored] public string id { get; set; } = "";

    // ---- The path --------------------------------------------------------------------------------------------

    [Exposed, Stored] public Vector3[] wayPoints { get; set; } = [];

    [Exposed, Stored] public PathKind pathType { get; set; } = PathKind.Curved;

    /// <summary>Number of straight segments between two waypoints of a curved path.</summary>
    [Exposed, Stored] public int pathResolution { get; set; } = 10;

    /// <summary>Whether the path returns to its first waypoint.</summary>
    [Exposed, Stored] public bool closePath { get; set; }

    /// <summary>Whether the waypoints are in the space of the parent instead of the world.</summary>
    [Exposed, Stored] public bool localMove { get; set; }

    [Exposed, Stored] public PathMode pathMode { get; set; }

    // ---- Timing ----------------------------------------------------------------------------------------------

    /// <summary>Whether the movement starts when the object is enabled.</summary>
    [Exposed, Stored] public bool autoPlay { get; set; } = true;

    /// <summary>Whether the component is destroyed after the last pass.</summary>
    [Exposed, Stored] public bool autoKill { get; set; }

    /// <summary>The duration of one pass along the path in seconds, or a speed if <see cref="speedBased"/> is set.</summary>
    [Exposed, Stored] public float duration { get; set; } = 1;

    /// <summary>Whether <see cref="duration"/> is a speed in metres per second.</summary>
    [Exposed, Stored] public bool speedBased { get; set; }

    [Exposed, Stored] public float delay { get; set; }

    [Exposed, Stored] public PathEase ease { get; set; }

    /// <summary>
    /// Number of passes along the path. 0 stands for one if <see cref="loopType"/> is <see cref="TweenStyle.Once"/>, else for endless
    /// repetition.
    /// </summary>
    [Exposed, Stored] public int loops { get; set; }

    [Exposed, Stored] public TweenStyle loopType { get; set; }

    [Exposed, Stored] public TweenClock updateType { get; set; }

    // ---- Rotation --------------------------------------------------------------------------------------------

    [Exposed, Stored] public PathView orientation { get; set; } = PathView.Ahead;

    /// <summary>How far ahead on the path the object looks, as a fraction of the path's length.</summary>
    [Exposed, Stored] public float lookAhead { get; set; } = 0.01f;

    [Exposed, Stored] public Vector3 lookAtPos { get; set; }

    [Exposed, Stored] public PathLock lockRotation { get; set; }

    // ----------------------------------------------------------------------------------------------------------

    /// <summary>Starts the movement from the first waypoint, also if it is already running.</summary>
    [Exposed]
    public void Play()
    {
        tweener?.Stop();
        if (wayPoints.Length == 0) return;
        way.SetWaypoints(wayPoints, pathType == PathKind.Curved ? Math.Max(1, pathResolution) : 1, closePath);
        int times = loops > 0 ? loops : loopType == TweenStyle.Once ? 1 : 0;
        tweener = Tweener.Start(this, speedBased ? way.Length / duration : duration, Show, EaseOf(ease), delay, times, loopType == TweenStyle.PingPong, updateType);
        tweener.Completed = () =>
        {
            if (autoKill) Destroy(this);
        };
    }

    protected override void OnEnable()
    {
        if (autoPlay) Play();
        else if (tweener is not null) tweener.IsPaused = false;
    }

    /// <summary>Pauses the movement. When the component is enabled again it continues, or restarts if <see cref="autoPlay"/> is set.</summary>
    protected override void OnDisable()
    {
        if (tweener is not null) tweener.IsPaused = true;
    }

    private void Show(float share)
    {
        var place = way.GetPlace(share);
        var before = localMove ? Transform.LocalPosition : Transform.Position;
        if (pathMode == PathMode.Ground) place.Y = before.Y;
        if (localMove) Transform.LocalPosition = place;
        else Transform.Position = place;

        float ahead = share + lookAhead;
        var view = orientation switch
        {
            PathView.Ahead => way.GetPlace(closePath ? ahead % 1 : ahead) - place,
            PathView.Place => lookAtPos - place,
            _ => default,
        };
        if (pathMode == PathMode.Ground) view.Y = 0;
        if (view != default) Turn(Mathx.LookRotation(view));
    }

    private void Turn(Quaternion wanted)
    {
        if (lockRotation != PathLock.None)
        {
            Vector3 angles = Mathx.ToEuler(wanted), kept = Mathx.ToEuler(localMove ? Transform.LocalRotation : Transform.Rotation);
            if (lockRotation.HasFlag(PathLock.X)) angles.X = kept.X;
            if (lockRotation.HasFlag(PathLock.Y)) angles.Y = kept.Y;
            if (lockRotation.HasFlag(PathLock.Z)) angles.Z = kept.Z;
            wanted = Mathx.Euler(angles);
        }

        if (localMove) Transform.LocalRotation = wanted;
        else Transform.Rotation = wanted;
    }

    private static Func<float, float> EaseOf(PathEase ease) => ease switch
    {
        PathEase.In => Ease.In,
        PathEase.Out => Ease.Out,
        PathEase.InOut => Ease.InOut,
        _ => Ease.Linear,
    };
}
