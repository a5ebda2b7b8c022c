using Engine.Graphics;

namespace DynamicScene;

/// <summary>How high a land is, as a picture with a pixel for each metre.</summary>
public sealed class HeightMapData : DataAsset
{
    /// <summary>What lies west of the first metre: shaders read so far beside a place.</summary>
    private const int Margin = 2;

    public Texture2D? heightMap;

    /// <summary>The height of white above that of black, and the height of black.</summary>
    public float heightScale = 4.1f;
    public float heightOffset;

    public float GetHeight(int x, int y) => heightMap ? (heightMap!.GetPixel(x + Margin, y).R * heightScale) + heightOffset : 0;
}
