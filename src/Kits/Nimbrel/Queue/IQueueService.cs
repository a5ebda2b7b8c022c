namespace Nimbrel;

/// <summary>The queue in front of a full server.</summary>
public interface IQueueService
{
    /// <summary>The player joined, left or moved up.</summary>
    event Action<Result, QueueStatusInfo>? QueueStatusEvent;

    /// <summary>The player may enter, or the queue is over.</summary>
    event Action<Result, QueueFinishedInfo>? QueueFinishedEvent;

    bool Initialize(QueueInitInfo? info);

    bool JoinQueue(string zoneId, string queueFlag);

    bool ExitQueue();

    /// <summary>Lets the queue work; called in every frame while the player waits.</summary>
    void Update();

    bool IsServiceEnabled();
}

/// <summary>Gives the one queue.</summary>
public static class QueueServiceFactory
{
    public static IQueueService CreateInstance() => QueueService.Instance;
}
