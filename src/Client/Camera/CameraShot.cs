namespace KX.Game;

/// <summary>Where the camera shall be and how it looks. The steps of a frame change it one after the other; then the rig is moved once.</summary>
public struct CameraShot
{
    /// <summary>What it looks at.</summary>
    public Vector3 Target;

    /// <summary>How far the camera stands beside the line to its target.</summary>
    public Vector3 Offset;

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

    /// <summary>Puts it somewhere, whatever it looks at.</summary>
    public void Stand(Vector3 place) => Target += place - Place;
}
