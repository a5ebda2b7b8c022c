namespace Crafts.Landscape;

/// <summary>A path or stream on the terrain, with its height at each point.</summary>
public sealed class TerrainPath(WayPlan plan)
{
    private float[] heights = [];

    public string Name => plan.Name;

    public Course Course { get; } = new(plan.Course);

    public float HalfWidth => plan.Width / 2;

    public ReadOnlySpan<float> Heights => heights;

    /// <summary>Sets the heights to those of the terrain, smoothed by a moving average.</summary>
    /// <param name="softness">The number of points on each side that the average includes.</param>
    public void FollowTerrain(Func<Vector2, float> land, int softness)
    {
        float[] raw = [.. Course.Points.ToArray().Select(land)];
        heights = new float[raw.Length];
        for (int i = 0; i < raw.Length; i++)
        {
            int from = Math.Max(i - softness, 0), to = Math.Min(i + softness, raw.Length - 1);
            heights[i] = raw[from..(to + 1)].Average();
        }
    }

    /// <summary>Lowers a stream below the terrain, and further wherever it would flow upwards.</summary>
    /// <param name="below">The depth below the terrain, in metres.</param>
    /// <param name="minHeight">The minimum height.</param>
    public void FlowDownwards(float below, float minHeight)
    {
        float last = float.MaxValue;
        for (int i = 0; i < heights.Length; i++) heights[i] = last = Math.Clamp(heights[i] - below, minHeight, last);
    }

    public float HeightAt(float along)
    {
        int point = Math.Min((int)along, heights.Length - 2);
        return Mathx.Lerp(heights[point], heights[point + 1], along - point);
    }
}
