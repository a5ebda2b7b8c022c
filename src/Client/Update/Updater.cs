using System.Collections;
using KX.Core;
using Startup;

namespace KX.Manager;

/// <summary>What all updaters are given, where things lie and whom they tell how they get on, and how they wait.</summary>
public abstract class Updater(IUpdaterHandler updaterHandler, UpdaterUIModel updaterModel)
{
    private const float ListPatience = 5;

    public IUpdaterHandler updaterHandler { get; } = updaterHandler;

    public UpdaterUIModel updaterModel { get; } = updaterModel;

    /// <summary>Disks can take their time, and the picture should not stand still meanwhile.</summary>
    internal static IEnumerator InBackground(Action work)
    {
        var task = Task.Run(work);
        while (!task.IsCompleted) yield return null;
        task.GetAwaiter().GetResult();
    }

    /// <summary>Fetches a list that the publisher signed.</summary>
    /// <param name="mayBeMissing">Null is an answer, too: the server has no such list.</param>
    internal static AsyncRequestEnumerator FetchList(string address, bool mayBeMissing, Action<SignedList?> take)
    {
        float patience = 0;
        var request = new ForceSuccessRequest();
        request.Init(
            // A slow server gets more time with every attempt.
            () => new PublishedListRequest(address, patience += ListPatience),
            answer => ((PublishedListRequest)answer).List is not null || (mayBeMissing && ((PublishedListRequest)answer).IsMissing),
            answer => take(((PublishedListRequest)answer).List),
            static answer => answer.Dispose());
        return Facade.GetManager<AsyncRequestManager>().StartRequest(request);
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
