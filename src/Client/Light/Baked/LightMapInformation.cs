namespace HolvenScene;

/// <summary>Stores the position of a renderer in the light maps of the scene in which it was baked.</summary>
public sealed class LightMapInformation : Behaviour
{
    public int LightMapIndexNumber = -1;

    /// <summary>The scale (x, y) and offset (z, w) from the renderer's texture coordinates to those of the light map.</summary>
    public Vector4 LightMapOffset = new(1, 1, 0, 0);
}
