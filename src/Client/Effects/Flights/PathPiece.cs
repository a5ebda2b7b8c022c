using Addons.Tweens;

namespace KX.Game;

/// <summary>A part of an effect that moves from its current position along a path, facing forward, each time it is enabled.</summary>
/// <remarks>The waypoints are in the space of its parent, whose world rotation is reset first.</remarks>
public abstract class PathPiece : Behaviour
{
    [Runtime] public HeiLongBoPathData? curData;
    [Runtime] public PathTween? tween;
    [Runtime] public int curPathIndex;

    protected abstract HeiLongBoPathData? Choose();

    protected abstract float Seconds { get; }

    protected override void OnEnable()
    {
        curData = Choose();
        if (curData is not { paths.Length: > 0 }) return;
        if (Transform.Parent is { } parent) parent.Rotation = Quaternion.Identity;
        tween ??= new PathTween(Transform, isLocal: true) { Reached = _ => OnReached() };
        tween.Stop(complete: true);
        curPathIndex = 0;
        tween.Start(curData.paths, Seconds);
    }

    protected override void OnFrame() => tween?.Advance(Time.DeltaTime);

    protected override void OnDisable()
    {
        tween?.Stop(complete: true);
        (Transform.LocalPosition, Transform.LocalRotation) = (default, Quaternion.Identity);
    }

    /// <summary>Called at each waypoint. Turns the part towards the next waypoint.</summary>
    protected virtual void OnReached()
    {
        curPathIndex++;
        if (Transform.Parent is { } parent && curData is not null && curPathIndex < curData.paths.Length) Transform.LookAt(parent.Position + curData.paths[curPathIndex]);
    }
}
