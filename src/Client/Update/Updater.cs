using System.Collections;
using Startup;

namespace KX.Manager;

/// <summary>What all updaters are given, where things lie and whom they tell how they get on, and how they wait.</summary>
public abstract class Updater(IUpdaterHandler updaterHandler, UpdaterUIModel updaterModel)
{
    public IUpdaterHandler updaterHandler { get; } = updaterHandler;

    public UpdaterUIModel updaterModel { get; } = updaterModel;

    /// <summary>Disks can take their time, and the picture should not stand still meanwhile.</summary>
    internal static IEnumerator InBackground(Action work)
    {
        var task = Task.Run(work);
        while (!task.IsCompleted) yield return null;
        task.GetAwaiter().GetResult();
    }

    /// <summary>Lets the player choose between trying again and leaving.</summary>
    internal static IEnumerator AskToReconnect()
    {
        bool goesOn = false;
        ForceSuccessRequest.AskToReconnect(() => goesOn = true);
        while (!goesOn) yield return null;
    }

    /// <summary>Shows how far a download is, until it ends.</summary>
    protected IEnumerator Watch(DownloadBatch batch, Task download)
    {
        updaterModel.PushMessage(UpdaterMessage.StartDownload, batch.Size);
        for (bool isOver = false; !isOver;)
        {
            isOver = download.IsCompleted;
            updaterModel.UpdateDownloadProgress(batch.Received, batch.Done, batch.Count);
            yield return null;
        }
    }
}
