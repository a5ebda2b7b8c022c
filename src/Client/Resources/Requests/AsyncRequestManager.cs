using System.Collections;
using KX.Core;
using KX.Utility;

namespace KX.Manager;

/// <summary>Updates running requests every frame. Also runs routines for classes that are not components.</summary>
[Exposed]
public class AsyncRequestManager : View
{
    private const int BUNDLE_LOADING_LIMIT = 32;

    private readonly HashSet<AsyncRequest> requests = [];
    private readonly HashSet<AsyncRequest> newRequests = [];

    /// <summary>The slots that bundle requests occupy, up to <see cref="BUNDLE_LOADING_LIMIT"/>: two each, until the file is open.</summary>
    private readonly List<BundleRequest> brListLoading = [];

    private readonly Queue<BundleRequest> brQueuePending = [];
    private readonly List<CustomWaitUntil> waitUntilList = [];

    /// <summary>
    /// Updates a request every frame until it is done. While no slot is free, a bundle request isn't updated, but its file is opened all the same.
    /// </summary>
    [Exposed]
    public void HoldRequest(AsyncRequest request)
    {
        if (request is null) throw new ArgumentNullException(nameof(request), "AsyncRequest is null!");
        if (request is BundleRequest bundle)
        {
            if (brListLoading.Count >= BUNDLE_LOADING_LIMIT)
            {
                brQueuePending.Enqueue(bundle);
                return;
            }

            brListLoading.Add(bundle);
        }

        newRequests.Add(request);
    }

    /// <summary>Checks the condition of a wait every frame until it holds, and then runs the wait's action.</summary>
    [Exposed]
    public void HoldWait(CustomWaitUntil wait)
    {
        if (!waitUntilList.Contains(wait)) waitUntilList.Add(wait);
    }

    /// <summary>Starts a request, and returns an object that a routine yields to wait for it.</summary>
    public AsyncRequestEnumerator StartRequest(AsyncRequest request)
    {
        request.Start();
        return request.enumerator;
    }

    /// <summary>Starts a request, and returns a routine that ends with it.</summary>
    public Routine StartRequestCompatibility(AsyncRequest request) => StartRoutine(WaitFor(StartRequest(request)));

    protected override void OnFrame()
    {
        UpdateWaits();
        AdmitPending();
        requests.UnionWith(newRequests);
        newRequests.Clear();
        if (requests.Count == 0) return;

        foreach (var request in requests) UpdateRequest(request);
        requests.RemoveWhere(static request => request.isDone);

        // A bundle that waits for its dependencies frees its slots: the dependencies may need them.
        brListLoading.RemoveAll(static request => request.isDone || request.state == BundleRequest.RequestState.WaitingDependencies);
    }

    private void AdmitPending()
    {
        while (brListLoading.Count < BUNDLE_LOADING_LIMIT && brQueuePending.TryDequeue(out var request))
        {
            brListLoading.Add(request);
            newRequests.Add(request);
        }
    }

    private void UpdateWaits()
    {
        // An action may start the next wait, or the same one again: that is checked from the next frame on.
        int count = waitUntilList.Count;
        for (int i = 0; i < count;)
        {
            var wait = waitUntilList[i];
            bool? isDone = Evaluate(wait);
            if (isDone == false)
            {
                i++;
                continue;
            }

            waitUntilList.RemoveAt(i);
            count--;
            if (isDone == true) RunAction(wait);
        }
    }

    /// <summary>Returns whether the condition of a wait holds; null when it threw, which ends the wait without its action.</summary>
    private bool? Evaluate(CustomWaitUntil wait)
    {
        try
        {
            return wait.isDone;
        }
        catch (Exception exception)
        {
            Log.Exception(exception, this);
            return null;
        }
    }

    private void RunAction(CustomWaitUntil wait)
    {
        try
        {
            wait.RunAction();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, this);
        }
    }

    private void UpdateRequest(AsyncRequest request)
    {
        try
        {
            request.Update();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, this);
        }
    }

    private static IEnumerator WaitFor(AsyncRequestEnumerator wait)
    {
        yield return wait;
    }
}
