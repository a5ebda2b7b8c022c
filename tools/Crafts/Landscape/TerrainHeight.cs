using Crafts.Shapes;

namespace Crafts.Landscape;

/// <summary>The terrain height at each position, from the plan: first the hills, then cliffs, level areas, the lake, paths and streams.</summary>
public sealed class TerrainHeight
{
    private const float Bank = 2.4f;

    private readonly LandPlan plan;
    private readonly SpotHeights hills;
    private readonly Noise noise;
    private readonly (PlatformPlan Plan, float Height)[] platforms;

    public TerrainHeight(LandPlan plan)
    {
        this.plan = plan;
        hills = new SpotHeights(plan.Heights);
        noise = new Noise(plan.Seed);
        Cliffs = new Course(plan.Cliffs.Foot, isClosed: true);
        Shore = new Course(plan.Lake.Shore, isClosed: true);
        Paths = [.. plan.Paths.Select(static path => new TerrainPath(path))];
        Streams = [.. plan.Streams.Select(static stream => new TerrainPath(stream))];
        platforms = [.. plan.Platforms.Select(platform => (platform, platform.Height ?? HillsAt(platform.At)))];
        foreach (var path in Paths) path.FollowTerrain(LevelledAt, softness: 5);
        foreach (var stream in Streams)
        {
            stream.FollowTerrain(LevelledAt, softness: 2);
            stream.FlowDownwards(below: 0.45f, minHeight: 0);
        }
    }

    /// <summary>The closed line along the foot of the cliffs; empty if the plan has none.</summary>
    public Course Cliffs { get; }

    public Course Shore { get; }

    public TerrainPath[] Paths { get; }

    public TerrainPath[] Streams { get; }

    public float HeightAt(Vector2 place)
    {
        float height = LevelledAt(place);
        foreach (var path in Paths) height = LevelPath(path, place, height);
        foreach (var stream in Streams) height = CutStreamBed(stream, place, height);
        return height;
    }

    public bool IsStream(Vector2 place) =>
        Streams.Any(stream => stream.Course.DistanceToBounds(place) < stream.HalfWidth && stream.Course.Distance(place) < stream.HalfWidth);

    /// <summary>Returns a smooth step: 0 at the first bound, 1 at the second. Either bound may be the greater one.</summary>
    public static float Ease(float from, float to, float value) => Mathx.SmoothStep(Mathx.InverseLerp(from, to, value));

    /// <summary>Returns the distance to the foot of the cliffs, negative in the land that they enclose; float.MinValue without cliffs.</summary>
    public float BeyondCliffs(Vector2 place) => Cliffs.IsEmpty ? float.MinValue : Cliffs.SignedDistance(place);

    private float HillsAt(Vector2 place) => hills.At(place) + (noise.Fractal(new Vector3(place.X, 0, place.Y) / 11, 3) * plan.Roughness * 2);

    /// <summary>Returns the height of the hills with cliffs, level areas and the lake, without paths and streams.</summary>
    private float LevelledAt(Vector2 place)
    {
        float height = HillsAt(place) + RiseOfCliffs(place);
        foreach (var (platform, level) in platforms)
            height = Mathx.Lerp(level, height, Ease(platform.Radius, platform.Radius + 3.5f, Vector2.Distance(place, platform.At)));
        return Shore.DistanceToBounds(place) < 12 ? Flood(place, height) : height;
    }

    /// <summary>Returns the height that the cliffs add: two steps of rock, then a slope. Paths cut a gap into them.</summary>
    private float RiseOfCliffs(Vector2 place)
    {
        float outside = BeyondCliffs(place);
        if (outside < 0) return 0;
        float uneven = 1 + (noise.Fractal(new Vector3(place.X, 40, place.Y) / 34, 3) * 1.5f);
        float rise = plan.Cliffs.Height * uneven * ((0.6f * Ease(0, 2.2f, outside)) + (0.4f * Ease(3.8f, 6.2f, outside)));
        foreach (var path in Paths)
            if (path.Course.DistanceToBounds(place) < 9) rise *= Ease(path.HalfWidth + 0.8f, path.HalfWidth + 5, path.Course.Distance(place));
        return rise + (MathF.Max(0, outside - 6) * 0.3f);
    }

    private float Flood(Vector2 place, float height)
    {
        float outside = Shore.SignedDistance(place);
        if (outside < 0) return -0.08f - (plan.Lake.Depth * (1 - MathF.Exp(outside / 7)));
        float beach = 0.04f + (outside * 0.11f);
        return MathF.Max(beach, Mathx.Lerp(beach, height, Ease(0.5f, 10, outside)));
    }

    /// <summary>Returns the height after levelling the terrain across a path. Heights below 0 stay, such as the bed of the lake.</summary>
    /// <param name="height">The height without the path.</param>
    private static float LevelPath(TerrainPath path, Vector2 place, float height)
    {
        float reach = path.HalfWidth + 3;
        if (height < 0 || path.Course.DistanceToBounds(place) > reach) return height;
        float distance = path.Course.Distance(place, out float along);
        return distance > reach ? height : Mathx.Lerp(path.HeightAt(along) - 0.04f, height, Ease(path.HalfWidth, reach, distance));
    }

    /// <summary>Returns the height after cutting the bed of a stream into the terrain, with banks on both sides.</summary>
    private static float CutStreamBed(TerrainPath stream, Vector2 place, float height)
    {
        float reach = stream.HalfWidth + Bank;
        if (stream.Course.DistanceToBounds(place) > reach) return height;
        float distance = stream.Course.Distance(place, out float along);
        if (distance > reach) return height;
        float level = stream.HeightAt(along);
        float bed = level - (0.5f * (1 - MathF.Pow(MathF.Min(distance / stream.HalfWidth, 1), 2)));
        // Inside the lake a stream has no banks.
        return distance < stream.HalfWidth || height < 0 ? MathF.Min(bed, height) : Mathx.Lerp(level, height, Ease(stream.HalfWidth, reach, distance));
    }
}
