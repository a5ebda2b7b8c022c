using KX.Utility;

namespace KX.Game;

/// <summary>How the chosen way of looking behaves. A table of the scripts fills it, and developers' panels change it.</summary>
internal sealed class ViewValues
{
    private float? distance;

    /// <summary>1001 upright, 1003 free; all others from above.</summary>
    public int gameViewMode { get; set; } = 1003;

    public bool IsPortrait => gameViewMode == 1001;

    public bool IsFree => gameViewMode == 1003;

    /// <summary>Whether the camera looks the hero in the face.</summary>
    public bool inNearMode { get; set; }

    /// <summary>Neither the hand nor walls change the view. The player's settings say so until somebody unlocks it.</summary>
    public static bool isLockedView => PrefsUtil.GetInt("cameraMode", 1) == 1;

    public CameraData Curves { get; set; } = new();

    // ---- Where it begins, and how far it goes ----------------------------------------------------------------

    public Vector3 defaultAngle { get; set; } = new(40, 0, 0);

    public Quaternion defaultRotation => Mathx.Euler(defaultAngle);

    public float defaultDistance { get; set; } = 10;

    public float minDistance { get; set; } = 1.6f;

    public float maxDistance { get; set; } = 15;

    /// <summary>Nearer than this the camera goes past the hero.</summary>
    public float minDistanceMoveCamera { get; set; } = 0.8f;

    public float minPitch { get; set; } = -30;

    public float maxPitch { get; set; } = 60;

    /// <summary>How much farther back and lower than its line the camera stands.</summary>
    public float positionOffset { get; set; }

    public float positionOffsetY { get; set; }

    // ---- The hand --------------------------------------------------------------------------------------------

    /// <summary>Degrees for each pixel.</summary>
    public float pitchSensitivity { get; set; } = -0.18f;

    public float yawSensitivity { get; set; } = 0.5f;

    /// <summary>So many seconds of a drag don't count.</summary>
    public float dragDelayTime { get; set; } = 0.1f;

    /// <summary>How a tilted device turns the upright view: degrees for each share of gravity, from the least to the most that counts.</summary>
    public float accelerationSpeed { get; set; }

    public float accelerationMin { get; set; }

    public float accelerationMax { get; set; }

    // ---- Height and tilt by distance -------------------------------------------------------------------------

    /// <summary>Farther away it looks at the whole height.</summary>
    public float curveDistance { get; set; }

    /// <summary>The tilt with which the view was chosen.</summary>
    public float originEulerX { get; set; }

    // ---- Near the hero ---------------------------------------------------------------------------------------

    /// <summary>How far off his face it begins.</summary>
    public float nearModeDist1 { get; set; } = 1.5f;

    public float nearModeMaxDistance { get; set; } = 8;

    // ---- Turning by itself -----------------------------------------------------------------------------------

    public float autoRotateAngle { get; set; } = 30;

    public float autoRotateStartAngle { get; set; } = 30;

    public float naviRotateAngle { get; set; } = 30;

    public float naviRotateStartAngle { get; set; } = 30;

    public float naviRotateStartTime { get; set; } = 1;

    // ---- Kept for the panels that show them ------------------------------------------------------------------

    public float maxRotateAngle { get; set; } = 720;

    public float moveSmoothTime { get; set; } = 0.1f;

    public float maxScaleSpeed { get; set; }

    // ---- What follows from them ------------------------------------------------------------------------------

    /// <summary>The distance that the player chose last. A free view from above doesn't keep one.</summary>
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

    /// <summary>How high over the feet it looks from so far away.</summary>
    /// <param name="height">That from far away.</param>
    public float HeightAt(float distance, float height)
    {
        if (distance > curveDistance) return height;
        if (inNearMode || IsFree) return height * Curves.threeDYCurve.Evaluate(distance);
        if (IsPortrait) return height * Curves.portaitYCurve.Evaluate(distance);
        return isLockedView ? height * Curves.twoPFiveYCurve.Evaluate(distance) : height;
    }

    /// <summary>The tilt to which a view holds from so far away; null when the player may choose it.</summary>
    public float? PitchAt(float distance)
    {
        if (distance <= curveDistance) return IsPortrait && !inNearMode ? Curves.portaitEulerCurve.Evaluate(distance) : null;
        return IsPortrait || (isLockedView && !inNearMode) ? originEulerX : null;
    }

    /// <summary>How far the camera stands off its line.</summary>
    public Vector3 OffsetOf(Quaternion rotation) =>
        Vector3.Transform(Vector3.UnitZ, rotation) * new Vector3(-positionOffset, 0, -positionOffset) - new Vector3(0, positionOffsetY, 0);
}
