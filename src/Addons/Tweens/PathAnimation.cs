using Engine.UI.Tweens;

namespace Addons.Tweens;

/// <summary>How a way leads from point to point.</summary>
[Exposed]
public enum PathKind
{
    Linear = 0,
    Curved = 1,
}

/// <summary>How the speed changes on the way.</summary>
[Exposed]
public enum PathEase
{
    Linear = 0,
    In = 1,
    Out = 2,
    InOut = 3,
}

/// <summary>Whether a way also leads up and down.</summary>
[Exposed]
public enum PathMode
{
    Space = 0,

    /// <summary>Whoever follows it keeps his height.</summary>
    Ground = 1,
}

/// <summary>Where one looks on the way.</summary>
[Exposed]
public enum PathView
{
    /// <summary>As before.</summary>
    Kept = 0,
    Ahead = 1,

    /// <summary>To a place beside the way.</summary>
    Place = 2,
}

/// <summary>Angles that don't change on the way.</summary>
[Exposed]
[Flags]
public enum PathLock
{
    None = 0,
    X = 1,
    Y = 2,
    Z = 4,
}

/// <summary>Leads its object along a way that somebody has drawn, such as a bird over a lake.</summary>
[Exposed]
public sealed class PathAnimation : Behaviour
{
    private readonly Way way = new();
    private Tweener? tweener;

    /// <summary>Tells the scripts whose way it is.</summary>
    [Exposed, Stored] public string id { get; set; } = "";

    // ---- The way ---------------------------------------------------------------------------------------------

    [Exposed, Stored] public Vector3[] wayPoints { get; set; } = [];

    [Exposed, Stored] public PathKind pathType { get; set; } = PathKind.Curved;

    /// <summary>Into how many straight pieces a curve is divided from one point to the next.</summary>
    [Exposed, Stored] public int pathResolution { get; set; } = 10;

    /// <summary>Leads from the last point back to the first.</summary>
    [Exposed, Stored] public bool closePath { get; set; }

    /// <summary>Whether the points are seen from the parent, or places in the world.</summary>
    [Exposed, Stored] public bool localMove { get; set; }

    [Exposed, Stored] public PathMode pathMode { get; set; }

    // ---- The time --------------------------------------------------------------------------------------------

    /// <summary>Sets out as soon as the object is there.</summary>
    [Exposed, Stored] public bool autoPlay { get; set; } = true;

    /// <summary>Goes when the way is over.</summary>
    [Exposed, Stored] public bool autoKill { get; set; }

    /// <summary>Seconds for the whole way, or metres a second.</summary>
    [Exposed, Stored] public float duration { get; set; } = 1;

    /// <summary>Whether <see cref="duration"/> is a speed.</summary>
    [Exposed, Stored] public bool speedBased { get; set; }

    [Exposed, Stored] public float delay { get; set; }

    [Exposed, Stored] public PathEase ease { get; set; }

    /// <summary>How many times it runs; 0 takes what <see cref="loopType"/> says.</summary>
    [Exposed, Stored] public int loops { get; set; }

    [Exposed, Stored] public TweenStyle loopType { get; set; }

    [Exposed, Stored] public TweenClock updateType { get; set; }

    // ---- The view --------------------------------------------------------------------------------------------

    [Exposed, Stored] public PathView orientation { get; set; } = PathView.Ahead;

    /// <summary>How far ahead one looks, as a share of the way.</summary>
    [Exposed, Stored] public float lookAhead { get; set; } = 0.01f;

    [Exposed, Stored] public Vector3 lookAtPos { get; set; }

    [Exposed, Stored] public PathLock lockRotation { get; set; }

    // ----------------------------------------------------------------------------------------------------------

    /// <summary>Sets out from the first point.</summary>
    [Exposed]
    public void Play()
    {
        tweener?.Stop();
        if (wayPoints.Length == 0) return;
        way.Draw(wayPoints, pathType == PathKind.Curved ? Math.Max(1, pathResolution) : 1, closePath);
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

    /// <summary>Waits until the component is enabled again.</summary>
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
