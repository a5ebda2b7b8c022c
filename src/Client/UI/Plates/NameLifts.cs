namespace KX.Manager;

/// <summary>Lifts names that would cover those of whoever is nearer.</summary>
internal sealed class NameLifts
{
    /// <summary>The room of a name with its bar, and how fast it is lifted, in pixels of the interface.</summary>
    private const float Width = 74, Height = 26, Speed = 160;

    private static readonly Comparison<Spot> nearestFirst = static (a, b) => a.Depth.CompareTo(b.Depth);

    private readonly List<Spot> spots = [];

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
        for (int i = 0; i < name; i++)
        {
            // The tiny rest keeps what has just been lifted from being in the way again.
            if (MathF.Abs(spots[i].X - x) >= Width || MathF.Abs(spots[i].Y - y) >= Height - 0.01f) continue;
            // Beside the camera places are so large that this rest is rounded away. There a name must only ever rise, or the search would not end.
            float above = spots[i].Y + Height;
            if (above <= y) continue;
            y = above;
            i = -1;
        }

        return y;
    }

    private readonly record struct Spot(TopLogo Plate, float X, float Y, float Depth);
}
