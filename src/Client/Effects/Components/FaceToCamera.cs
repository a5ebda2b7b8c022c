using Engine.Rendering;

namespace KX.Tools;

/// <summary>A billboard: turns its object towards the main camera or, by <see cref="faceType"/>, upwards.</summary>
public sealed class FaceToCamera : Behaviour
{
    private const int Camera = 0, Up = 1, Upright = 2;

    /// <summary>0 faces the camera, 1 faces up, 2 faces the camera but stays upright.</summary>
    public int faceType;

    protected override void OnLateFrame()
    {
        if (Engine.Rendering.Camera.Main is not { } eye) return;
        if (faceType == Camera) Transform.LookAt(eye.Transform.Position);
        else if (faceType == Up) Transform.Forward = Vector3.UnitY;
        else if (faceType == Upright && (eye.Transform.Position - Transform.Position) with { Y = 0 } is var way && way != Vector3.Zero) Transform.Forward = Vector3.Normalize(way);
    }
}
