using Engine.Graphics;

namespace Recipes.Countryside;

/// <summary>A map of the ground types as a texture, whose colours select footstep sounds and swimming.</summary>
public sealed class Surfaces : Recipe<Texture2D>
{
    /// <summary>The side of the map in metres (Size), and its pixels per metre (Sharpness). The map begins at the origin.</summary>
    private const int Size = 256, Sharpness = 2;

    /// <summary>Height of the ground below which the water is deep enough to swim. The surface of the lake is at height 0.</summary>
    private const float SwimmingHeight = -0.4f;

    private static readonly Color32 grass = new(0, 255, 0), stone = new(255, 0, 0), sand = new(255, 235, 4), ocean = new(0, 0, 255), wood = new(255, 0, 255), slate = new(255, 255, 255);

    /// <summary>The path of the landscape's .land file, a <see cref="LandPlan"/>.</summary>
    public string Plan = "";

    /// <summary>Walkable objects of wood (Wood) and of stone (Stone) above land and water, as scene and object: "town.scene:Bridge".</summary>
    public string[] Wood = [];
    public string[] Stone = [];

    protected override Texture2D Build(RecipeContext context)
    {
        var ground = Ground.Of(context, Plan);
        var (planks, paving) = (FindDecks(context, Wood), FindDecks(context, Stone));
        var picture = new Texture2D(Size * Sharpness, Size * Sharpness, isData: true) { Name = nameof(Surfaces) };
        picture.SetPixels([.. Enumerable.Range(0, picture.Width * picture.Height).AsParallel().AsOrdered().Select(i =>
        {
            var at = new Vector2(i % picture.Width, i / picture.Width) / Sharpness;
            return IsOn(planks, at) ? wood : IsOn(paving, at) ? stone : ColorAt(ground, at);
        })]);
        return picture;
    }

    private static Color32 ColorAt(Ground ground, Vector2 at)
    {
        float height = ground.HeightAt(at);
        return ground.Paint.KindAt(new Vector3(at.X, height, at.Y), ground.NormalAt(at)) switch
        {
            GroundKind.Meadow => grass,
            GroundKind.Rock => stone,
            // Slate is the bed of shallow water.
            GroundKind.Water => height < SwimmingHeight ? ocean : slate,
            _ => sand,
        };
    }

    private static float?[][] FindDecks(RecipeContext context, string[] decks) => Array.ConvertAll(decks, deck => WalkableHeights.Find(context.BakeNavigationMesh(deck), Size + 1));

    /// <summary>Whether a deck is at a position. Heights are known only at whole metres, so decks reach up to a metre beyond their edges.</summary>
    private static bool IsOn(float?[][] decks, Vector2 at)
    {
        var (x, z) = ((int)at.X, (int)at.Y);
        foreach (float?[] deck in decks)
            foreach (int point in (ReadOnlySpan<int>)[x, x + 1, x + Size + 1, x + Size + 2])
                if (deck[(z * (Size + 1)) + point] is not null) return true;
        return false;
    }
}
