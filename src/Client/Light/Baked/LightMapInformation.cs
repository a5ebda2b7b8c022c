namespace HolvenScene;

/// <summary>Stores the position of a renderer in the light maps of the scene in which it was baked.</summary>
public sealed class LightMapInformation : Behaviour
{
    public int LightMapIndexNumber = -1;

    /// <summary>Scale in x and y, offset in z and w.</summary>
    public Vector4 LightMapOffset = new(1, 1, 0, 0);
}
