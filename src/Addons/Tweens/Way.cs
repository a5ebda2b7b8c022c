using System.Runtime.InteropServices;

namespace Addons.Tweens;

/// <summary>A path through a list of points, with the fraction of the path's length at each point.</summary>
public sealed class Way
{
    private readonly List<Vector3> places = [];
    private readonly List<float> shares = [];

    public IReadOnlyList<Vector3> Places => places;

    public IReadOnlyList<float> Shares => shares;

    public float Length { get; private set; }

    /// <summary>Sets the points of a path with straight segments.</summary>
    public void Set(Vector3 first, ReadOnlySpan<Vector3> others)
    {
        places.Clear();
        places.Add(first);
        places.AddRange(others);
        Measure();
    }

    /// <summary>Replaces the path by a smooth curve through the given waypoints.</summary>
    /// <param name="steps">Number of straight segments between two waypoints.</param>
    /// <param name="isClosed">Whether the path returns to its first waypoint.</param>
    public void SetWaypoints(IReadOnlyList<Vector3> points, int steps, bool isClosed)
    {
        places.Clear();
        if (points.Count > 0) places.Add(points[0]);
        int pieces = isClosed ? points.Count : points.Count - 1;
        for (int i = 0; i < pieces; i++)
            for (int step = 1; step <= steps; step++) places.Add(Mathx.Spline(At(i - 1), At(i), At(i + 1), At(i + 2), (float)step / steps));
        Measure();

        Vector3 At(int i) => points[isClosed ? (i + points.Count) % points.Count : Math.Clamp(i, 0, points.Count - 1)];
    }

    /// <summary>Returns the position at a fraction of the path's length. Beyond its ends, that is the nearest end.</summary>
    public Vector3 GetPlace(float share)
    {
        int next = shares.BinarySearch(share);
        if (next >= 0) return places[next];
        next = ~next;
        if (next == 0) return places[0];
        if (next == places.Count) return places[^1];
        return Vector3.Lerp(places[next - 1], places[next], (share - shares[next - 1]) / (shares[next] - shares[next - 1]));
    }

    private void Measure()
    {
        shares.Clear();
        Length = 0;
        for (int i = 0; i < places.Count; i++) shares.Add(Length += i > 0 ? Vector3.Distance(places[i - 1], places[i]) : 0);
        foreach (ref float share in CollectionsMarshal.AsSpan(shares)) share = Length > 0 ? share / Length : 1;
    }
}
