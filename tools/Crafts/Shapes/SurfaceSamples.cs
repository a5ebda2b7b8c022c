namespace Crafts.Shapes;

/// <summary>
/// Samples of a mesh's original surface, each with the triangle of the simplified mesh that covers it now. They measure how much a
/// simplification changes shape and colours, also where a triangle has grown over others.
/// </summary>
internal sealed class SurfaceSamples
{
    /// <summary>The largest triangles have the square of this number of samples, so that all samples stand for similar areas.</summary>
    private const int MaxRows = 5;

    private readonly List<Sample> samples = [];
    private readonly List<int> moved = [];
    private readonly int[] first;
    private readonly float[] weights;
    private readonly float meanArea, colorWeight;

    /// <param name="triangles">The original triangles, in the order of their numbers.</param>
    /// <param name="weights">The weight of each triangle, such as its visibility.</param>
    /// <param name="colorDistance">A complete change of colour counts as much as moving the surface by this distance, in metres.</param>
    public SurfaceSamples(Triangle[] triangles, float[] weights, float colorDistance)
    {
        colorWeight = colorDistance * colorDistance;
        (first, this.weights) = (new int[triangles.Length], weights);
        meanArea = triangles.Sum(static triangle => triangle.Area) / Math.Max(1, triangles.Length);
        foreach (var triangle in triangles) Add(triangle);
    }

    /// <summary>A triangle with the colours of its corners.</summary>
    public readonly struct Triangle(int number, Vector3 a, Vector3 b, Vector3 c, Vector4 colorA, Vector4 colorB, Vector4 colorC)
    {
        private readonly Vector3 cross = Vector3.Cross(b - a, c - a);

        public int Number => number;

        public float Area => cross.Length() / 2;

        public Vector3 Normal => Mathx.NormalizeOrZero(cross);

        public Vector3 PositionAt(Vector3 barycentric) => (a * barycentric.X) + (b * barycentric.Y) + (c * barycentric.Z);

        public Vector4 ColorAt(Vector3 barycentric) => (colorA * barycentric.X) + (colorB * barycentric.Y) + (colorC * barycentric.Z);

        /// <summary>Returns the barycentric coordinates of a position, limited to the triangle.</summary>
        public Vector3 Locate(Vector3 position)
        {
            float size = cross.LengthSquared();
            if (size < 1e-20f) return new Vector3(1 / 3f);
            float y = Vector3.Dot(Vector3.Cross(position - a, c - a), cross) / size, z = Vector3.Dot(Vector3.Cross(b - a, position - a), cross) / size;
            var inside = Vector3.Max(new Vector3(1 - y - z, y, z), Vector3.Zero);
            return inside / (inside.X + inside.Y + inside.Z);
        }
    }

    private struct Sample
    {
        public Vector3 Position, Normal;
        public Vector4 Color;

        /// <summary>The area that it stands for, multiplied by the weight of its triangle.</summary>
        public float Weight;

        /// <summary>The error of the triangle that covers it now.</summary>
        public float Error;

        /// <summary>The next sample that the same triangle covers; -1 for none.</summary>
        public int Next;
    }

    /// <summary>Returns by how much the total error grows if triangles are replaced by others, which have the numbers of replaced ones.</summary>
    public float GrowthOf(List<Triangle> replaced, List<Triangle> by)
    {
        float growth = 0;
        // The error of the new triangles themselves: one that closes a hole in the original surface covers no samples.
        foreach (var triangle in by) growth += triangle.Area * weights[triangle.Number] * FindDistance(triangle.PositionAt(new Vector3(1 / 3f)), replaced);
        foreach (var triangle in replaced)
        {
            for (int i = first[triangle.Number]; i >= 0; i = samples[i].Next)
            {
                var sample = samples[i];
                growth += sample.Weight * (FindCover(sample, by).Error - sample.Error);
            }
        }

        return growth;
    }

    /// <summary>Assigns the samples of triangles to those that replace them. Without any, the samples are dropped.</summary>
    public void Replace(List<Triangle> replaced, List<Triangle> by)
    {
        moved.Clear();
        foreach (var triangle in replaced)
        {
            for (int i = first[triangle.Number]; i >= 0; i = samples[i].Next) moved.Add(i);
            first[triangle.Number] = -1;
        }

        if (by.Count == 0) return;
        foreach (int i in moved)
        {
            var sample = samples[i];
            (int cover, sample.Error) = FindCover(sample, by);
            (sample.Next, first[cover]) = (first[cover], i);
            samples[i] = sample;
        }
    }

    private void Add(in Triangle triangle)
    {
        int next = -1, rows = Math.Clamp((int)MathF.Ceiling(MathF.Sqrt(triangle.Area / meanArea * 2)), 1, MaxRows);
        for (int i = 0; i < rows * rows; i++)
        {
            // The centres of equal triangles in rows, of which every second one is upside down.
            int row = (int)MathF.Sqrt(i), column = i - (row * row);
            float inner = column % 2 == 0 ? 1 / 3f : 2 / 3f, x = 1 - ((row + 1 - inner) / rows), y = ((column / 2) + inner) / rows;
            var place = new Vector3(x, y, 1 - x - y);
            samples.Add(new Sample { Position = triangle.PositionAt(place), Normal = triangle.Normal, Color = triangle.ColorAt(place), Weight = triangle.Area * weights[triangle.Number] / (rows * rows), Next = next });
            next = samples.Count - 1;
        }

        first[triangle.Number] = next;
    }

    /// <summary>Returns the squared distance from a position to the nearest triangle.</summary>
    private static float FindDistance(Vector3 position, List<Triangle> triangles)
    {
        float least = float.MaxValue;
        foreach (var triangle in triangles) least = MathF.Min(least, Vector3.DistanceSquared(triangle.PositionAt(triangle.Locate(position)), position));
        return least;
    }

    /// <summary>
    /// Returns the nearest triangle that faces the same way, and its error: the squared distance from the sample and the change of colour.
    /// Without any triangle, the error is that of a complete change of colour.
    /// </summary>
    private (int Triangle, float Error) FindCover(in Sample sample, List<Triangle> triangles)
    {
        const float OtherSide = 1;
        var (best, least, error) = (-1, float.MaxValue, colorWeight);
        foreach (var triangle in triangles)
        {
            var place = triangle.Locate(sample.Position);
            float distance = Vector3.DistanceSquared(triangle.PositionAt(place), sample.Position);
            float rank = distance + (Vector3.Dot(triangle.Normal, sample.Normal) < 0 ? OtherSide : 0);
            if (rank >= least) continue;
            (best, least, error) = (triangle.Number, rank, distance + (colorWeight * Vector4.DistanceSquared(triangle.ColorAt(place), sample.Color)));
        }

        return (best, error);
    }
}
