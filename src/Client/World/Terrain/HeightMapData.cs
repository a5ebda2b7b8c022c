using Engine.Graphics;

namespace DynamicScene;

/// <summary>The height map of a terrain: a texture with one pixel per metre.</summary>
public sealed class HeightMapData : DataAsset
{
    /// <summary>The number of extra pixel columns west of x = 0.</summary>
    private const int Margin = 2;

    public Texture2D? heightMap;

    /// <summary>The difference in ground height between white and black in the height map, in metres.</summary>
    public float heightScale = 4.1f;

    /// <summary>The ground height that black stands for in the height map, in metres.</summary>
    public float heightOffset;

    public float GetHeight(int x, int y) => heightMap ? (heightMap!.GetPixel(x + Margin, y).R * heightScale) + heightOffset : 0;
}
