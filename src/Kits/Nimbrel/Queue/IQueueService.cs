namespace Nimbrel;

/// <summary>The login queue of a full server.</summary>
public interface IQueueService
{
    /// <summary>Raised when the player has joined or left the queue, or has moved up in it.</summary>
    event Action<Result, QueueStatusInfo>? QueueStatusEvent;

    /// <summary>Raised when the player may enter the server, or the wait has ended with an error.</summary>
    event Action<Result, QueueFinishedInfo>? QueueFinishedEvent;

    bool Initialize(QueueInitInfo? info);

    bool JoinQueue(string zoneId, string queueFlag);

    bool ExitQueue();

    /// <summary>Processes the queue. Call it every frame while the player waits.</summary>
    void Update();

    bool IsServiceEnabled();
}

/// <summary>Provides the shared login queue.</summary>
public static class QueueServiceFactory
{
    public static IQueueService CreateInstance() => QueueService.Instance;
}
