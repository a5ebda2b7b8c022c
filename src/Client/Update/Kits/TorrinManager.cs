using KX.Core;

namespace KX.Manager;

/// <summary>Facade of the publisher's download kit for scripts.</summary>
[Exposed]
public class TorrinManager
{
    private const float Megabyte = 1024 * 1024;

    /// <summary>The steps of an update with the download kit.</summary>
    [Exposed]
    public enum torrinStage
    {
        get_Ver = 0,
        get_First_ResInfo = 1,
        get_First_Res = 2,
        get_Common_ResInfo = 3,
        get_Common_Res = 4,
        get_Gray_ResInfo = 5,
        get_Gray_Res = 6,
        finish = 7,
        get_Dllmd5 = 8,
        get_Dll = 9,
    }

    [Exposed] public torrinStage stage => Updater.Stage;

    private static TorrinUpDater Updater => TorrinUpDater.Instance;

    [Exposed] public static TorrinManager Instance { get; } = new();

    // ---- Before the game -------------------------------------------------------------------------------------

    /// <summary>Sets the callback for the progress of a download: kilobytes so far, kilobytes in total, and the text to show.</summary>
    [Exposed] public void SetProgressValueCallBack(Action<int, int, string> callback) => Updater.ProgressValueCallBack = callback;

    /// <summary>Sets the callback for the end of <see cref="DoTorrinUpDatePreGame"/> and <see cref="DoTorrinGrayUpDatePreGame"/>.</summary>
    [Exposed] public void SetTorrinDownloadCallBack(Action callback) => Updater.DownloadCallBack = callback;

    [Exposed] public void DoTorrinUpDatePreGame() => Updater.Run(Updater.UpdateGame());

    /// <summary>Starts to download the bundles from the folder for the player's game server. Most servers share one.</summary>
    [Exposed] public void DoTorrinGrayUpDatePreGame() => Updater.Run(Updater.UpdateGray());

    /// <summary>Sets the player's game server, and returns the name of the folder with its resources.</summary>
    [Exposed]
    public string SetGrayInfo(int serverId)
    {
        SurgelUpdater.Instance.SetGrayInfo($"{serverId}", "");
        return Updater.SetGrayInfo(serverId);
    }

    // ---- During play -----------------------------------------------------------------------------------------

    /// <summary>Updates the download kit, unless it is paused. Optional: every download does this in each frame.</summary>
    [Exposed] public void OnTorrinUpdate() => Updater.Pump();

    /// <summary>
    /// Only sets <see cref="TargetResourcesUpdater.targetSubpackcageJsonGetDone"/>: the kit fetches the sizes later, with each file list.
    /// </summary>
    [Exposed] public void EarlierCalculateTotalSize() => TargetResourcesUpdater.Instance.targetSubpackcageJsonGetDone = true;

    /// <summary>Starts or resumes the download of the bundles that a small package lacks.</summary>
    [Exposed] public void StartSmallBundlesDownload() => Updater.UpdateInGame();

    /// <summary>Pauses all downloads of the kit. Files in transfer are completed.</summary>
    [Exposed] public void StopSmallBundleDownload() => Updater.IsPaused = true;

    [Exposed] public void DoTorrinUpDateInGame() => Updater.UpdateInGame();

    /// <summary>
    /// Whether the missing bundles have to wait for the next start: they belong to a newer edition, or this run installs no updates.
    /// </summary>
    [Exposed] public bool isForNextStart => TargetResourcesUpdater.Instance.isForNextStart;

    /// <inheritdoc cref="TargetResourcesUpdater.downloadProblem"/>
    [Exposed] public string? downloadProblem => TargetResourcesUpdater.Instance.downloadProblem;

    /// <summary>Returns the total size of the current file list in megabytes, including installed files.</summary>
    [Exposed] public float GetTargetTotalSize() => Updater.TotalSize / Megabyte;

    /// <summary>Returns how many megabytes of the current file list are installed or received.</summary>
    [Exposed] public float GetTargetDownloadSize() => Updater.PresentSize / Megabyte;
}
