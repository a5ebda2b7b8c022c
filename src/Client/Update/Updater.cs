using System.Collections;
using KX.Core;
using Startup;

namespace KX.Manager;

/// <summary>What all updaters are given, where things lie and whom they tell how they get on, and how they wait.</summary>
[Exposed]
public abstract class Updater(IUpdaterHandler updaterHandler, UpdaterUIModel updaterModel)
{
    private const float ListTimeout = 5;

    public IUpdaterHandler updaterHandler { get; } = updaterHandler;

    /// <summary>What the launcher's screen shows. Scripts may write there, too, until it goes.</summary>
    [Exposed] public UpdaterUIModel updaterModel { get; } = updaterModel;

    /// <summary>Disks can take their time, and the picture should not stand still meanwhile.</summary>
    internal static IEnumerator InBackground(Action work)
    {
        var task = Task.Run(work);
        while (!task.IsCompleted) yield return null;
        task.GetAwaiter().GetResult();
    }

    /// <summary>Gets an answer from the server, however long it takes. Whoever asks throws an <see cref="IOException"/> when there is none.</summary>
    /// <param name="ask">Takes the seconds in which something has to come. A slow server gets more time with every attempt.</param>
    protected static AsyncRequestEnumerator Insist(Func<double, Task> ask)
    {
        double patience = 0;
        var request = new ForceSuccessRequest();
        request.Init(
            () => new ServerRequest(() => ask(patience += ListTimeout)),
            static answer => ((ServerRequest)answer).IsAnswered,
            static _ => { },
            static answer => answer.Dispose());
        return Facade.GetManager<AsyncRequestManager>().StartRequest(request);
    }

    /// <summary>Gets something of the newest edition. Where that fails, there may be a newer one by now, or none that the game can have.</summary>
    protected AsyncRequestEnumerator InsistOnNewest(Func<Edition, double, Task> ask)
    {
        bool isFirst = true;
        return Insist(async patience =>
        {
            if (!isFirst) await updaterHandler.FindEdition(patience);
            isFirst = false;
            if (Edition.Newest is { } edition) await ask(edition, patience);
        });
    }

    /// <summary>Fetches a list of the newest edition, unless it is here. Null when it has none, and when the game stays as it is.</summary>
    protected IEnumerator FetchList(string address, Action<SignedList?> take)
    {
        if (Edition.Newest?.FindKept(address) is { } kept) take(kept);
        else yield return InsistOnNewest(async (edition, patience) => take(await edition.Fetch(address, patience)));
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
        CrashLoopGuard.IsPaused = true;
        updaterModel.PushMessage(UpdaterMessage.StartDownload, batch.Size);
        for (bool isOver = false; !isOver;)
        {
            isOver = download.IsCompleted;
            updaterModel.UpdateDownloadProgress(batch.Received, batch.Done, batch.Count);
            yield return null;
        }

        CrashLoopGuard.IsPaused = false;
    }
}
