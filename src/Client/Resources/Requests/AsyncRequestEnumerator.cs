namespace KX.Manager;

/// <summary>Holds a routine until a request is done.</summary>
[Exposed]
public sealed class AsyncRequestEnumerator(AsyncRequest request) : IWait
{
    public bool KeepWaiting => !request.isDone;
}
