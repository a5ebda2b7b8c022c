using System.Collections;
using KX.Core;
using Startup;

namespace KX.Manager;

/// <summary>Base class of the updaters, with the file locations, the launcher screen, and requests that are repeated until they succeed.</summary>
[Exposed]
public abstract class Updater(IUpdaterHandler updaterHandler, UpdaterUIModel updaterModel)
{
    private const float ListTimeout = 5;

    public IUpdaterHandler updaterHandler { get; } = updaterHandler;

    /// <summary>The data of the launcher screen. Scripts can also change its values while the screen is open.</summary>
    [Exposed] public UpdaterUIModel updaterModel { get; } = updaterModel;

    /// <summary>Runs work on a background thread, so that disk access can't block the frame. The routine rethrows an exception of the work.</summary>
    internal static IEnumerator InBackground(Action work)
    {
        var task = Task.Run(work);
        while (!task.IsCompleted) yield return null;
        task.GetAwaiter().GetResult();
    }

    /// <summary>Repeats a request until the server answers. After each failure, the player is asked to retry.</summary>
    /// <param name="ask">
    /// Sends the request with a timeout in seconds, which grows with every attempt. Any exception counts as a failure.
    /// </param>
    protected static AsyncRequestEnumerator Insist(Func<double, Task> ask)
    {
        double timeout = 0;
        var request = new ForceSuccessRequest();
        request.Init(
            () => new ServerRequest(() => ask(timeout += ListTimeout)),
            static answer => ((ServerRequest)answer).IsAnswered,
            static _ => { },
            static answer => answer.Dispose());
        return Facade.GetManager<AsyncRequestManager>().StartRequest(request);
    }

    /// <summary>
    /// Repeats a request about the newest edition until the server answers. Each retry first looks for a newer edition. Ends without an answer if
    /// the server has no edition for this game any more.
    /// </summary>
    protected AsyncRequestEnumerator InsistOnNewest(Func<Edition, double, Task> ask)
    {
        bool isFirst = true;
        return Insist(async timeout =>
        {
            if (!isFirst) await updaterHandler.FindEdition(timeout);
            isFirst = false;
            if (Edition.Newest is { } edition) await ask(edition, timeout);
        });
    }

    /// <summary>Loads a list of the newest edition from the disk, or else from the server.</summary>
    /// <param name="address">The web address of the list.</param>
    /// <param name="take">Gets the list, or null if the edition has none. Not called when the server has no edition for this game any more.</param>
    protected IEnumerator FetchList(string address, Action<SignedList?> take)
    {
        if (Edition.Newest?.FindKept(address) is { } kept) take(kept);
        else yield return InsistOnNewest(async (edition, timeout) => take(await edition.Fetch(address, timeout)));
    }

    /// <summary>Lets the player choose between retry and quit, and waits for a retry.</summary>
    internal static IEnumerator AskToReconnect()
    {
        bool goesOn = false;
        ForceSuccessRequest.AskToReconnect(() => goesOn = true);
        while (!goesOn) yield return null;
    }

    /// <summary>Shows the progress of a download until it ends. Meanwhile, an end of the program doesn't count as a crash.</summary>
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
