using Engine.Graphics;

namespace Recipes.Countryside;

/// <summary>A height map texture of the terrain with one pixel a metre, for the ground mist that follows the hero.</summary>
public sealed class HeightPicture : Recipe<DataAsset>
{
    /// <summary>Pixels along each side of the landscape (Size), and extra columns west of it that the game expects (Margin).</summary>
    private const int Size = 257, Margin = 2;

    /// <summary>The path of the landscape's .land file, a <see cref="LandPlan"/>.</summary>
    public string Plan = "";

    /// <summary>The heights in metres that black and white stand for. Heights outside are clamped.</summary>
    public Vector2 Range = new(0, 12);

    protected override DataAsset Build(RecipeContext context)
    {
        var ground = Ground.Of(context, Plan);
        var map = new Texture2D(Size + Margin, Size, TextureFormat.R8, isData: true) { Name = "Heights", Wrap = TextureWrap.Clamp };
        map.SetData([.. Enumerable.Range(0, map.Width * map.Height).AsParallel().AsOrdered().Select(i =>
        {
            float height = ground.HeightAt(new Vector2(Math.Max(0, (i % map.Width) - Margin), i / map.Width));
            return (byte)(Math.Clamp((height - Range.X) / (Range.Y - Range.X), 0, 1) * byte.MaxValue);
        })]);
        return context.Create<DataAsset>("HeightMapData", ("heightMap", map), ("heightScale", Range.Y - Range.X), ("heightOffset", Range.X));
    }
}
