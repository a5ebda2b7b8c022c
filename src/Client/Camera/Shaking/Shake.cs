using Engine.Animation;

namespace KX.Game;

/// <summary>Shakes the camera within its rig.</summary>
/// <param name="shakeTarget">What the clips move.</param>
public sealed class Shake(ClipPlayer? shakeAni, Transform? shakeTarget, Transform cameraTransform)
{
    /// <summary>Moves the camera aside, when part of the screen is covered.</summary>
    public Vector3 Offset { get; set; }

    /// <summary>A scene holds the camera.</summary>
    public bool forbidShake { get; set; }

    public void Play(string? clip)
    {
        if (!string.IsNullOrEmpty(clip)) shakeAni.OrNull()?.Play(clip);
    }

    public void Stop() => shakeAni.OrNull()?.Stop();

    /// <summary>Puts the camera where the shake has it.</summary>
    /// <param name="distance">How far the hero is away.</param>
    public void Update(float distance)
    {
        if (!forbidShake && shakeTarget) cameraTransform.LocalPosition = Offset;
    }
}
