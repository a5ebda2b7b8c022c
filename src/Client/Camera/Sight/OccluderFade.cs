namespace KX.Game;

/// <summary>Fades the roof above the hero, and lets it come back.</summary>
public sealed class OccluderFade
{
    /// <param name="lookAt">What the camera looks at.</param>
    public void Update(Vector3 camera, Vector3 lookAt, float seconds)
    {
    }

    /// <summary>Looks anew.</summary>
    public void Reset()
    {
    }
}
