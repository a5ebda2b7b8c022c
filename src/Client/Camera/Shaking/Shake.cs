using Engine.Animation;

namespace KX.Game;

/// <summary>Shakes the camera within its rig.</summary>
/// <param name="shakeTarget">What the clips move.</param>
internal sealed class Shake(ViewValues view, ClipPlayer? shakeAni, Transform? shakeTarget, Transform cameraTransform)
{
    /// <summary>Where the hero faced when it began; null while nobody knows.</summary>
    private float? playerEuler;

    private bool isForbidden;

    /// <summary>Moves the camera aside, when part of the screen is covered.</summary>
    public Vector3 Offset { get; set; }

    /// <summary>A scene holds the camera.</summary>
    public bool forbidShake
    {
        get => isForbidden;
        set
        {
            isForbidden = value;
            if (value) Put(default, Quaternion.Identity);
        }
    }

    /// <summary>Whether there was something to play.</summary>
    public bool Play(string? clip, Transform? playerBody)
    {
        if (string.IsNullOrEmpty(clip) || !shakeAni) return false;
        playerEuler = playerBody.OrNull()?.LocalEulerAngles.Y ?? playerEuler;
        return shakeAni.Play(clip);
    }

    public void Stop() => shakeAni.OrNull()?.Stop();

    /// <summary>Puts the camera where the shake has it.</summary>
    /// <param name="distance">How far the hero is away.</param>
    /// <param name="yaw">Where the rig looks, in degrees.</param>
    public void Update(float distance, float yaw)
    {
        if (forbidShake || !shakeTarget) return;
        float scale = view.Curves.shakeScaleCurve.Evaluate(distance);
        var place = shakeTarget.LocalPosition * scale;
        if (playerEuler is { } heading) place = Follow(place, heading - yaw);
        Put(place + Offset, Quaternion.Lerp(Quaternion.Identity, shakeTarget.LocalRotation, Math.Clamp(scale, 0, 1)));
    }

    private void Put(Vector3 place, Quaternion rotation) => (cameraTransform.LocalPosition, cameraTransform.LocalRotation) = (place, rotation);

    /// <summary>What goes aside does so half as the hero sees it, and half on the screen.</summary>
    private static Vector3 Follow(Vector3 place, float turn)
    {
        var aside = Vector3.Transform(new Vector3(place.X, 0, 0), Mathx.AngleAxis(turn, Vector3.UnitY));
        float x = place.X * aside.X >= 0 ? (place.X + aside.X) / 2 : (aside.X - place.X) / 2;
        return new Vector3(x, place.Y, place.Z + aside.Z);
    }
}
