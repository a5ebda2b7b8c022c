using Engine.Graphics;

namespace Recipes.Countryside;

/// <summary>How high the land is at each metre, for the piece of ground that goes with the hero.</summary>
public sealed class HeightPicture : Recipe<DataAsset>
{
    /// <summary>The pixels along each side, and those that lie west of the first metre.</summary>
    private const int Size = 257, Margin = 2;

    /// <summary>The file that says how the land lies.</summary>
    public string Plan = "";

    /// <summary>The heights of black and white. What lies beyond counts as one of them.</summary>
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
