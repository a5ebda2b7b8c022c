namespace KX.Game;

/// <summary>A step in the update of the camera.</summary>
internal interface ICameraStep
{
    /// <summary>Changes the camera's shot. Returns true when the later camera steps must be skipped in this frame.</summary>
    bool Take(ref CameraShot shot, in CameraFrame frame);
}
