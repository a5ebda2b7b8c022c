namespace HolvenScene;

/// <summary>Remembers where a renderer lies in the light maps of the scene it was baked in.</summary>
public sealed class LightMapInformation : Behaviour
{
    public int LightMapIndexNumber = -1;

    /// <summary>Scale in x and y, offset in z and w.</summary>
    public Vector4 LightMapOffset = new(1, 1, 0, 0);
}
