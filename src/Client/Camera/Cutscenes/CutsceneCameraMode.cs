namespace KX.Manager;

/// <summary>Who leads the camera during a cutscene.</summary>
[Exposed]
public enum CutsceneCameraMode
{
    /// <summary>It goes on following the hero.</summary>
    PLAYER = 1,

    /// <summary>The scene places it.</summary>
    PRESET = 2,
}
