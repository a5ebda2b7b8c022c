using KX.Core;
using KX.Utility;

namespace KX.Manager;

/// <summary>Pumps the requests that go on over several frames, and runs the routines of others.</summary>
[Exposed]
public class AsyncRequestManager : View
{
    private readonly List<AsyncRequest> requests = [];
    private readonly HashSet<AsyncRequest> newRequests = [];
    private readonly List<CustomWaitUntil> waitUntilList = [];

    /// <summary>Puts a request under the pump, from the next step on.</summary>
    [Exposed]
    public void HoldRequest(AsyncRequest request)
    {
        ArgumentNullException.ThrowIfNull(request);
        if (!requests.Contains(request)) newRequests.Add(request);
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

    protected override void OnFrame()
    {
        for (int i = 0; i < waitUntilList.Count;)
        {
            if (IsOver(waitUntilList[i])) waitUntilList.RemoveAt(i);
            else i++;
        }

        requests.AddRange(newRequests);
        newRequests.Clear();
        foreach (var request in requests) Pump(request);
        requests.RemoveAll(static request => request.isDone);
    }

    private bool IsOver(CustomWaitUntil wait)
    {
        try
        {
            wait.Update();
            return wait.isDone;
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
}
