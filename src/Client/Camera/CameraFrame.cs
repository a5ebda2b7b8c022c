namespace KX.Game;

/// <summary>The input of the camera steps in one frame.</summary>
/// <param name="Seconds">The duration of the frame.</param>
/// <param name="LookAt">The world position that the camera follows; the last target while the camera is frozen.</param>
/// <param name="IsFrozen">Whether the camera follows nothing and stays where it is.</param>
/// <param name="Hero">Null while there is none.</param>
/// <param name="HeroPlace">The hero's position; 0 without a hero.</param>
/// <param name="HeroRotation">The hero's rotation.</param>
public readonly record struct CameraFrame(
    float Seconds, Vector3 LookAt, bool IsFrozen = false, IHero? Hero = null, Vector3 HeroPlace = default, Quaternion HeroRotation = default)
{
    public Vector3 HeroForward => Vector3.Transform(Vector3.UnitZ, HeroRotation);
}
