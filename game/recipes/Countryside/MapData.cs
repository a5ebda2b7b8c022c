using System.Runtime.InteropServices;
using Engine.Graphics;

namespace Recipes.Countryside;

/// <summary>A way that leads over the ground or the water: a bridge, a jetty.</summary>
/// <param name="Above">How high a level way lies over its beginning; 0 for one that leads from ground to ground.</param>
/// <param name="Rise">How much higher its middle is than its ends.</param>
public sealed record Span(Vector2 From, Vector2 To, float Width, float Above = 0, float Rise = 0);

/// <summary>What a map knows of its ground: the height of every metre, for those who walk there and for what shaders put on it.</summary>
public sealed class MapData : Recipe<DataAsset>
{
    /// <summary>Points along each side, a metre apart from the origin on.</summary>
    private const int Points = 257;

    /// <summary>The file that says how the land lies.</summary>
    public string Plan = "";

    /// <summary>Whoever swims hangs so deep in the lake.</summary>
    private const float SwimmingDepth = 0.4f;

    /// <summary>Heights are blended between whole metres, so those beside a span count for it, too.</summary>
    private const float Edge = 0.8f;

    /// <summary>What one walks on above the ground.</summary>
    public Span[] Spans = [];

    /// <summary>What the ground around the camera is drawn with.</summary>
    public Material[] Materials = [];

    protected override DataAsset Build(RecipeContext context)
    {
        var ground = Ground.Of(context, Plan);
        var places = Enumerable.Range(0, Points * Points).Select(static i => new Vector2(i % Points, i / Points));
        var spots = places.AsParallel().AsOrdered().Select(place => (Height: ground.HeightAt(place), Kind: KindAt(ground, place), Floor: FloorAt(ground, place))).ToArray();
        var (lowest, highest) = (spots.Min(static spot => spot.Height), spots.Max(static spot => spot.Height));
        return context.Create<DataAsset>("MapCfgData",
            ("terrainHeight", Array.ConvertAll(spots, static spot => new Dictionary<string, object?> { ["type"] = (int)spot.Kind, ["height"] = spot.Floor })),
            ("materials", new List<Material?>(Materials)),
            ("heightMap", Draw(Array.ConvertAll(spots, spot => ((spot.Height - lowest) / (highest - lowest), spot.Kind)))),
            ("heightParams", new Vector4(lowest, highest, 0, 0)));
    }

    /// <summary>The height on which one stands or swims.</summary>
    private float FloorAt(Ground ground, Vector2 place)
    {
        float height = ground.HeightAt(place);
        if (ground.Relief.Shore.Outside(place) < 0) height = MathF.Max(height, -SwimmingDepth);
        foreach (var span in Spans)
        {
            var way = span.To - span.From;
            float share = Vector2.Dot(place - span.From, way) / way.LengthSquared();
            if (share is < 0 or > 1 || Vector2.Distance(place, span.From + (way * share)) > (span.Width / 2) + Edge) continue;
            float start = ground.HeightAt(span.From), end = span.Above > 0 ? start : ground.HeightAt(span.To);
            height = MathF.Max(height, Mathx.Lerp(start, end, share) + span.Above + (span.Rise * MathF.Sin(share * MathF.PI)));
        }

        return height;
    }

    private static GroundKind KindAt(Ground ground, Vector2 place) =>
        ground.Paint.KindAt(new Vector3(place.X, ground.HeightAt(place), place.Y), ground.NormalAt(place));

    /// <summary>The height in red, and in green how much of a meadow there is.</summary>
    private static Texture2D Draw((float Height, GroundKind Kind)[] spots)
    {
        var map = new Texture2D(Points, Points, TextureFormat.Rg16F, isData: true) { Name = "Heights", Wrap = TextureWrap.Clamp };
        var pixels = Array.ConvertAll(spots, static spot => ((Half)spot.Height, spot.Kind == GroundKind.Meadow ? Half.One : Half.Zero));
        map.SetData(MemoryMarshal.AsBytes(pixels.AsSpan()));
        return map;
    }
}
