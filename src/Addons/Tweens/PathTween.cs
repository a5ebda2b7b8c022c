using Engine.UI.Tweens;

namespace Addons.Tweens;

/// <summary>Moves something through points in straight lines and at an even pace, from where it stands.</summary>
public sealed class PathTween : IWait
{
    private readonly Transform moved;
    private readonly bool isLocal;
    private readonly Action<int>? reached;
    private readonly Vector3[] places;

    /// <summary>The share of the whole way at which each place lies.</summary>
    private readonly float[] shares;
    private readonly Tweener tweener;
    private int next = 1;

    private PathTween(Transform moved, ReadOnlySpan<Vector3> points, float seconds, bool isLocal, Action<int>? reached, Action? completed)
    {
        this.moved = moved;
        this.isLocal = isLocal;
        this.reached = reached;
        places = [isLocal ? moved.LocalPosition : moved.Position, .. points];
        shares = new float[places.Length];
        for (int i = 1; i < places.Length; i++) shares[i] = shares[i - 1] + Vector3.Distance(places[i - 1], places[i]);
        float length = shares[^1];
        for (int i = 1; i < places.Length; i++) shares[i] = length > 0 ? shares[i] / length : 1;
        tweener = Tweener.Start(moved, seconds, Show, Ease.Linear, clock: TweenClock.GameTime);
        tweener.Completed = completed;
    }

    public bool IsRunning => tweener.IsRunning;

    bool IWait.KeepWaiting => IsRunning;

    /// <param name="isLocal">Whether the points are seen from the parent, or places in the world.</param>
    /// <param name="reached">Told the number of each point as it is reached.</param>
    public static PathTween Start(Transform moved, ReadOnlySpan<Vector3> points, float seconds, bool isLocal = false, Action<int>? reached = null, Action? completed = null) =>
        new(moved, points, seconds, isLocal, reached, completed);

    /// <summary>Ends it where it is, or at its end, which then counts as reached.</summary>
    public void Stop(bool complete = false) => tweener.Stop(complete);

    private void Show(float share)
    {
        while (next < places.Length && share >= shares[next])
        {
            int place = next++;
            Place(places[place]);
            reached?.Invoke(place - 1);
        }

        if (next < places.Length) Place(Vector3.Lerp(places[next - 1], places[next], (share - shares[next - 1]) / (shares[next] - shares[next - 1])));
    }

    private void Place(Vector3 place)
    {
        if (isLocal) moved.LocalPosition = place;
        else moved.Position = place;
    }
}
