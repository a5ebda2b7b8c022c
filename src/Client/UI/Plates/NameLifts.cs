namespace KX.Manager;

/// <summary>Lifts names that would cover those of whoever is nearer.</summary>
internal sealed class NameLifts
{
    /// <summary>The room of a name with its bar, and how fast it is lifted, in pixels of the interface.</summary>
    private const float Width = 74, Height = 26, Speed = 160;

    private static readonly Comparison<Spot> nearestFirst = static (a, b) => a.Depth.CompareTo(b.Depth);

    /// <summary>So little of an overlap is none, or what has just been lifted would be in the way again.</summary>
    private const float Touch = 0.01f;

    private readonly List<Spot> spots = [];

    /// <summary>How high the names stand that could be in the way of one.</summary>
    private readonly List<float> column = [];

    /// <summary>Says how much each plate is to be lifted in the next picture.</summary>
    public void Spread(List<TopLogo> plates, Transform eye, float seconds)
    {
        spots.Clear();
        foreach (var plate in plates)
        {
            if (!plate || !plate.GameObject.ActiveInHierarchy || plate.Transform.WorldScale.X is not (> 0 and var pixel)) continue;
            var way = plate.topLogoPosition - eye.Position;
            if (Vector3.Dot(way, eye.Forward) is > 0 and var depth) spots.Add(new Spot(plate, Vector3.Dot(way, eye.Right) / pixel, Vector3.Dot(way, eye.Up) / pixel, depth));
        }

        spots.Sort(nearestFirst);
        for (int i = 0; i < spots.Count; i++)
        {
            var spot = spots[i];
            float height = FindRoom(i);
            spot.Plate.Lift = Mathx.MoveTowards(spot.Plate.Lift, height - spot.Y, Speed * seconds);
            spots[i] = spot with { Y = height };
        }
    }

    /// <summary>The lowest free place above where a name belongs.</summary>
    private float FindRoom(int name)
    {
        var (x, y) = (spots[name].X, spots[name].Y);
        column.Clear();
        for (int i = 0; i < name; i++)
            if (MathF.Abs(spots[i].X - x) < Width && spots[i].Y > y - Height + Touch) column.Add(spots[i].Y);
        column.Sort();
        foreach (float taken in column)
        {
            if (taken - y >= Height - Touch) break;
            y = MathF.Max(y, taken + Height);
        }

        return y;
    }

    private readonly record struct Spot(TopLogo Plate, float X, float Y, float Depth);
}
