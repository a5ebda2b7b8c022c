namespace KX.Manager;

/// <summary>The stages of an update.</summary>
[Exposed]
public enum UpdaterStage
{
    UpdaterInitializing = 0,
    LuaUpdating = 1,
    ResUpdating = 2,
    Finished = 3,
    PreLoading = 4,
    PreLoadingFinished = 5,
}

/// <summary>The messages that updaters send to their <see cref="UpdaterModel"/>.</summary>
[Exposed]
public enum UpdaterMessage
{
    NewPkgVersion = 0,
    NewLuaVersion = 1,
    NewResVersion = 2,
    LocalFileVerify = 3,
    StartDownload = 4,
    StartPatch = 5,
    VerifyFault = 6,
}
