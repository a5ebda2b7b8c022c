namespace KX.Manager;

/// <summary>What controls the camera during a cutscene.</summary>
[Exposed]
public enum CutsceneCameraMode
{
    /// <summary>The camera continues to follow the hero.</summary>
    PLAYER = 1,

    /// <summary>The cutscene moves the camera.</summary>
    PRESET = 2,
}
