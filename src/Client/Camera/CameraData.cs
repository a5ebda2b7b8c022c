namespace KX.Utility;

/// <summary>The curves by which the follow camera moves.</summary>
public sealed class CameraData : Behaviour
{
    public AnimationCurve shakeScaleCurve = new(new CurveKey(0, 1));

    // ---- Height and tilt by distance, for each way of looking ------------------------------------------------

    public AnimationCurve threeDYCurve = new();
    public AnimationCurve twoPFiveYCurve = new();
    public AnimationCurve twoPFiveEulerCurve = new();
    public AnimationCurve portaitYCurve = new();
    public AnimationCurve portaitEulerCurve = new();

    // ---- How long a change of view takes ---------------------------------------------------------------------

    public AnimationCurve dis2TimeInCVM = new();
    public AnimationCurve pos2TimeInCVM = new();
    public AnimationCurve rotateAngle2TimeInCVM = new();
    public AnimationCurve fov2TimeInCVM = new();

    // ---- Speeds ----------------------------------------------------------------------------------------------

    public AnimationCurve zoomSpeedCurve = new();
    public AnimationCurve scaleCameraDistance2Speed = new();
    public AnimationCurve dragCameraAngle2Time = new();
    public AnimationCurve scaleSpeed2DecTime = new();
    public AnimationCurve autoRotateSpeedCurve = new();
    public AnimationCurve enterBoostFOVCurve = new();
}
