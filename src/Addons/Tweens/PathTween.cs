namespace Addons.Tweens;

/// <summary>Moves a transform from its current position along straight lines through points, at a constant speed. Can be started repeatedly.</summary>
/// <remarks>The owner calls <see cref="Advance"/> in each frame.</remarks>
/// <param name="isLocal">Whether the points are in the space of the parent instead of the world.</param>
public sealed class PathTween(Transform moved, bool isLocal = false)
{
    private readonly Way way = new();
    private float duration;
    private float time;
    private int next;

    /// <summary>Called with the index of each point when it is reached.</summary>
    public Action<int>? Reached { get; init; }

    /// <summary>Called at the end of the path.</summary>
    public Action? Completed { get; init; }

    public bool IsRunning { get; private set; }

    public void Start(ReadOnlySpan<Vector3> points, float seconds)
    {
        way.Set(isLocal ? moved.LocalPosition : moved.Position, points);
        (duration, time, next, IsRunning) = (seconds, 0, 1, true);
        Show(0);
    }

    public void Advance(float seconds)
    {
        if (!IsRunning) return;
        time += seconds;
        if (time < duration) Show(time / duration);
        else Stop(complete: true);
    }

    /// <summary>
    /// Stops at the current position. If <paramref name="complete"/>, moves to the end instead, and calls <see cref="Reached"/> for each
    /// remaining point, then <see cref="Completed"/>.
    /// </summary>
    public void Stop(bool complete = false)
    {
        if (!IsRunning) return;
        IsRunning = false;
        if (!complete) return;
        Show(1);
        Completed?.Invoke();
    }

    private void Show(float share)
    {
        while (next < way.Places.Count && (share >= way.Shares[next] || share >= 1))
        {
            int place = next++;
            Place(way.Places[place]);
            Reached?.Invoke(place - 1);
        }

        if (next < way.Places.Count) Place(way.GetPlace(share));
    }

    private void Place(Vector3 place)
    {
        if (isLocal) moved.LocalPosition = place;
        else moved.Position = place;
    }
}
