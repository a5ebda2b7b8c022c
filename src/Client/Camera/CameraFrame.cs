namespace KX.Game;

/// <summary>What the steps of a camera know of a frame.</summary>
/// <param name="Seconds">How long it lasts.</param>
/// <param name="LookAt">What is followed.</param>
/// <param name="IsFrozen">Nothing is followed: the camera stays where it is.</param>
/// <param name="Hero">Null while there is none.</param>
/// <param name="HeroPlace">Where he stands.</param>
/// <param name="HeroRotation">Where he faces.</param>
public readonly record struct CameraFrame(
    float Seconds, Vector3 LookAt, bool IsFrozen = false, IHero? Hero = null, Vector3 HeroPlace = default, Quaternion HeroRotation = default)
{
    public Vector3 HeroForward => Vector3.Transform(Vector3.UnitZ, HeroRotation);
}
