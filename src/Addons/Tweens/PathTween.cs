namespace Addons.Tweens;

/// <summary>Moves something through points in straight lines and at an even pace, from where it stands. It is made once and started again and again.</summary>
/// <remarks>Whoever holds it advances it in each frame.</remarks>
/// <param name="isLocal">Whether the points are seen from the parent, or places in the world.</param>
public sealed class PathTween(Transform moved, bool isLocal = false)
{
    private readonly Way way = new();
    private float duration;
    private float time;
    private int next;

    /// <summary>Told the number of each point as it is reached.</summary>
    public Action<int>? Reached { get; init; }

    /// <summary>Told at the end of the way.</summary>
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

    /// <summary>Ends it where it is, or at its end, which then counts as reached.</summary>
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
