namespace KX.Game;

/// <summary>Where the camera shall be and how it looks. The steps of a frame change it one after the other; then the rig is moved once.</summary>
public struct CameraShot
{
    /// <summary>What it looks at.</summary>
    public Vector3 Target;

    /// <summary>How far the camera stands beside the line to its target.</summary>
    public Vector3 Offset;

    /// <summary>How far the target still is from what is followed, after somebody else had the picture.</summary>
    public Vector3 Lag;

    public Quaternion Rotation;
    public float Distance;

    /// <summary>In degrees.</summary>
    public float Roll;
    public float FieldOfView;

    /// <summary>Where that puts the camera.</summary>
    public readonly Vector3 Place => Target + Offset - (Vector3.Transform(Vector3.UnitZ, Rotation) * Distance);

    /// <summary>Turns it to a rotation, but for what that leans aside: <see cref="Roll"/> says that.</summary>
    public void Turn(Quaternion rotation)
    {
        var angles = Mathx.ToEuler(rotation);
        Rotation = Mathx.Euler(angles.X, angles.Y, 0);
    }

    /// <summary>Goes round a point with the whole camera.</summary>
    public void TurnAbout(Vector3 center, Vector3 axis, float degrees)
    {
        var turn = Mathx.AngleAxis(degrees, axis);
        var place = center + Vector3.Transform(Place - center, turn);
        Turn(turn * Rotation);
        Stand(place);
    }

    /// <summary>Makes up for a share of what it lags behind.</summary>
    public void LagBehind(Vector3 lookAt, float share)
    {
        Lag = Lag.LengthSquared() < 1e-6f ? default : Lag * (1 - Math.Clamp(share, 0, 1));
        Target = lookAt + Lag;
    }

    /// <summary>Puts it somewhere, whatever it looks at.</summary>
    public void Stand(Vector3 place) => Target += place - Place;
}
