namespace Crafts.Landscape;

/// <summary>
/// Interpolates heights between given points with a thin plate spline, the smoothest surface
/// through all of them. With fewer than three points, all heights are 0.
/// </summary>
public sealed class SpotHeights
{
    /// <summary>Below this distance in metres, two points count as equal, and a point counts as lying on a line.</summary>
    private const float MinDistance = 0.01f;

    private readonly Vector3[] spots;

    /// <summary>The weight of each point, then the height of the base plane at the origin and its slopes along x and z.</summary>
    private readonly double[] weights;

    public SpotHeights(Vector3[] spots)
    {
        this.spots = spots;
        weights = spots.Length < 3 ? new double[spots.Length + 3] : Solve(BuildEquations());
    }

    /// <summary>Returns the reason why no surface can be interpolated between the given points, or null if one can.</summary>
    public static string? FindError(Vector3[] spots)
    {
        if (spots.Length < 3) return null;
        Vector2[] places = [.. spots.Select(static spot => new Vector2(spot.X, spot.Z))];
        for (int i = 0; i < places.Length; i++)
        {
            for (int other = 0; other < i; other++)
                if (Vector2.Distance(places[i], places[other]) < MinDistance) return $"[{i}] has the same position as [{other}].";
        }

        var first = places[0];
        var line = Vector2.Normalize(places.MaxBy(place => Vector2.Distance(place, first)) - first);
        return places.All(place => MathF.Abs(Vector2.Cross(line, place - first)) < MinDistance) ? "all points are on one line." : null;
    }

    public float At(Vector2 place)
    {
        int count = spots.Length;
        double height = weights[count] + (weights[count + 1] * place.X) + (weights[count + 2] * place.Y);
        for (int i = 0; i < count; i++) height += weights[i] * Pull(place, spots[i]);
        return (float)height;
    }

    private static double Pull(Vector2 place, Vector3 spot)
    {
        double x = place.X - spot.X, z = place.Y - spot.Z, square = (x * x) + (z * z);
        return square < 1e-6 ? 0 : square * Math.Log(square);
    }

    private double[,] BuildEquations()
    {
        int count = spots.Length;
        var rows = new double[count + 3, count + 4];
        for (int row = 0; row < count; row++)
        {
            var place = new Vector2(spots[row].X, spots[row].Z);
            for (int i = 0; i < count; i++) rows[row, i] = Pull(place, spots[i]);
            rows[row, count] = rows[count, row] = 1;
            rows[row, count + 1] = rows[count + 1, row] = place.X;
            rows[row, count + 2] = rows[count + 2, row] = place.Y;
            rows[row, count + 3] = spots[row].Y;
        }

        return rows;
    }

    /// <summary>Solves a system of linear equations by Gaussian elimination. The last column holds the right sides.</summary>
    private static double[] Solve(double[,] rows)
    {
        int count = rows.GetLength(0);
        for (int step = 0; step < count; step++)
        {
            int largest = step;
            for (int row = step + 1; row < count; row++)
                if (Math.Abs(rows[row, step]) > Math.Abs(rows[largest, step])) largest = row;
            for (int i = step; i <= count; i++) (rows[step, i], rows[largest, i]) = (rows[largest, i], rows[step, i]);
            for (int row = step + 1; row < count; row++)
            {
                double factor = rows[row, step] / rows[step, step];
                for (int i = step; i <= count; i++) rows[row, i] -= factor * rows[step, i];
            }
        }

        var found = new double[count];
        for (int row = count - 1; row >= 0; row--)
        {
            double sum = rows[row, count];
            for (int i = row + 1; i < count; i++) sum -= rows[row, i] * found[i];
            found[row] = sum / rows[row, row];
        }

        return found;
    }
}
