using Engine.Animation;

namespace KX.Game;

/// <summary>Shakes the camera within its rig.</summary>
/// <param name="shakeTarget">The transform that the clips animate.</param>
internal sealed class Shake(ViewValues view, ClipPlayer? shakeAni, Transform? shakeTarget, Transform cameraTransform)
{
    /// <summary>The hero's yaw at the start of the shake; null while it is unknown.</summary>
    private float? playerEuler;

    private bool isForbidden;

    /// <summary>An additional offset of the camera, for when a part of the screen is covered.</summary>
    public Vector3 Offset { get; set; }

    /// <summary>Whether shakes are disabled, because a cutscene controls the camera.</summary>
    public bool forbidShake
    {
        get => isForbidden;
        set
        {
            isForbidden = value;
            if (value) Put(default, Quaternion.Identity);
        }
    }

    /// <summary>Plays the clip of a shake. Returns false when there is none.</summary>
    public bool Play(string? clip, Transform? playerBody)
    {
        if (string.IsNullOrEmpty(clip) || !shakeAni) return false;
        playerEuler = playerBody.OrNull()?.LocalEulerAngles.Y ?? playerEuler;
        return shakeAni.Play(clip);
    }

    public void Stop() => shakeAni.OrNull()?.Stop();

    /// <summary>Applies the shake to the camera.</summary>
    /// <param name="distance">The distance to the hero.</param>
    /// <param name="yaw">The yaw of the rig, in degrees.</param>
    public void Update(float distance, float yaw)
    {
        if (forbidShake || !shakeTarget) return;
        float scale = view.Curves.shakeScaleCurve.Evaluate(distance);
        var place = shakeTarget.LocalPosition * scale;
        if (playerEuler is { } heading) place = TurnWithHero(place, heading - yaw);
        Put(place + Offset, Quaternion.Lerp(Quaternion.Identity, shakeTarget.LocalRotation, Math.Clamp(scale, 0, 1)));
    }

    private void Put(Vector3 place, Quaternion rotation) => (cameraTransform.LocalPosition, cameraTransform.LocalRotation) = (place, rotation);

    /// <summary>Turns a sideways offset: half of it follows the hero's direction, and half that of the screen.</summary>
    private static Vector3 TurnWithHero(Vector3 place, float turn)
    {
        var aside = Vector3.Transform(new Vector3(place.X, 0, 0), Mathx.AngleAxis(turn, Vector3.UnitY));
        float x = place.X * aside.X >= 0 ? (place.X + aside.X) / 2 : (aside.X - place.X) / 2;
        return new Vector3(x, place.Y, place.Z + aside.Z);
    }
}
