using KX.Core;

namespace KX.Manager;

/// <summary>The publisher's download kit, as the start and the scripts drive it.</summary>
[Exposed]
public class TorrinManager
{
    private const float Megabyte = 1024 * 1024;

    /// <summary>What an update is at.</summary>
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

    /// <summary>Takes who hears how many kilobytes have come, of how many, and what to say about it.</summary>
    [Exposed] public void SetProgressValueCallBack(Action<int, int, string> callback) => Updater.ProgressValueCallBack = callback;

    /// <summary>Takes what follows when everything is up to date.</summary>
    [Exposed] public void SetTorrinDownloadCallBack(Action callback) => Updater.DownloadCallBack = callback;

    [Exposed] public void DoTorrinUpDatePreGame() => Updater.Run(Updater.UpdateGame());

    /// <summary>Brings up to date what only some servers have.</summary>
    [Exposed] public void DoTorrinGrayUpDatePreGame() => Updater.Run(Updater.UpdateGray());

    /// <summary>Gives the folder of the resources that a server needs. From now on they are taken from there.</summary>
    [Exposed]
    public string SetGrayInfo(int serverId)
    {
        SurgelUpdater.Instance.SetGrayInfo($"{serverId}", "");
        return Updater.SetGrayInfo(serverId);
    }

    // ---- During play -----------------------------------------------------------------------------------------

    /// <summary>Gives the kit a frame. While it has something to do, it gets them without this.</summary>
    [Exposed] public void OnTorrinUpdate() => Updater.Pump();

    /// <summary>The kit knows the sizes from its start on.</summary>
    [Exposed] public void EarlierCalculateTotalSize() => TargetResourcesUpdater.Instance.targetSubpackcageJsonGetDone = true;

    /// <summary>Brings what a small package lacks, or goes on after a pause.</summary>
    [Exposed] public void StartSmallBundlesDownload() => Updater.UpdateInGame();

    /// <summary>What is on its way arrives, but nothing else is begun.</summary>
    [Exposed] public void StopSmallBundleDownload() => Updater.IsPaused = true;

    [Exposed] public void DoTorrinUpDateInGame() => Updater.UpdateInGame();

    /// <summary>What is missing can't come during play: something newer was published, and it has to fit to that.</summary>
    [Exposed] public bool isForNextStart => TargetResourcesUpdater.Instance.isForNextStart;

    /// <summary>Megabytes of the present sub-package.</summary>
    [Exposed] public float GetTargetTotalSize() => Updater.TotalSize / Megabyte;

    /// <summary>Megabytes of it that are there.</summary>
    [Exposed] public float GetTargetDownloadSize() => Updater.PresentSize / Megabyte;
}
