namespace KX.Game;

/// <summary>The input of the camera steps in one frame.</summary>
/// <param name="Seconds">The duration of the frame.</param>
/// <param name="LookAt">The position that the camera follows.</param>
/// <param name="IsFrozen">Whether the camera follows nothing and stays where it is.</param>
/// <param name="Hero">Null while there is none.</param>
/// <param name="HeroPlace">The hero's position.</param>
/// <param name="HeroRotation">The hero's rotation.</param>
public readonly record struct CameraFrame(
    float Seconds, Vector3 LookAt, bool IsFrozen = false, IHero? Hero = null, Vector3 HeroPlace = default, Quaternion HeroRotation = default)
{
    public Vector3 HeroForward => Vector3.Transform(Vector3.UnitZ, HeroRotation);
}
