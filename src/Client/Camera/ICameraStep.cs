namespace KX.Game;

/// <summary>A step in the camera's update, which changes the shot of the frame.</summary>
internal interface ICameraStep
{
    /// <summary>Applies the step to the shot. Returns true when the later steps must be skipped in this frame.</summary>
    bool Take(ref CameraShot shot, in CameraFrame frame);
}
