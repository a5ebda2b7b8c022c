using System.Runtime.InteropServices;

namespace Addons.Tweens;

/// <summary>Moves something through points in straight lines and at an even pace, from where it stands. It is made once and started again and again.</summary>
/// <remarks>Whoever holds it advances it in each frame.</remarks>
/// <param name="isLocal">Whether the points are seen from the parent, or places in the world.</param>
public sealed class PathTween(Transform moved, bool isLocal = false)
{
    private readonly List<Vector3> places = [];

    /// <summary>The share of the whole way at which each place lies.</summary>
    private readonly List<float> shares = [];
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
        places.Clear();
        places.Add(isLocal ? moved.LocalPosition : moved.Position);
        places.AddRange(points);
        Measure();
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

    private void Measure()
    {
        shares.Clear();
        float length = 0;
        for (int i = 0; i < places.Count; i++) shares.Add(length += i > 0 ? Vector3.Distance(places[i - 1], places[i]) : 0);
        foreach (ref float share in CollectionsMarshal.AsSpan(shares)) share = length > 0 ? share / length : 1;
    }

    private void Show(float share)
    {
        while (next < places.Count && (share >= shares[next] || share >= 1))
        {
            int place = next++;
            Place(places[place]);
            Reached?.Invoke(place - 1);
        }

        if (next < places.Count) Place(Vector3.Lerp(places[next - 1], places[next], (share - shares[next - 1]) / (shares[next] - shares[next - 1])));
    }

    private void Place(Vector3 place)
    {
        if (isLocal) moved.LocalPosition = place;
        else moved.Position = place;
    }
}
