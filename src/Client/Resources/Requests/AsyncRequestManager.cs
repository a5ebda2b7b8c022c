using System.Collections;
using KX.Core;
using KX.Utility;

namespace KX.Manager;

/// <summary>Pumps the requests that go on over several frames, and runs the routines of others.</summary>
[Exposed]
public class AsyncRequestManager : View
{
    private const int BUNDLE_LOADING_LIMIT = 32;

    private readonly HashSet<AsyncRequest> requests = [];
    private readonly HashSet<AsyncRequest> newRequests = [];

    /// <summary>The places of the bundles that are loading. One can take several.</summary>
    private readonly List<BundleRequest> brListLoading = [];

    private readonly Queue<BundleRequest> brQueuePending = [];
    private readonly List<CustomWaitUntil> waitUntilList = [];

    /// <summary>Puts a request under the pump, from the next step on. Bundles wait their turn when many are loading.</summary>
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

    /// <summary>Looks every frame whether a wait is over, until it is.</summary>
    [Exposed]
    public void HoldWait(CustomWaitUntil wait)
    {
        if (!waitUntilList.Contains(wait)) waitUntilList.Add(wait);
    }

    /// <summary>Starts a request and gives what a routine yields to wait for it.</summary>
    public AsyncRequestEnumerator StartRequest(AsyncRequest request)
    {
        request.Start();
        return request.enumerator;
    }

    /// <summary>Starts a request and gives a routine that ends with it.</summary>
    public Routine StartRequestCompatibility(AsyncRequest request) => StartRoutine(WaitFor(StartRequest(request)));

    protected override void OnFrame()
    {
        UpdateWaits();
        AdmitPending();
        requests.UnionWith(newRequests);
        newRequests.Clear();
        if (requests.Count == 0) return;

        foreach (var request in requests) Pump(request);
        requests.RemoveWhere(static request => request.isDone);

        // Whoever waits for others needs no place: those others may be the ones that wait for one.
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
        // What comes of one wait may be the next, so the list can grow on the way.
        for (int i = 0; i < waitUntilList.Count;)
        {
            if (IsOver(waitUntilList[i])) waitUntilList.RemoveAt(i);
            else i++;
        }
    }

    private bool IsOver(CustomWaitUntil wait)
    {
        try
        {
            return wait.TryEnd();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, this);
            return true;
        }
    }

    private void Pump(AsyncRequest request)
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
