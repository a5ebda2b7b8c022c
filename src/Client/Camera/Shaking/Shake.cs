using Engine.Animation;

namespace KX.Game;

/// <summary>Shakes the camera within its rig, by the motion of an animated transform. The strength depends on the distance to the hero.</summary>
/// <param name="shakeTarget">The transform that the clips of <paramref name="shakeAni"/> animate.</param>
internal sealed class Shake(ViewValues view, ClipPlayer? shakeAni, Transform? shakeTarget, Transform cameraTransform)
{
    /// <summary>The hero's yaw at the start of the last shake, in degrees; null before the first one.</summary>
    private float? playerEuler;

    private bool isForbidden;

    /// <summary>A constant shift of the camera within its rig, for example while a panel covers a part of the screen.</summary>
    public Vector3 Offset { get; set; }

    /// <summary>Whether the camera stays centred in the rig, without shakes and <see cref="Offset"/>, because a cutscene controls it.</summary>
    public bool forbidShake
    {
        get => isForbidden;
        set
        {
            isForbidden = value;
            if (value) Put(default, Quaternion.Identity);
        }
    }

    /// <summary>Starts a shake by the name of its clip. Does nothing when there is no such clip.</summary>
    /// <param name="playerBody">The hero's transform, whose direction the shake follows; null to keep the last direction.</param>
    public void Play(string? clip, Transform? playerBody)
    {
        if (string.IsNullOrEmpty(clip) || !shakeAni) return;
        playerEuler = playerBody.OrNull()?.LocalEulerAngles.Y ?? playerEuler;
        if (shakeAni.GetState(clip) is null) return;
        ResetTarget();
        shakeAni.Play(clip);
    }

    /// <summary>Ends the shake, and moves the camera back to its normal position in the rig.</summary>
    public void Stop()
    {
        shakeAni.OrNull()?.Stop();
        ResetTarget();
        Put(forbidShake ? default : Offset, Quaternion.Identity);
    }

    /// <summary>Moves the camera by the current shake and <see cref="Offset"/>.</summary>
    /// <param name="distance">The camera's distance from the hero.</param>
    /// <param name="yaw">The yaw of the rig, in degrees.</param>
    public void Update(float distance, float yaw)
    {
        if (forbidShake || !shakeTarget) return;
        float scale = view.Curves.shakeScaleCurve.Evaluate(distance);
        var place = shakeTarget.LocalPosition * scale;
        if (playerEuler is { } heading) place = TurnWithHero(place, heading - yaw);
        Put(place + Offset, Quaternion.Lerp(Quaternion.Identity, shakeTarget.LocalRotation, Math.Clamp(scale, 0, 1)));
    }

    /// <summary>Undoes what an interrupted clip has left: another clip may not animate the same values.</summary>
    private void ResetTarget()
    {
        if (shakeTarget) (shakeTarget.LocalPosition, shakeTarget.LocalRotation) = (default, Quaternion.Identity);
    }

    private void Put(Vector3 place, Quaternion rotation) => (cameraTransform.LocalPosition, cameraTransform.LocalRotation) = (place, rotation);

    /// <summary>Rotates the sideways shift of a shake by the hero's yaw, but keeps at least half of it sideways.</summary>
    /// <param name="place">The shift of the camera in its rig.</param>
    /// <param name="turn">The hero's yaw relative to the rig, in degrees.</param>
    private static Vector3 TurnWithHero(Vector3 place, float turn)
    {
        var aside = Vector3.Transform(new Vector3(place.X, 0, 0), Mathx.AngleAxis(turn, Vector3.UnitY));
        float x = place.X * aside.X >= 0 ? (place.X + aside.X) / 2 : (aside.X - place.X) / 2;
        return new Vector3(x, place.Y, place.Z + aside.Z);
    }
}
