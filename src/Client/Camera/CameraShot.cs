namespace KX.Game;

/// <summary>
/// Position, rotation and field of view of the camera. The steps of a frame change it one after the other; then the rig is moved once.
/// </summary>
public struct CameraShot
{
    /// <summary>The position that the camera looks at.</summary>
    public Vector3 Target;

    /// <summary>The offset of the camera from the line to its target.</summary>
    public Vector3 Offset;

    /// <summary>The offset of the target from the followed position, which remains after slow motion and decreases to 0.</summary>
    public Vector3 Lag;

    public Quaternion Rotation;
    public float Distance;

    /// <summary>In degrees.</summary>
    public float Roll;
    public float FieldOfView;

    /// <summary>The resulting position of the camera.</summary>
    public readonly Vector3 Place => Target + Offset - (Vector3.Transform(Vector3.UnitZ, Rotation) * Distance);

    /// <summary>Sets the rotation without its roll, which <see cref="Roll"/> contains.</summary>
    public void Turn(Quaternion rotation)
    {
        var angles = Mathx.ToEuler(rotation);
        Rotation = Mathx.Euler(angles.X, angles.Y, 0);
    }

    /// <summary>Rotates the camera around a point.</summary>
    public void TurnAbout(Vector3 center, Vector3 axis, float degrees)
    {
        var turn = Mathx.AngleAxis(degrees, axis);
        var place = center + Vector3.Transform(Place - center, turn);
        Turn(turn * Rotation);
        Stand(place);
    }

    /// <summary>Reduces the lag by a fraction, and moves the target accordingly.</summary>
    public void LagBehind(Vector3 lookAt, float share)
    {
        Lag = Lag.LengthSquared() < 1e-6f ? default : Lag * (1 - Math.Clamp(share, 0, 1));
        Target = lookAt + Lag;
    }

    /// <summary>Moves the camera to a position, and the target by the same distance.</summary>
    public void Stand(Vector3 place) => Target += place - Place;
}
