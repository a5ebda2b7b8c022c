using KX.Utility;

namespace KX.Game;

/// <summary>The camera settings of the current view mode. Scripts and developers' panels set them.</summary>
internal sealed class ViewValues
{
    private float? distance;

    /// <summary>The kind of view mode: 1001 is for upright screens, 1003 turns freely, and all others look from above.</summary>
    public int gameViewMode { get; set; } = 1003;

    public bool IsPortrait => gameViewMode == 1001;

    public bool IsFree => gameViewMode == 1003;

    /// <summary>Whether the near mode is active, which shows the hero's face.</summary>
    public bool inNearMode { get; set; }

    /// <summary>Whether the player's setting locks the view, as by default: drags don't turn the camera, and walls don't move it.</summary>
    public static bool isLockedView => PrefsUtil.GetInt("cameraMode", 1) == 1;

    public CameraData Curves { get; set; } = new();

    // ---- Defaults and limits ---------------------------------------------------------------------------------

    public Vector3 defaultAngle { get; set; } = new(40, 0, 0);

    public Quaternion defaultRotation => Mathx.Euler(defaultAngle);

    public float defaultDistance { get; set; } = 10;

    public float minDistance { get; set; } = 1.6f;

    public float maxDistance { get; set; } = 15;

    /// <summary>The minimum free distance behind the hero, in metres. With less, the camera moves in front of the hero, without turning.</summary>
    public float minDistanceMoveCamera { get; set; } = 0.8f;

    public float minPitch { get; set; } = -30;

    public float maxPitch { get; set; } = 60;

    /// <summary>How far the camera is moved back horizontally at a pitch of 0, in metres. Less when it looks down or up.</summary>
    public float positionOffset { get; set; }

    /// <summary>How far the camera is moved down, in metres.</summary>
    public float positionOffsetY { get; set; }

    // ---- Player input ----------------------------------------------------------------------------------------

    /// <summary>The change of the pitch per pixel of a drag, in degrees.</summary>
    public float pitchSensitivity { get; set; } = -0.18f;

    public float yawSensitivity { get; set; } = 0.5f;

    /// <summary>Seconds at the start of a drag that don't turn the camera.</summary>
    public float dragDelayTime { get; set; } = 0.1f;

    /// <summary>
    /// How fast the camera turns when the device is tilted, on upright screens. In dragged pixels per thirtieth of a second, for a tilt of 1 g.
    /// </summary>
    public float accelerationSpeed { get; set; }

    /// <summary>The sideways tilt of the device, in g, from which on the camera turns.</summary>
    public float accelerationMin { get; set; }

    /// <summary>The sideways tilt of the device, in g, above which the camera turns no faster.</summary>
    public float accelerationMax { get; set; }

    // ---- Height and pitch by distance ------------------------------------------------------------------------

    /// <summary>The camera's distance up to which the curves for height and pitch apply.</summary>
    public float curveDistance { get; set; }

    /// <summary>The camera's pitch at the start of the view mode, in degrees.</summary>
    public float originEulerX { get; set; }

    // ---- Near mode -------------------------------------------------------------------------------------------

    /// <summary>The camera's distance from the hero in <see cref="NearModeStep.StepOne"/>, in metres.</summary>
    public float nearModeDist1 { get; set; } = 1.5f;

    public float nearModeMaxDistance { get; set; } = 8;

    // ---- Automatic rotation ----------------------------------------------------------------------------------

    public float autoRotateAngle { get; set; } = 30;

    public float autoRotateStartAngle { get; set; } = 30;

    public float naviRotateAngle { get; set; } = 30;

    public float naviRotateStartAngle { get; set; } = 30;

    public float naviRotateStartTime { get; set; } = 1;

    // ---- Only for the panels that show them ------------------------------------------------------------------

    public float maxRotateAngle { get; set; } = 720;

    public float moveSmoothTime { get; set; } = 0.1f;

    public float maxScaleSpeed { get; set; }

    // ---- Derived values --------------------------------------------------------------------------------------

    /// <summary>
    /// The distance at which the camera last started a view mode, stored between runs. Zooming doesn't change it. In an unlocked view from above,
    /// always <see cref="defaultDistance"/>.
    /// </summary>
    public float currentSavedDistance
    {
        get => IsUnsaved ? defaultDistance : distance ??= PrefsUtil.GetFloat("CAMERA_DISTANCE", defaultDistance);
        set
        {
            if (IsUnsaved) return;
            distance = value;
            PrefsUtil.SetFloat("CAMERA_DISTANCE", value);
        }
    }

    private bool IsUnsaved => !inNearMode && !IsPortrait && !IsFree && !isLockedView;

    public float Within(float pitch) => Math.Clamp(pitch, minPitch, Math.Max(minPitch, maxPitch));

    public float WithinReach(float distance) => Math.Clamp(distance, minDistance, Math.Max(minDistance, maxDistance));

    /// <summary>Returns the look-at height above the hero's feet, for a distance of the camera.</summary>
    /// <param name="height">The height beyond <see cref="curveDistance"/>. Closer, most view modes multiply it by the value of a curve.</param>
    public float HeightAt(float distance, float height)
    {
        if (distance > curveDistance) return height;
        if (inNearMode || IsFree) return height * Curves.threeDYCurve.Evaluate(distance);
        if (IsPortrait) return height * Curves.portaitYCurve.Evaluate(distance);
        return isLockedView ? height * Curves.twoPFiveYCurve.Evaluate(distance) : height;
    }

    /// <summary>Returns the pitch that the view mode fixes for a distance; null if it fixes none.</summary>
    public float? PitchAt(float distance)
    {
        if (distance <= curveDistance) return IsPortrait && !inNearMode ? Curves.portaitEulerCurve.Evaluate(distance) : null;
        return IsPortrait || (isLockedView && !inNearMode) ? originEulerX : null;
    }

    /// <summary>Returns the <see cref="CameraShot.Offset"/> for a camera rotation: the shift by the position offsets, without the distance.</summary>
    public Vector3 OffsetOf(Quaternion rotation) =>
        Vector3.Transform(Vector3.UnitZ, rotation) * new Vector3(-positionOffset, 0, -positionOffset) - new Vector3(0, positionOffsetY, 0);
}
