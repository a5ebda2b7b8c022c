namespace KX.Game;

/// <summary>What the steps of a camera know of a frame.</summary>
/// <param name="Seconds">How long it lasts.</param>
/// <param name="LookAt">What is followed.</param>
/// <param name="HeroPlace">Where the hero stands.</param>
/// <param name="HeroYaw">Where he faces, in degrees.</param>
/// <param name="Hero">Null while there is none.</param>
public readonly record struct CameraFrame(float Seconds, Vector3 LookAt, Vector3 HeroPlace, float HeroYaw, IHero? Hero);
