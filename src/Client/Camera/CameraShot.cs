namespace KX.Game;

/// <summary>
/// Position, rotation and field of view of the camera. The steps of a frame change it one after the other; then the rig is moved once.
/// </summary>
public struct CameraShot
{
    /// <summary>The world position around which the camera turns, at <see cref="Distance"/>.</summary>
    public Vector3 Target;

    /// <summary>Added to the camera's position in world space, without changing the direction in which it looks.</summary>
    public Vector3 Offset;

    /// <summary>The vector from the followed position to <see cref="Target"/>. Slow motion sets it; afterwards it decreases to 0.</summary>
    public Vector3 Lag;

    public Quaternion Rotation;
    public float Distance;

    /// <summary>The rotation around the direction of view, in degrees. Not part of <see cref="Rotation"/>.</summary>
    public float Roll;
    public float FieldOfView;

    /// <summary>The camera's position in world space, calculated from target, offset, rotation and distance.</summary>
    public readonly Vector3 Place => Target + Offset - (Vector3.Transform(Vector3.UnitZ, Rotation) * Distance);

    /// <summary>Sets <see cref="Rotation"/> to a rotation without its roll.</summary>
    public void Turn(Quaternion rotation)
    {
        var angles = Mathx.ToEuler(rotation);
        Rotation = Mathx.Euler(angles.X, angles.Y, 0);
    }

    /// <summary>Moves the camera on a circle around an axis through a point, and turns it by the same angle.</summary>
    public void TurnAbout(Vector3 center, Vector3 axis, float degrees)
    {
        var turn = Mathx.AngleAxis(degrees, axis);
        var place = center + Vector3.Transform(Place - center, turn);
        Turn(turn * Rotation);
        Stand(place);
    }

    /// <summary>Sets the target to a followed position plus the <see cref="Lag"/>, which is first reduced by a fraction.</summary>
    public void LagBehind(Vector3 lookAt, float share)
    {
        Lag = Lag.LengthSquared() < 1e-6f ? default : Lag * (1 - Math.Clamp(share, 0, 1));
        Target = lookAt + Lag;
    }

    /// <summary>Moves the camera to a world position by moving its target. Rotation and distance stay the same.</summary>
    public void Stand(Vector3 place) => Target += place - Place;
}
