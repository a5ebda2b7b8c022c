using KX.Core;

namespace KX.Manager;

/// <summary>Pumps the requests that go on over several frames, and runs the routines of others.</summary>
[Exposed]
public class AsyncRequestManager : View
{
    private readonly List<AsyncRequest> requests = [];
    private readonly HashSet<AsyncRequest> newRequests = [];

    /// <summary>Puts a request under the pump, from the next step on.</summary>
    [Exposed]
    public void HoldRequest(AsyncRequest request)
    {
        ArgumentNullException.ThrowIfNull(request);
        if (!requests.Contains(request)) newRequests.Add(request);
    }

    /// <summary>Starts a request and gives what a routine yields to wait for it.</summary>
    public AsyncRequestEnumerator StartRequest(AsyncRequest request)
    {
        request.Start();
        return request.enumerator;
    }

    protected override void OnFrame()
    {
        requests.AddRange(newRequests);
        newRequests.Clear();
        foreach (var request in requests) Pump(request);
        requests.RemoveAll(static request => request.isDone);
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
