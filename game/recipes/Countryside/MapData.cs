using System.Runtime.InteropServices;
using Engine.Graphics;

namespace Recipes.Countryside;

/// <summary>The height maps of a scene with one value a metre: the walkable heights for entities, and a texture of the terrain for shaders.</summary>
public sealed class MapData : Recipe<DataAsset>
{
    /// <summary>Number of height values along each side: one a metre, from 0 to 256 m.</summary>
    private const int Points = 257;

    /// <summary>Height of a swimmer's feet in the lake, whose surface is at height 0.</summary>
    private const float SwimmingHeight = -0.4f;

    /// <summary>The path of the landscape's .land file, a <see cref="LandPlan"/>.</summary>
    public string Plan = "";

    /// <summary>Bridges, jetties and other objects with walkable surfaces above the ground, as scene and object: "town.scene:Bridge".</summary>
    public string[] Decks = [];

    /// <summary>The materials of the terrain mesh that follows the camera. In this game, it is a mesh of small plants.</summary>
    public Material[] Materials = [];

    protected override DataAsset Build(RecipeContext context)
    {
        var ground = Ground.Of(context, Plan);
        var places = Enumerable.Range(0, Points * Points).Select(static i => new Vector2(i % Points, i / Points));
        var spots = places.AsParallel().AsOrdered().Select(place => (Height: ground.HeightAt(place), Kind: KindAt(ground, place))).ToArray();
        var (lowest, highest) = (spots.Min(static spot => spot.Height), spots.Max(static spot => spot.Height));
        float[] stands = FindWalkableHeights(context, ground, Array.ConvertAll(spots, static spot => spot.Height));
        return context.Create<DataAsset>("MapCfgData",
            ("terrainHeight", spots.Zip(stands, static (spot, stand) => new Dictionary<string, object?> { ["type"] = (int)spot.Kind, ["height"] = stand }).ToArray()),
            ("materials", new List<Material?>(Materials)),
            ("heightMap", CreateHeightMap(Array.ConvertAll(spots, spot => ((spot.Height - lowest) / (highest - lowest), spot.Kind)))),
            ("heightParams", new Vector4(lowest, highest, 0, 0)));
    }

    /// <summary>
    /// Returns the walkable height at each point: on the ground, at a swimmer's feet, or on a deck. The game interpolates between the points, so
    /// decks are extended by one point.
    /// </summary>
    private float[] FindWalkableHeights(RecipeContext context, Ground ground, float[] land)
    {
        float[] stands = [.. land.Select((height, i) => ground.Relief.Shore.SignedDistance(new Vector2(i % Points, i / Points)) < 0 ? MathF.Max(height, SwimmingHeight) : height)];
        foreach (float?[] deck in Decks.Select(path => WalkableHeights.Find(context.BakeNavigationMesh(path), Points)))
        {
            for (int i = 0; i < deck.Length; i++)
            {
                int[] around = [i, i - 1, i + 1, i - Points, i + Points, i - Points - 1, i - Points + 1, i + Points - 1, i + Points + 1];
                if (around.Select(near => deck.ElementAtOrDefault(near)).FirstOrDefault(static height => height is not null) is { } height) stands[i] = MathF.Max(stands[i], height);
            }
        }

        return stands;
    }

    private static GroundKind KindAt(Ground ground, Vector2 place) =>
        ground.Paint.KindAt(new Vector3(place.X, ground.HeightAt(place), place.Y), ground.NormalAt(place));

    /// <summary>Creates the texture for shaders. Red is the height, from 0 for the lowest to 1 for the highest; green is 1 on meadows.</summary>
    private static Texture2D CreateHeightMap((float Height, GroundKind Kind)[] spots)
    {
        var map = new Texture2D(Points, Points, TextureFormat.Rg16F, isData: true) { Name = "Heights", Wrap = TextureWrap.Clamp };
        var pixels = Array.ConvertAll(spots, static spot => ((Half)spot.Height, spot.Kind == GroundKind.Meadow ? Half.One : Half.Zero));
        map.SetData(MemoryMarshal.AsBytes(pixels.AsSpan()));
        return map;
    }
}
