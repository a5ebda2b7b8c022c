namespace KX.Utility;

/// <summary>The follow camera's curves: height and pitch by distance, view transitions over time, and speeds of turning and zooming.</summary>
public sealed class CameraData : Behaviour
{
    public AnimationCurve shakeScaleCurve = new(new CurveKey(0, 1));

    // ---- Look-at height (as a factor) and pitch by distance, for each view mode ------------------------------

    public AnimationCurve threeDYCurve = new();
    public AnimationCurve twoPFiveYCurve = new();

    /// <summary>Not used.</summary>
    public AnimationCurve twoPFiveEulerCurve = new();
    public AnimationCurve portaitYCurve = new();
    public AnimationCurve portaitEulerCurve = new();

    // ---- Progress of a view transition over time -------------------------------------------------------------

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
