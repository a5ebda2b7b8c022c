using System.Numerics;
using System.Runtime.Intrinsics;

namespace KX.Manager;

/// <summary>Raises name plates that would cover those of nearer entities.</summary>
internal sealed class PlateOverlapSolver
{
    /// <summary>
    /// The height of a name with its health bar, in pixels of the interface, and the speed at which plates move up and down, in pixels per
    /// second.
    /// </summary>
    private const float Height = 26, Speed = 160;

    /// <summary>Seconds between two calculations of <see cref="TopLogo.TargetLift"/>.</summary>
    private const float Interval = 0.06f;

    private static readonly Comparison<Spot> nearestFirst = static (a, b) => a.Depth.CompareTo(b.Depth);

    /// <summary>The overlap that is ignored. Otherwise a plate that has just been raised would count as covering again.</summary>
    private const float Tolerance = 0.01f;

    private readonly List<Spot> spots = [];

    /// <summary>
    /// Horizontal centres, upper edges and widths of the plates that are already placed; unused elements are infinitely far away. Separate
    /// arrays, for SIMD.
    /// </summary>
    private float[] centres = [], tops = [], widths = [];

    /// <summary>
    /// The placed plates that could overlap the current one: the height of the name (Y), and that of its marker's upper edge (Top).
    /// </summary>
    private readonly List<(float Y, float Top)> candidates = [];

    private float timeToUpdate;

    /// <summary>Updates how far each plate is raised, which takes effect in the next frame.</summary>
    /// <param name="eye">The camera.</param>
    /// <param name="seconds">The time since the last call.</param>
    public void Resolve(List<TopLogo> plates, Transform eye, float seconds)
    {
        timeToUpdate -= seconds;
        if (timeToUpdate <= 0)
        {
            timeToUpdate = Interval;
            PlacePlates(plates, eye);
        }

        foreach (var plate in plates)
            if (plate.Lift != plate.TargetLift) plate.Lift = Mathx.MoveTowards(plate.Lift, plate.TargetLift, Speed * seconds);
    }

    private void PlacePlates(List<TopLogo> plates, Transform eye)
    {
        spots.Clear();
        var (position, right, up, ahead) = (eye.Position, eye.Right, eye.Up, eye.Forward);
        foreach (var plate in plates)
        {
            if (!plate || !plate.GameObject.ActiveInHierarchy || plate.Transform.WorldScale.X is not (> 0 and var pixel)) continue;
            var offset = plate.topLogoPosition - position;
            if (Vector3.Dot(offset, ahead) is > 0 and var depth) spots.Add(new Spot(plate, Vector3.Dot(offset, right) / pixel, Vector3.Dot(offset, up) / pixel, depth));
        }

        spots.Sort(nearestFirst);
        int room = spots.Count + Vector256<float>.Count;
        if (centres.Length < room) (centres, tops, widths) = (new float[room * 2], new float[room * 2], new float[room * 2]);
        Array.Fill(centres, float.PositiveInfinity);
        for (int i = 0; i < spots.Count; i++)
        {
            var spot = spots[i];
            float height = FindFreeHeight(spot, i);
            spot.Plate.TargetLift = height - spot.Y;
            (centres[i], tops[i], widths[i]) = (spot.X, height + spot.Plate.MarkerHeight, spot.Plate.Width);
        }
    }

    /// <summary>Returns the height to which a plate is raised, if necessary, so that it covers none of those already placed.</summary>
    /// <param name="others">The number of plates that are already placed.</param>
    private float FindFreeHeight(in Spot name, int others)
    {
        candidates.Clear();
        var (x, width, floor) = (Vector256.Create(name.X), Vector256.Create(name.Plate.Width), Vector256.Create(name.Y - Height + Tolerance));
        for (int start = 0; start < others; start += Vector256<float>.Count)
        {
            var isNear = Vector256.LessThan(Vector256.Abs(Vector256.Create(centres, start) - x), (Vector256.Create(widths, start) + width) / 2);
            uint near = (isNear & Vector256.GreaterThan(Vector256.Create(tops, start), floor)).ExtractMostSignificantBits();
            for (; near != 0; near &= near - 1)
            {
                int other = start + BitOperations.TrailingZeroCount(near);
                candidates.Add((tops[other] - spots[other].Plate.MarkerHeight, tops[other]));
            }
        }

        candidates.Sort();
        float y = name.Y;
        foreach (var (taken, top) in candidates)
        {
            if (taken - y >= Height + name.Plate.MarkerHeight - Tolerance) break;
            y = MathF.Max(y, top + Height);
        }

        return y;
    }

    private readonly record struct Spot(TopLogo Plate, float X, float Y, float Depth);
}
