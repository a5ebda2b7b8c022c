namespace KX.Manager;

/// <summary>What the updaters are at.</summary>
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

/// <summary>What an updater tells on its way.</summary>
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
