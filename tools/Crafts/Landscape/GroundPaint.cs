using Crafts.Shapes;

namespace Crafts.Landscape;

/// <summary>The ground type and vertex colour at each position of the terrain.</summary>
public sealed class GroundPaint(LandPlan plan, TerrainHeight relief)
{
    /// <summary>Width of the beach from the shore, in metres.</summary>
    private const float Beach = 1.4f;

    /// <summary>A slope is bare rock if the y component of its normal is below this value.</summary>
    private const float Steep = 0.74f;

    private readonly Noise noise = new(plan.Seed + 1);
    private readonly (AreaPlan Plan, Course Outline)[] areas = [.. plan.Areas.Select(static area => (area, new Course(area.Outline, isClosed: true)))];

    public GroundKind KindAt(Vector3 place, Vector3 normal)
    {
        var at = new Vector2(place.X, place.Z);
        if (DistanceToStream(at) < 0 || relief.Shore.SignedDistance(at) < 0) return GroundKind.Water;
        if (IsRock(normal)) return GroundKind.Rock;
        if (DistanceToPath(at) < 0) return GroundKind.Path;
        return relief.Shore.SignedDistance(at) < Beach ? GroundKind.Sand : GroundKind.Meadow;
    }

    public static bool IsRock(Vector3 normal) => normal.Y < Steep;

    public Color ColorAt(Vector3 place, Vector3 normal) => ColorOf(KindAt(place, normal), place, normal);

    /// <summary>Returns the colour that a ground type has at a position, even where the ground is of another type.</summary>
    public Color ColorOf(GroundKind kind, Vector3 place, Vector3 normal)
    {
        var at = new Vector2(place.X, place.Z);
        var color = kind switch
        {
            GroundKind.Water when relief.Shore.SignedDistance(at) < 0 => Color.Lerp(plan.Colors.Sand, plan.Colors.LakeBed, 0.3f - (place.Y * 0.7f)),
            GroundKind.Water => Color.Lerp(plan.Colors.Sand, plan.Colors.DarkRock, 0.55f + noise.At(place)),
            GroundKind.Rock => Color.Lerp(plan.Colors.Rock, plan.Colors.DarkRock, 0.5f + noise.At(place / 7)),
            GroundKind.Path => Color.Lerp(plan.Colors.Path, MeadowColorAt(place), 0.16f + (noise.At(place / 3) * 0.25f)),
            GroundKind.Sand => plan.Colors.Sand,
            _ => MeadowColorAt(place),
        };

        // Grass thins out on steep slopes.
        return kind != GroundKind.Rock && normal.Y < 0.86f ? Color.Lerp(color, plan.Colors.Rock, MathF.Min((0.86f - normal.Y) * 5, 0.6f)) : color;
    }

    /// <summary>Returns the colour of the nearest bare ground: path, rock, the sand beside water, or the bed below it.</summary>
    /// <param name="distance">The approximate distance to the edge of that ground in metres, negative within it.</param>
    public Color BareGroundColorAt(Vector3 place, Vector3 normal, out float distance)
    {
        var at = new Vector2(place.X, place.Z);
        float path = DistanceToPath(at), stream = DistanceToStream(at), lake = relief.Shore.SignedDistance(at), beach = lake - Beach;
        // Rock has no edge to measure a distance to, so the slope is used instead.
        float rock = (normal.Y - Steep) * 14;
        distance = MathF.Min(MathF.Min(path, rock), MathF.Min(stream, beach));
        var kind = stream < 0 || lake < 0 ? GroundKind.Water : rock <= distance ? GroundKind.Rock : path <= distance ? GroundKind.Path : GroundKind.Sand;
        return ColorOf(kind, place, normal);
    }

    /// <summary>Returns the distance to the edge of the nearest path, negative on the path. It may be float.MaxValue beyond 12 metres.</summary>
    public float DistanceToPath(Vector2 place) => DistanceTo(relief.Paths, place);

    public float DistanceToStream(Vector2 place) => DistanceTo(relief.Streams, place);

    public Course? FindArea(string name) => areas.FirstOrDefault(area => area.Plan.Name == name).Outline;

    private static float DistanceTo(TerrainPath[] ways, Vector2 place)
    {
        float nearest = float.MaxValue;
        foreach (var way in ways)
            if (way.Course.DistanceToBounds(place) - way.HalfWidth < Math.Min(nearest, 12)) nearest = MathF.Min(nearest, way.Course.Distance(place) - way.HalfWidth);
        return nearest;
    }

    /// <summary>Returns the colour of the meadow: patches of dry and lush grass, lush near water, and the colours of the plan's areas.</summary>
    private Color MeadowColorAt(Vector3 place)
    {
        var at = new Vector2(place.X, place.Z);
        float wet = TerrainHeight.Ease(14, 2, MathF.Min(relief.Shore.SignedDistance(at), DistanceToStream(at) * 2));
        float dry = (noise.Fractal(place with { Y = 0 } / 38, 3) * 1.5f) + 0.35f;
        var color = dry < 0.35f ? Color.Lerp(plan.Colors.LushMeadow, plan.Colors.Meadow, dry / 0.35f) : Color.Lerp(plan.Colors.Meadow, plan.Colors.DryMeadow, (dry - 0.35f) / 0.5f);
        color = Color.Lerp(color, plan.Colors.LushMeadow, wet * 0.6f);
        foreach (var (area, outline) in areas)
        {
            if (outline.DistanceToBounds(at) > area.Fade) continue;
            float outside = outline.SignedDistance(at) + (noise.At(place / 5) * area.Fade * 0.6f);
            color = Color.Lerp(color, area.Color, area.Fade > 0 ? TerrainHeight.Ease(area.Fade, -area.Fade, outside) : outside < 0 ? 1 : 0);
        }

        return color;
    }
}
