using System.Numerics;
using System.Runtime.Intrinsics;

namespace KX.Manager;

/// <summary>Lifts names that would cover those of whoever is nearer.</summary>
internal sealed class PlateOverlapSolver
{
    /// <summary>How high a name with its bar is, and how fast it is lifted, in pixels of the interface.</summary>
    private const float Height = 26, Speed = 160;

    /// <summary>Seconds between two looks for room: what moves side by side goes on leaving it.</summary>
    private const float Interval = 0.06f;

    private static readonly Comparison<Spot> nearestFirst = static (a, b) => a.Depth.CompareTo(b.Depth);

    /// <summary>So little of an overlap is none, or what has just been lifted would be in the way again.</summary>
    private const float Touch = 0.01f;

    private readonly List<Spot> spots = [];

    /// <summary>Where the names stand that have found their room; further ones are out of the way. Many are looked at at once.</summary>
    private float[] across = [], tops = [], widths = [];

    /// <summary>The names that could be in the way of one: how high they stand, and how high what stands on them.</summary>
    private readonly List<(float Y, float Top)> column = [];

    private float wait;

    /// <summary>Says how much each plate is to be lifted in the next picture.</summary>
    public void Spread(List<TopLogo> plates, Transform eye, float seconds)
    {
        wait -= seconds;
        if (wait <= 0)
        {
            wait = Interval;
            FindRooms(plates, eye);
        }

        foreach (var plate in plates)
            if (plate.Lift != plate.Room) plate.Lift = Mathx.MoveTowards(plate.Lift, plate.Room, Speed * seconds);
    }

    private void FindRooms(List<TopLogo> plates, Transform eye)
    {
        spots.Clear();
        var (place, right, up, ahead) = (eye.Position, eye.Right, eye.Up, eye.Forward);
        foreach (var plate in plates)
        {
            if (!plate || !plate.GameObject.ActiveInHierarchy || plate.Transform.WorldScale.X is not (> 0 and var pixel)) continue;
            var way = plate.topLogoPosition - place;
            if (Vector3.Dot(way, ahead) is > 0 and var depth) spots.Add(new Spot(plate, Vector3.Dot(way, right) / pixel, Vector3.Dot(way, up) / pixel, depth));
        }

        spots.Sort(nearestFirst);
        int room = spots.Count + Vector256<float>.Count;
        if (across.Length < room) (across, tops, widths) = (new float[room * 2], new float[room * 2], new float[room * 2]);
        Array.Fill(across, float.PositiveInfinity);
        for (int i = 0; i < spots.Count; i++)
        {
            var spot = spots[i];
            float height = FindRoom(spot, i);
            spot.Plate.Room = height - spot.Y;
            (across[i], tops[i], widths[i]) = (spot.X, height + spot.Plate.Sign, spot.Plate.Width);
        }
    }

    /// <summary>The lowest free place above where a name belongs, among so many that have theirs.</summary>
    private float FindRoom(in Spot name, int others)
    {
        column.Clear();
        var (x, width, floor) = (Vector256.Create(name.X), Vector256.Create(name.Plate.Width), Vector256.Create(name.Y - Height + Touch));
        for (int start = 0; start < others; start += Vector256<float>.Count)
        {
            var isNear = Vector256.LessThan(Vector256.Abs(Vector256.Create(across, start) - x), (Vector256.Create(widths, start) + width) / 2);
            uint near = (isNear & Vector256.GreaterThan(Vector256.Create(tops, start), floor)).ExtractMostSignificantBits();
            for (; near != 0; near &= near - 1)
            {
                int other = start + BitOperations.TrailingZeroCount(near);
                column.Add((tops[other] - spots[other].Plate.Sign, tops[other]));
            }
        }

        column.Sort();
        float y = name.Y;
        foreach (var (taken, top) in column)
        {
            if (taken - y >= Height + name.Plate.Sign - Touch) break;
            y = MathF.Max(y, top + Height);
        }

        return y;
    }

    private readonly record struct Spot(TopLogo Plate, float X, float Y, float Depth);
}
